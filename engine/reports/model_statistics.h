// Size, class and figures of the generated model: the STATS command.
#pragma once

#include "engine/core/state.h"

void MODELSTATS(ENGINESTATE& state);
// 0: printed, 1: there is no generated model.
[[nodiscard]] int MODELSTATSENTRY(ENGINESTATE& state, int unit);
void PRINTMODELSTATS(ENGINESTATE& state);
// Rows, variables and integer variables that did not go into the solver's model.
void GETMODELSIZECOUNTS(const ENGINESTATE& state, int& rows, int& variables, int& integers);

// The model's class and counts, as they stand in the solution summary.
void LINEARIZATIONREPORT(ENGINESTATE& state, int unit);
