// The solver library's environment, in which all models live.
#pragma once

#include "engine/core/state.h"

int CREATEPERSA(ENGINESTATE& state); // 1 done, 0 failed
// An empty model in place of the one held. 0 done; ERRARG holds the library's code otherwise.
int NEWSOLVERMODEL(ENGINESTATE& state);
int SIZEOFTMQTYPE(); // bytes of an ENGINESTATE, for hosts that make one
