// What a point is worth: its objective, and by how much it misses rows, bounds and whole numbers.
#include "platform/persa/model/row_check.h"
#include "platform/persa/model/solvers.h"

#include <algorithm>
#include <cmath>

namespace persa {

// Arithmetic leaves 4.99999999999999 where 5 is meant, which people would find in their workbooks.
static double withoutNoise(double value) {
  // Rounds to 4 decimals and takes that only where it is within 2e-14 of the value, relative above
  // 1: 4.99999999999999 is 1e-14 off 5, less than 1e-13, and becomes 5. Adding 0.0 turns -0 into
  // 0.
  constexpr double NOISE = 2e-14, DECIMALS = 1e4;
  const double plain = std::nearbyint(value * DECIMALS) / DECIMALS;
  return std::abs(value - plain) <= NOISE * std::max(1.0, std::abs(value)) ? plain + 0.0 : value;
}

// result.x must hold one value a column. It is cleaned in place first, so that objective, slacks
// and infeasibilities belong to the very numbers that stay in the result.
void measurePoint(const PROBLEM& problem, RESULT& result) {
  std::transform(result.x.begin(), result.x.end(), result.x.begin(), withoutNoise);
  const std::vector<double>& x = result.x;
  std::vector<double> activity(problem.rows());
  result.objective = problem.constant;
  result.infeasibility = result.integerInfeasibility = 0;
  for (int j = 0; j < problem.columns(); ++j) {
    result.objective += problem.cost[j] * x[j];
    result.infeasibility += beyondBounds(problem.lower[j], problem.upper[j], x[j]);
    if (problem.isInteger(j)) result.integerInfeasibility += std::abs(x[j] - std::round(x[j]));
    for (int i = problem.byColumn.begin[j]; i < problem.byColumn.begin[j + 1]; ++i)
      activity[problem.byColumn.index[i]] += problem.byColumn.value[i] * x[j];
  }
  for (const QUADTERM& term : problem.quadratics) {
    // A square counts half: value 4 at x = 3 gives 4 * 9 * 0.5 = 18.
    double value = term.value * x[term.first] * x[term.second] * (term.first == term.second ? 0.5 : 1);
    (term.row < 0 ? result.objective : activity[term.row]) += value;
  }
  result.slack.resize(problem.rows());
  for (int i = 0; i < problem.rows(); ++i) {
    // The check below wants activity minus right-hand side, hence its minus sign.
    result.slack[i] = problem.rhs[i] - activity[i];
    result.infeasibility += missed(problem.rowType[i], -result.slack[i]);
  }
}

} // namespace persa
