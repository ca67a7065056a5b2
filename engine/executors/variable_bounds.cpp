/*
 * Intersects the wanted bounds with those the variable has, moves its point into the result and
 * stores both. The two checks come before the first write.
 */
#include "engine/executors/variable_bounds.h"

FAILURE SETVARBOUNDS(ENGINESTATE& state, int variable, double lower, double upper) {
  if (std::fabs(lower) > ENGINEINF || std::fabs(upper) > ENGINEINF) return MSG_HUGEBOUND;
  const BOUNDS wanted = STOREDBOUNDS(lower, upper);
  lower = wanted.lower, upper = wanted.upper;

  variable = std::abs(variable);
  const BOUNDS now = VARBOUNDS(state, variable);
  // 0 to infinity counts as untouched: a request for -5 to 5 replaces it, but turns 1 to 10 into 1
  // to 5.
  if (now.lower != 0 || now.upper < ENGINEINF) {
    lower = std::max(lower, now.lower);
    upper = std::min(upper, now.upper);
  }
  if (upper < lower) return MSG_CONFLICTINGBOUNDS;

  int& kind = ints(state, state.vars.VARSTATE)[variable];
  if (kind < VS_FIXED) {
    double& value = reals(state, state.vars.VARPOINT)[variable];
    value = std::clamp(value, lower, upper);
  }
  // A range open on both sides is stored as 0 and minus infinity.
  if (lower <= -ENGINEINF && upper >= ENGINEINF) {
    lower = 0, upper = -ENGINEINF;
    if (kind < VS_FIXED) kind = VS_FREE;
  }
  reals(state, state.vars.VARLOWER)[variable] = lower;
  reals(state, state.vars.VARUPPER)[variable] = upper;
  return 0;
}
