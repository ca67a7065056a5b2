// What helps the solver beside the model itself: starting points, block structure, branching priorities.
// The answers are 0 done, 1 no memory, 2 the library refused.
#pragma once

#include "engine/core/state.h"

int LOADSTARTPOINT(ENGINESTATE& state);
int LOADBLOCKSTRUCTURE(ENGINESTATE& state);
int LOADPRIORITIES(ENGINESTATE& state);

// Why a solve stopped: turns the library's code for it into the interrupt latch, and answers it.
int SETSTATUSCLASS(ENGINESTATE& state, int code);
