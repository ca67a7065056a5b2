// Storage of the generated model: the order of the variable arrays, sets for the solver, and its sizes.
#pragma once

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

// Moves the attributes' elements from the end of the variable arrays to just behind the scalar variables.
void SLIDEVECTORS(ENGINESTATE& state);

// Orders the SOS and cardinality sets by column.
FAILURE PREPSOSSETS(ENGINESTATE& state);

// Sizes of the generated model as reports count them: the objective is a constraint, what was added only to
// please the solver library is left out.
struct SOLVERDIMS {
  int variables, nonlinearvariables, integers;
  int constraints, nonlinearconstraints, posd;
  int nonzeros, nonlinearnonzeros;
};
SOLVERDIMS GETSOLVERDIMS(const ENGINESTATE& state);
