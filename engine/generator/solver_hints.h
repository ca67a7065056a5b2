// What helps the solver beside the model itself: starting points, block structure, branching priorities.
// The answers are 0 done, 1 no memory, 2 the library refused.
#pragma once

#include "engine/core/state.h"

int LOADSTARTPOINT(WORKSPACE& work, ENGINESTATE& state);
int LOADBLOCKSTRUCTURE(WORKSPACE& work, ENGINESTATE& state);
int LOADPRIORITIES(WORKSPACE& work, ENGINESTATE& state);

// Turns the library's code for a stopped solve into the interrupt latch, and answers it.
int SETSTATUSCLASS(ENGINESTATE& state, int code);
