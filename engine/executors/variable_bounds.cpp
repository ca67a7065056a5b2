#include "engine/executors/variable_bounds.h"

#include <algorithm>
#include <cmath>

namespace {
bool isfreemark(const ENGINESTATE& state, double lower, double upper) {
  return lower == 0 && upper <= -state.options.INF;
}
} // namespace

BOUNDS VARBOUNDS(WORKSPACE& work, const ENGINESTATE& state, int variable) {
  const double lower = reals(work, state, state.vars.VARLOWER)[variable];
  const double upper = reals(work, state, state.vars.VARUPPER)[variable];
  if (isfreemark(state, lower, upper)) return {-state.options.INF, state.options.INF};
  return {lower, upper};
}

int SETVARBOUNDS(WORKSPACE& work, ENGINESTATE& state, int variable, double lower, double upper) {
  const double INF = state.options.INF;
  if (std::fabs(lower) > INF || std::fabs(upper) > INF) return 1;
  if (isfreemark(state, lower, upper)) lower = -INF, upper = INF;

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
