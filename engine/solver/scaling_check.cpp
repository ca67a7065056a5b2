#include "engine/solver/scaling_check.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/messages/errmsh.h"

namespace {

struct COEFFICIENT {
  double size = 0;
  int column = 0; // as the matrix counts them; 0 is the right-hand side
};

// The solver gives each row a unit of its own. So only numbers of the same row can be too far apart.
struct EXTREMES {
  COEFFICIENT largest, smallest;
  void take(double value, int column) {
    const double size = std::fabs(value);
    if (size == 0) return;
    if (size > largest.size) largest = {size, column};
    if (smallest.size == 0 || size < smallest.size) smallest = {size, column};
  }
  double ratio() const { return smallest.size > 0 ? largest.size / smallest.size : 0; }
};

} // namespace

void CHECKSCALING(ENGINESTATE& state) {
  const GENERATEDSTATE& gen = state.gen;
  if (state.options.SCALEW <= 0 || state.stoch.SPMODE >= 0 || !gen.RBCOEF) return;
  const ROWORDER rows(state);
  auto coef = reals(state, gen.RBCOEF), rhs = reals(state, gen.RBRHS);
  auto row = ints(state, gen.RBROW), start = ints(state, gen.RBCOLSTART);
  std::vector<EXTREMES> extremes(rhs.size() + 1);
  for (int j = 1; j <= gen.NEXPVARS; ++j)
    for (int k = start[j]; k < start[j + 1]; ++k)
      if (row[k] >= 1) extremes[row[k]].take(coef[k], j); // of a nonlinear row nobody knows them
  for (int i = rows.begin(); i < rows.end(); ++i) extremes[i + 2].take(rhs[i + 2], 0);
  const auto worst = std::ranges::max_element(extremes, {}, &EXTREMES::ratio);
  if (worst->ratio() <= state.options.SCALEW) return;

  const COLUMNORDER columns(state);
  int place = 1;
  for (const COEFFICIENT& found : {worst->largest, worst->smallest}) {
    state.errors.ERRVALUE[(place + 1) / 2] = found.size;
    state.errors.ERRARG[place++] = rows.row(int(worst - extremes.begin()) - 2);
    state.errors.ERRARG[place++] = found.column > 0 ? columns.variable(found.column - 1) : 0;
  }
  ERRMSH(state, MSG_POORLYSCALED);
  state.options.SCALEW = 0; // once is enough in a run, which gives its options back at its end
}
