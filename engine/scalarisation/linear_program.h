// Loads the generated model into the solver library row by row, as a linear program.
#pragma once

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

// 0 done, else the message to raise; MSGBUF names a row that is not linear.
FAILURE GENLP(ENGINESTATE& state);
