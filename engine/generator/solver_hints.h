// What helps the solver beside the model itself: starting points, block structure, branching priorities.
#pragma once

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

void LOADSTARTPOINT(
    ENGINESTATE& state); // a refusal is told, and no more: the model can be solved all the same
FAILURE LOADBLOCKSTRUCTURE(ENGINESTATE& state);
FAILURE LOADPRIORITIES(ENGINESTATE& state);

// Why a solve stopped: turns the library's code for it into the interrupt latch, and answers it.
int SETSTATUSCLASS(ENGINESTATE& state, int code);
