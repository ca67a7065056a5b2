// The solver library's environment, in which all models live.
#pragma once

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

[[nodiscard]] bool CREATEPERSA(ENGINESTATE& state);
// An empty model in place of the one held.
FAILURE NEWSOLVERMODEL(ENGINESTATE& state);
int SIZEOFTMQTYPE(); // bytes of an ENGINESTATE, for hosts that make one
