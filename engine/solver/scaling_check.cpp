#include "engine/solver/scaling_check.h"

#include <cmath>

#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/messages/errmsh.h"

namespace {

struct COEFFICIENT {
  double size = 0;
  int row = 0, column = 0; // as the matrix counts them; column 0 is the right-hand side
};

} // namespace

void CHECKSCALING(ENGINESTATE& state) {
  const GENERATEDSTATE& gen = state.gen;
  if (state.options.SCALEW <= 0 || state.stoch.SPMODE >= 0 || !gen.RBCOEF) return;
  COEFFICIENT largest, smallest;
  auto take = [&](double value, int row, int column) {
    const double size = std::fabs(value);
    if (size == 0 || row < 1) return; // of a nonlinear row nobody knows them
    if (size > largest.size) largest = {size, row, column};
    if (smallest.size == 0 || size < smallest.size) smallest = {size, row, column};
  };
  auto coef = reals(state, gen.RBCOEF), rhs = reals(state, gen.RBRHS);
  auto row = ints(state, gen.RBROW), start = ints(state, gen.RBCOLSTART);
  for (int j = 1; j <= gen.NEXPVARS; j++)
    for (int k = start[j]; k < start[j + 1]; k++) take(coef[k], row[k], j);
  const ROWORDER rows(state);
  for (int i = rows.begin(); i < rows.end(); i++) take(rhs[i + 2], i + 2, 0);
  if (largest.size <= state.options.SCALEW * smallest.size) return;

  const COLUMNORDER columns(state);
  int place = 1;
  for (const COEFFICIENT& found : {largest, smallest}) {
    state.errors.ERRVALUE[(place + 1) / 2] = found.size;
    state.errors.ERRARG[place++] = rows.row(found.row - 2);
    state.errors.ERRARG[place++] = found.column > 0 ? columns.variable(found.column - 1) : 0;
  }
  ERRMSH(state, MSG_POORLYSCALED);
}
