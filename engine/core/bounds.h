// What bounds say of a variable.
#pragma once

#include <algorithm>
#include <cmath>

#include "engine/core/state.h"

struct BOUNDS {
  double lower, upper;
};

// Bounds as they count: free variables, whose bounds are stored as 0 and minus infinity, have two infinities.
inline BOUNDS STOREDBOUNDS(double lower, double upper) {
  return lower == 0 && upper <= -ENGINEINF ? BOUNDS{-ENGINEINF, ENGINEINF} : BOUNDS{lower, upper};
}

inline BOUNDS VARBOUNDS(const ENGINESTATE& state, int variable) {
  return STOREDBOUNDS(reals(state, state.vars.VARLOWER)[variable],
                      reals(state, state.vars.VARUPPER)[variable]);
}

// What a variable is that a solve can do without: 0, or the value next to it that it may have.
inline double IDLEVALUE(BOUNDS bounds, bool integer) {
  const double nearest = std::clamp(0.0, bounds.lower, bounds.upper);
  return !integer ? nearest : nearest > 0 ? std::ceil(nearest) : std::floor(nearest);
}
