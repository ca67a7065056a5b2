/*
 * Moves costs from a total to the columns that its equation adds up. SPREADER keeps a queue of
 * columns with a cost; for each that is continuous and has one row left, it subtracts a multiple
 * of that row from the objective and queues the row's columns, so that totals of totals follow.
 * withSpreadCosts puts the new costs and constant into a copy of the problem and hands out the
 * multiples.
 */
#include "platform/persa/linear/spread_costs.h"

#include "platform/persa/model/row_check.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace persa {

namespace {

class SPREADER {
public:
  explicit SPREADER(const PROBLEM& problem)
      : problem(problem), cost(problem.cost), constant(problem.constant), rowsLeft(problem.columns()) {
    for (int j = 0; j < problem.columns(); ++j) {
      rowsLeft[j] = problem.byColumn.begin[j + 1] - problem.byColumn.begin[j];
      if (cost[j] != 0) open.push_back(j);
    }
    isOnly = open.size() == 1;
  }

  // False: no column is a total.
  bool run() {
    // By index, since spread() appends to `open` meanwhile.
    for (size_t next = 0; next < open.size(); ++next) {
      const int total = open[next];
      if (cost[total] == 0 || problem.isInteger(total) || rowsLeft[total] != 1) continue;
      for (auto [row, factor] : problem.byColumn.line(total))
        if (price.empty() || price[row] == 0) spread(total, row, factor);
    }
    return !price.empty();
  }

  const PROBLEM& problem;
  LARGELIST<double> cost;
  double constant;
  std::vector<double> price; // by row: 0 where it defines nothing

private:
  void spread(int total, int row, double factor) {
    // A lone objective column is spread whatever its bounds; the exemption is used up by the first
    // equation.
    if (problem.rowType[row] != 'E' || !(std::exchange(isOnly, false) || isFree(total, row))) return;
    price.resize(problem.rows());
    // With MIN = T and T - 2x - 3y = 0 the price is 1, and the costs of x and y become 2 and 3.
    price[row] = cost[total] / factor;
    constant += price[row] * problem.rhs[row];
    for (auto [j, value] : problem.byRow.line(row)) {
      const double before = std::exchange(cost[j], cost[j] - price[row] * value);
      // What a cancellation leaves of rounding errors would otherwise count as a cost.
      if (j == total || std::abs(cost[j]) <= ROUNDING * std::abs(before)) cost[j] = 0;
      --rowsLeft[j];
      open.push_back(j);
    }
  }

  // Whether the column's bounds say nothing that the row doesn't.
  bool isFree(int total, int row) const {
    double least = problem.rhs[row], most = least, factor = 1;
    for (auto [j, value] : problem.byRow.line(row)) {
      const auto [low, high] = std::minmax({-value * problem.lower[j], -value * problem.upper[j]});
      if (j == total) {
        factor = value;
      } else {
        least += low;
        most += high;
      }
    }
    // Ordered again, as a negative factor swaps the ends.
    const auto [low, high] = std::minmax({least / factor, most / factor});
    return (problem.lower[total] <= -INFINITE || low >= problem.lower[total]) &&
           (problem.upper[total] >= INFINITE || high <= problem.upper[total]);
  }

  std::vector<int> rowsLeft; // by column: that define nothing
  std::vector<int> open;
  bool isOnly; // the column in the objective
};

} // namespace

std::optional<PROBLEM> withSpreadCosts(const PROBLEM& problem, std::vector<double>& missingPrices) {
  SPREADER spreader(problem);
  if (!spreader.run()) return {};
  missingPrices = std::move(spreader.price);
  PROBLEM result = problem;
  result.cost = std::move(spreader.cost);
  result.constant = spreader.constant;
  return result;
}

} // namespace persa
