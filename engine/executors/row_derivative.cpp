/*
 * Estimates a derivative by running the row's code at the variable's value and one step to either
 * side. The old value is put back after each run, even a failed one.
 */
#include "engine/executors/row_derivative.h"

#include <algorithm>
#include <cmath>

#include "engine/executors/tuple_positions.h"

int NUMDERIV(WORKSPACE& work, ENGINESTATE& state, int row, int variable, double& derivative) {
  constexpr double STEP = 1.0 / 4096, BEND = 0.01;
  const double old = reals(work, state, state.vars.VARVALUE)[variable];
  auto evaluate = [&](double x, double& value) {
    reals(work, state, state.vars.VARVALUE)[variable] = x;
    const int status = EVALSTOREDCODE(work, state, row, value);
    reals(work, state, state.vars.VARVALUE)[variable] = old;
    return status == 0;
  };
  double here, after, before;
  if (!evaluate(old, here) || !evaluate(old + STEP, after)) return 1;
  derivative = (after - here) / STEP;
  // Where the row doesn't bend, both sides together are much more exact.
  if (!evaluate(old - STEP, before)) return 0;
  const double behind = (here - before) / STEP;
  // Slopes of 2 and 1.99 differ by 0.01, within 0.01 * 2, so both sides are used; at a kink the
  // forward slope stays.
  if (std::fabs(derivative - behind) <= BEND * std::max({1.0, std::fabs(derivative), std::fabs(behind)}))
    derivative = (after - before) / (2 * STEP);
  return 0;
}
