// Finds out whether a row can be solved for a variable, and solves it.
#pragma once

#include "engine/core/state.h"

// How a variable stands in a row.
enum {
  SOLVABLE = 0,      // linearly
  SOLVABLEMIXED = 1, // linearly, with a coefficient that other variables determine
  UNCLASSIFIED = 2,  // not to be told
  NOTLINEAR = 3,
  INDEPENDENT = 4, // not at all
  UNCLEAR = 5      // in no simple way
};
int SYMXEC(WORKSPACE& work, ENGINESTATE& state, int row, int variable);

// Gives the variable the value at which the row holds, all others staying as they are. 0: the only root, -1:
// there are more, 1 and above: none was found. `domainerrors` counts the points where the row has no value.
int SECSLV(WORKSPACE& work, ENGINESTATE& state, int row, int variable, int& domainerrors);
