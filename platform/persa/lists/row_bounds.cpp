/*
 * Turns linear rows of a single column into bounds on that column and, after the solve, gives
 * those rows their duals back. The constructor gathers such rows, leaves out those that contradict
 * each other, tightens the bounds in a copy of the problem and empties the rows there, which keeps
 * all row numbers as they were. The rows that bounds came from are remembered by column, and
 * restoring reads them. Where no row is taken, there is no new problem.
 */
#include "platform/persa/lists/row_bounds.h"

#include "platform/numerics/interval.h"

#include <algorithm>
#include <utility>

namespace persa {

ROWBOUNDS::ROWBOUNDS(const PROBLEM& whole) : lower(whole.columns()), upper(whole.columns()) {
  if (whole.parameters) return;
  const MATRIX& rows = whole.byRow;
  auto isBound = [&](int row) {
    return whole.rowKind[row] == LINEAR && whole.rowType[row] != 'N' &&
           rows.begin[row + 1] == rows.begin[row] + 1;
  };
  // A negative factor turns the row round: -2 * X <= 6 has its end at -3 and gives X >= -3.
  auto limitsOf = [&](int row) -> INTERVAL {
    const double factor = rows.value[rows.begin[row]], end = whole.rhs[row] / factor;
    if (whole.rowType[row] == 'E') return end;
    return (whole.rowType[row] == 'G') == (factor > 0) ? INTERVAL{end, ENDLESS} : INTERVAL{-ENDLESS, end};
  };
  // What contradicts a bound or another row may only do so by its last digits: rows may be missed by these.
  std::vector<INTERVAL> left;
  for (int j = 0; j < whole.columns(); ++j) left.push_back({whole.lower[j], whole.upper[j]});
  std::vector<int> taken;
  for (int row = 0; row < whole.rows(); ++row) {
    if (!isBound(row)) continue;
    INTERVAL& own = left[rows.index[rows.begin[row]]];
    const INTERVAL limits = limitsOf(row);
    own = {std::max(own.low, limits.low), std::min(own.high, limits.high)};
    taken.push_back(row);
  }
  // X >= 5 beside X <= 4 leaves nothing, so both stay rows. The rest remain in ascending order, as
  // the binary search below needs.
  std::erase_if(taken, [&](int row) { return left[rows.index[rows.begin[row]]].isEmpty(); });
  if (taken.empty()) return;
  problem = whole;
  for (int row : taken) {
    const auto [column, factor] = *rows.line(row).begin();
    const auto [low, high] = limitsOf(row);
    // Only a bound that gets tighter changes its source; of two equal ones the first keeps it.
    if (low > problem->lower[column]) {
      problem->lower[column] = low;
      lower[column] = {row, factor};
    }
    if (high < problem->upper[column]) {
      problem->upper[column] = high;
      upper[column] = {row, factor};
    }
  }
  MATRIX others;
  for (int row = 0; row < whole.rows(); ++row) {
    if (std::ranges::binary_search(taken, row)) {
      problem->rowType[row] = 'N';
      problem->rhs[row] = 0;
    } else {
      others.add(rows.line(row));
    }
    others.closeLine();
  }
  problem->byRow = std::move(others);
  problem->byColumn = transposed(problem->byRow, whole.columns());
}

void ROWBOUNDS::restore(RESULT& result) {
  if (!result.hasDuals) return;
  for (size_t j = 0; j < lower.size(); ++j) {
    double& cost = result.reducedCost[j];
    // The sign tells which bound holds the column. A reduced cost of 6 on a row with factor 2
    // becomes a dual of 3, and the column keeps 0.
    const auto [row, factor] = problem->sense * cost > 0 ? lower[j] : upper[j];
    if (cost != 0 && row >= 0) result.dual[row] = std::exchange(cost, 0) / factor;
  }
}

} // namespace persa
