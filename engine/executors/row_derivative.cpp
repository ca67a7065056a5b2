#include "engine/executors/row_derivative.h"

#include "engine/executors/tuple_positions.h"

int NUMDERIV(WORKSPACE& work, ENGINESTATE& state, int row, int variable, double& derivative) {
  constexpr double STEP = 1.0 / 4096;
  double before, after;
  if (EVALSTOREDCODE(work, state, row, before) != 0) return 1;
  double old = reals(work, state, state.vars.VARVALUE)[variable];
  reals(work, state, state.vars.VARVALUE)[variable] = old + STEP;
  int status = EVALSTOREDCODE(work, state, row, after);
  reals(work, state, state.vars.VARVALUE)[variable] = old;
  if (status != 0) return 1;
  derivative = (after - before) / STEP;
  return 0;
}
