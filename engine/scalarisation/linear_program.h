// Loads the generated model into the solver library row by row, as a linear program.
#pragma once

#include "engine/core/state.h"

// 0 done; 8: the row named in MSGBUF is not linear; otherwise a status that the generator reports.
int GENLP(WORKSPACE& work, ENGINESTATE& state);
