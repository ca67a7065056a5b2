// Size, class and figures of the generated model: the STATS command.
#pragma once

#include "engine/core/state.h"

void MODELSTATS(WORKSPACE& work, ENGINESTATE& state);
// 0: printed, 1: there is no generated model.
int MODELSTATSENTRY(WORKSPACE& work, ENGINESTATE& state, int unit);
void PRINTMODELSTATS(WORKSPACE& work, ENGINESTATE& state);
// Rows, variables and integer variables that did not go into the solver's model.
void GETMODELSIZECOUNTS(const ENGINESTATE& state, int& rows, int& variables, int& integers);

// The model's class and counts, as they stand in the solution summary.
void LINEARIZATIONREPORT(WORKSPACE& work, ENGINESTATE& state, int unit);
