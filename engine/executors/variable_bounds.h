// Bounds of the model's variables.
#pragma once

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

struct BOUNDS {
  double lower, upper;
};

// A variable's bounds as they count: free ones, which are stored as 0 and minus infinity, as two infinities.
BOUNDS VARBOUNDS(const ENGINESTATE& state, int variable);
BOUNDS STOREDBOUNDS(double lower, double upper); // the same, as they are stored

// Narrows a variable's bounds; those that it has from the start are replaced. 0 and minus infinity free it.
// A failure changes nothing.
FAILURE SETVARBOUNDS(ENGINESTATE& state, int variable, double lower, double upper);
