#include "platform/persa/lists/row_bounds.h"

#include <utility>

namespace persa {

ROWBOUNDS::ROWBOUNDS(const PROBLEM& whole) : lower(whole.columns()), upper(whole.columns()) {
  if (whole.parameters) return;
  const MATRIX& rows = whole.byRow;
  std::vector<int> taken;
  for (int row = 0; row < whole.rows(); ++row) {
    const char type = whole.rowType[row];
    const int at = rows.begin[row];
    if (whole.rowKind[row] != LINEAR || type == 'N' || rows.begin[row + 1] != at + 1) continue;
    if (!problem) problem = whole;
    const int column = rows.index[at];
    const double factor = rows.value[at], end = whole.rhs[row] / factor;
    const bool isLow = type == 'E' || (type == 'G') == (factor > 0), isHigh = type == 'E' || !isLow;
    double &low = problem->lower[column], &high = problem->upper[column];
    if ((isLow && end > high) || (isHigh && end < low)) continue; // rows tell better what contradicts them
    if (isLow && end > low) {
      low = end;
      lower[column] = {row, factor};
    }
    if (isHigh && end < high) {
      high = end;
      upper[column] = {row, factor};
    }
    taken.push_back(row);
  }
  if (taken.empty()) {
    problem.reset();
    return;
  }
  MATRIX left;
  for (int row = 0; row < whole.rows(); ++row) {
    if (std::ranges::binary_search(taken, row)) {
      problem->rowType[row] = 'N';
      problem->rhs[row] = 0;
    } else {
      left.add(rows.line(row));
    }
    left.closeLine();
  }
  problem->byRow = std::move(left);
  problem->byColumn = transposed(problem->byRow, whole.columns());
}

void ROWBOUNDS::restore(RESULT& result) {
  if (!result.hasDuals) return;
  for (size_t j = 0; j < lower.size(); ++j) {
    double& cost = result.reducedCost[j];
    const auto [row, factor] = problem->sense * cost > 0 ? lower[j] : upper[j];
    if (cost != 0 && row >= 0) result.dual[row] = std::exchange(cost, 0) / factor;
  }
}

} // namespace persa
