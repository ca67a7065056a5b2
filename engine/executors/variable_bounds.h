// Bounds of the model's variables.
#pragma once

#include "engine/core/state.h"

struct BOUNDS {
  double lower, upper;
};

// A variable's bounds as they count: free ones, which are stored as 0 and minus infinity, as two infinities.
BOUNDS VARBOUNDS(const ENGINESTATE& state, int variable);
BOUNDS STOREDBOUNDS(double lower, double upper); // the same, as they are stored

// Narrows a variable's bounds; those that it has from the start are replaced. 0 and minus infinity free it.
// 0 done, 1 a bound beyond infinity, 2 no value is left: nothing changes.
int SETVARBOUNDS(ENGINESTATE& state, int variable, double lower, double upper);
