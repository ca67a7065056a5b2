// What helps the solver beside the model itself: starting points, block structure, branching priorities.
// The answers are 0 done, 1 no memory, 2 the library refused.
#pragma once

#include "engine/core/state.h"

int LOADSTARTPOINT(WORKSPACE& work, ENGINESTATE& state);
int LOADBLOCKSTRUCTURE(WORKSPACE& work, ENGINESTATE& state);
int LOADPRIORITIES(WORKSPACE& work, ENGINESTATE& state);

// Why a solve stopped: turns the library's code for it into the interrupt latch, and answers it.
int SETSTATUSCLASS(ENGINESTATE& state, int code);
