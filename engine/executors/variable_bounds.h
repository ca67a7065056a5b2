// Bounds of the model's variables.
#pragma once

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

struct BOUNDS {
  double lower, upper;
};

// Bounds as they count: free variables, whose bounds are stored as 0 and minus infinity, have two infinities.
inline BOUNDS STOREDBOUNDS(double lower, double upper) {
  return lower == 0 && upper <= -ENGINEINF ? BOUNDS{-ENGINEINF, ENGINEINF} : BOUNDS{lower, upper};
}
BOUNDS VARBOUNDS(const ENGINESTATE& state, int variable);

// Narrows a variable's bounds; those that it has from the start are replaced. 0 and minus infinity free it.
// A failure changes nothing.
FAILURE SETVARBOUNDS(ENGINESTATE& state, int variable, double lower, double upper);
