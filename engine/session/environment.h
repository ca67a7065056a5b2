// The solver library's environment, in which all models live.
#pragma once

#include "engine/core/state.h"

int CREATEPERSA(ENGINESTATE& state); // 1 done, 0 failed
int SIZEOFTMQTYPE();                 // bytes of an ENGINESTATE, for hosts that make one
