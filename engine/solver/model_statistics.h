// Size, class and statistics of a generated model.
#pragma once

#include "engine/core/state.h"

void PRINTMODELSTATS(WORKSPACE& work, ENGINESTATE& state);
// Rows, variables and integer variables that did not go into the solver's model.
void GETMODELSIZECOUNTS(const ENGINESTATE& state, int& rows, int& variables, int& integers);
