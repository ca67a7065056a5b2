#include "engine/executors/variable_bounds.h"

#include <algorithm>
#include <cmath>

BOUNDS STOREDBOUNDS(const ENGINESTATE& state, double lower, double upper) {
  if (lower == 0 && upper <= -state.options.INF) return {-state.options.INF, state.options.INF};
  return {lower, upper};
}

BOUNDS VARBOUNDS(WORKSPACE& work, const ENGINESTATE& state, int variable) {
  return STOREDBOUNDS(state, reals(work, state, state.vars.VARLOWER)[variable],
                      reals(work, state, state.vars.VARUPPER)[variable]);
}

int SETVARBOUNDS(WORKSPACE& work, ENGINESTATE& state, int variable, double lower, double upper) {
  const double INF = state.options.INF;
  if (std::fabs(lower) > INF || std::fabs(upper) > INF) return 1;
  const BOUNDS wanted = STOREDBOUNDS(state, lower, upper);
  lower = wanted.lower, upper = wanted.upper;

  variable = std::abs(variable);
  const BOUNDS now = VARBOUNDS(work, state, variable);
  if (now.lower != 0 || now.upper < INF) {
    lower = std::max(lower, now.lower);
    upper = std::min(upper, now.upper);
  }
  if (upper < lower) return 2;

  int& kind = ints(work, state, state.vars.VARSTATE)[variable];
  if (kind < VS_FIXED) {
    double& value = reals(work, state, state.vars.VARVALUE)[variable];
    value = std::clamp(value, lower, upper);
  }
  if (lower <= -INF && upper >= INF) {
    lower = 0, upper = -INF;
    if (kind < VS_FIXED) kind = VS_FREE;
  }
  reals(work, state, state.vars.VARLOWER)[variable] = lower;
  reals(work, state, state.vars.VARUPPER)[variable] = upper;
  return 0;
}
