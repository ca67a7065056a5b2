// Assigns to as many equalities as possible a variable each for which they can be solved.
#pragma once

#include <vector>

#include "engine/core/state.h"

// `rows` lists the equalities from 1; assigned[v] becomes the place in that list of the equality whose
// variable v got, 0 when none. Variables that are fixed already get none. `refused` tells that some pair was
// refused only because other variables are not fixed yet. The answer is the number of pairs; an interrupt
// leaves none.
int TRNREC(WORKSPACE& work, ENGINESTATE& state, const std::vector<int>& rows, std::vector<int>& assigned,
           bool& refused);

// Whether a variable must stay in the model: its root was not unique, or it belongs to a semidefinite matrix.
bool ISENTRYFLAGGED(WORKSPACE& work, const ENGINESTATE& state, int variable);
