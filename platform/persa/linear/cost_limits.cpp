#include "platform/persa/linear/cost_limits.h"

#include "platform/persa/lists/extension.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace persa {

namespace {

constexpr double FAR = 1e7; // from here on a limit may mean none

bool isFarSwitch(const PROBLEM& problem, MATRIX::ENTRY entry) {
  return std::abs(entry.value) >= FAR && problem.isInteger(entry.index) && problem.lower[entry.index] == 0 &&
         problem.upper[entry.index] == 1;
}

std::vector<int> rowsOfFarSwitches(const PROBLEM& problem) {
  std::vector<int> rows;
  for (int i = 0; i < problem.rows(); ++i)
    if (problem.rowType[i] != 'E' && std::ranges::any_of(problem.byRow.line(i), [&](MATRIX::ENTRY entry) {
          return isFarSwitch(problem, entry);
        }))
      rows.push_back(i);
  return rows;
}

// The problem with the ends that its rows imply, but for these, and no far ends of its own.
PROBLEM withEnds(PROBLEM problem, const std::vector<int>& switchedRows) {
  for (int i : switchedRows) problem.rowType[i] = 'N';
  for (double& lower : problem.lower)
    if (lower <= -FAR) lower = -INFINITE;
  for (double& upper : problem.upper)
    if (upper >= FAR) upper = INFINITE;
  LARGELIST<double> lower = problem.lower, upper = problem.upper;
  impliedBounds(problem, lower, upper);
  problem.lower = std::move(lower);
  problem.upper = std::move(upper);
  return problem;
}

} // namespace

bool needsCostLimits(const PROBLEM& problem) {
  const std::vector<int> rows = rowsOfFarSwitches(problem);
  if (rows.empty() || std::ranges::all_of(problem.cost, [](double cost) { return cost == 0; })) return false;
  const PROBLEM ended = withEnds(problem, rows);
  return std::ranges::any_of(rows, [&](int i) {
    return std::ranges::any_of(problem.byRow.line(i), [&](MATRIX::ENTRY entry) {
      const bool isHigh = (entry.value > 0) == (problem.rowType[i] == 'L');
      return std::abs(isHigh ? ended.upper[entry.index] : ended.lower[entry.index]) >= INFINITE;
    });
  });
}

std::optional<PROBLEM> withCostLimits(const PROBLEM& problem, double value) {
  constexpr double ROOM = 0.01, MUCH = 10;
  PROBLEM limited = problem;
  std::vector<MATRIX::ENTRY> costs;
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.cost[j] != 0) costs.push_back({j, problem.cost[j]});
  limited.byRow.add(costs);
  limited.closeRow(problem.sense > 0 ? 'L' : 'G', value - problem.constant);
  limited = withEnds(std::move(limited), rowsOfFarSwitches(problem));
  std::optional<PROBLEM> result;
  for (int j = 0; j < problem.columns(); ++j) {
    const double lower = limited.lower[j], upper = limited.upper[j];
    const bool hasLower = problem.lower[j] <= -FAR && lower > problem.lower[j] / MUCH,
               hasUpper = problem.upper[j] >= FAR && upper < problem.upper[j] / MUCH;
    if (!hasLower && !hasUpper) continue;
    if (!result) result = problem;
    if (hasLower) result->lower[j] = std::floor(lower - ROOM * std::abs(lower)) - 1;
    if (hasUpper) result->upper[j] = std::ceil(upper + ROOM * std::abs(upper)) + 1;
  }
  return result;
}

} // namespace persa
