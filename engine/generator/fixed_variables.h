// Finds the variables that the model's equalities determine, and gives them their values.
#pragma once

#include <vector>

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

// 0, or the message for what interrupts the work.
FAILURE POLLANALYSER(ENGINESTATE& state);

// The line of the model text where a row begins.
int ROWLINE(ENGINESTATE& state, int row);

// Fills HEQNVARS for the rows from `first` on.
void CLASSIFYROWS(ENGINESTATE& state, int first);

// Fixes the variables that the rows known so far determine, but for those that declarations still to come are
// about: they may bring other bounds. 0 or a message.
FAILURE FIXVARIABLES(ENGINESTATE& state, const std::vector<char>& awaited, int pass);

// Gives the solver those variables back whose values another row contradicts by no more than their digits,
// and what depends on them: it may miss every row by a little. Only of those that were fixed in the last
// pass, which no expression has used.
void RETURNVARIABLES(ENGINESTATE& state, int pass);

// The final order of rows and variables: see numbering.h. `own` marks the variables that the model has.
void NUMBERMODEL(ENGINESTATE& state, const std::vector<char>& own);

// Marks the variables of matrices that are declared positive semidefinite; false: no memory.
[[nodiscard]] bool MARKPOSD(ENGINESTATE& state);
// Marks those to which other declarations leave only certain values, once all of these have run.
void MARKDISCRETE(ENGINESTATE& state);
