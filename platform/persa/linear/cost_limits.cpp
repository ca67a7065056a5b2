/*
 * Finds nearer limits for columns without end, or with a very far one, in problems where switches
 * have huge coefficients. withNetworkLimits adds up the numbers from which the amounts in a
 * network can come, by way of REACHES. withCostLimits takes an objective value instead and lets
 * the costs, as one more row, imply limits; needsCostLimits tells beforehand whether a switch's
 * row has a column that lacks the end that matters. Both return a changed copy, or nothing if they
 * found no limit. All three use withEnds, which sets the switches' rows and far ends aside, so
 * that these imply nothing.
 */
#include "platform/persa/linear/cost_limits.h"

#include "platform/persa/linear/column_steps.h"
#include "platform/persa/lists/extension.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>
#include <utility>

namespace persa {

namespace {

constexpr double FAR = 1e7; // from here on a limit may mean none

// Exactly 0 to 1: a switch that its bounds have fixed doesn't count.
bool isFarSwitch(const PROBLEM& problem, MATRIX::ENTRY entry) {
  return std::abs(entry.value) >= FAR && problem.isInteger(entry.index) && problem.lower[entry.index] == 0 &&
         problem.upper[entry.index] == 1;
}

std::vector<int> rowsOfFarSwitches(const PROBLEM& problem) {
  std::vector<int> rows;
  for (int i = 0; i < problem.rows(); ++i)
    if ((problem.rowType[i] == 'L' || problem.rowType[i] == 'G') &&
        std::ranges::any_of(problem.byRow.line(i),
                            [&](MATRIX::ENTRY entry) { return isFarSwitch(problem, entry); }))
      rows.push_back(i);
  return rows;
}

// The problem with the ends that its rows imply, but for these, and no far ends of its own.
PROBLEM withEnds(PROBLEM problem, const std::vector<int>& switchedRows) {
  // x - 1e7 z <= 0 would imply x <= 1e7, the very number that may mean none.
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

// Whether no column can make the objective better without end.
bool isObjectiveLimited(const PROBLEM& ended) {
  for (int j = 0; j < ended.columns(); ++j) {
    // As if minimised: maximising 3x gives -3, so x needs an upper end.
    const double cost = ended.sense * ended.cost[j];
    if (cost != 0 && std::abs(cost > 0 ? ended.lower[j] : ended.upper[j]) >= INFINITE) return false;
  }
  return true;
}

bool isEndless(const PROBLEM& problem, int j) {
  return problem.lower[j] <= -INFINITE || problem.upper[j] >= INFINITE;
}

// Counts continuous columns in other units, such as boxes or what scrap leaves, so that their coefficients in
// a row are of one size where that can be. Returns these units.
std::vector<double> takeEvenUnits(PROBLEM& problem) {
  constexpr double NOISE = 1e-12;
  // 0 means not yet known. Each unit and size is set once; integers keep the unit 0.
  std::vector<double> unit(problem.columns()), size(problem.rows());
  std::vector<int> open;
  for (int first = 0; first < problem.columns(); ++first) {
    if (problem.isInteger(first) || unit[first] != 0) continue;
    unit[first] = 1;
    open.push_back(first);
    // Goes from column to row to column. In 12b - x = 0, b with unit 1 gives the row the size 12,
    // and x the unit 12: it counts dozens now. Where a circle of rows asks for two different
    // units, the first one stays and a row remains uneven.
    while (!open.empty()) {
      const int column = open.back();
      open.pop_back();
      for (auto [row, factor] : problem.byColumn.line(column)) {
        if (problem.rowType[row] == 'N' || size[row] != 0) continue;
        size[row] = std::abs(factor) * unit[column];
        for (auto [j, value] : problem.byRow.line(row)) {
          if (problem.isInteger(j) || unit[j] != 0) continue;
          unit[j] = size[row] / std::abs(value);
          open.push_back(j);
        }
      }
    }
  }
  // Only byRow and the bounds change to the new units. byColumn and the costs keep the old ones,
  // so they don't fit together with the rows afterwards.
  for (int i = 0; i < problem.rows(); ++i)
    for (int k = problem.byRow.begin[i]; k < problem.byRow.begin[i + 1]; ++k) {
      const int j = problem.byRow.index[k];
      if (problem.isInteger(j)) continue;
      double& value = problem.byRow.value[k];
      value *= unit[j];
      // networksOf compares sizes exactly, so what the product adds by rounding has to go.
      if (std::abs(std::abs(value) - size[i]) <= NOISE * size[i]) value = std::copysign(size[i], value);
    }
  for (int j = 0; j < problem.columns(); ++j) {
    if (problem.isInteger(j)) continue;
    if (problem.lower[j] > -INFINITE) problem.lower[j] /= unit[j];
    if (problem.upper[j] < INFINITE) problem.upper[j] /= unit[j];
  }
  return unit;
}

// How far the amounts in each network go. At a corner each limit of a row or column counts once at most, and
// no more of them than there are columns. A far switch counts where its row says something. Whole amounts may
// be off a corner, by less than what all of them can change by together for each column.
class REACHES {
public:
  REACHES(const PROBLEM& original, const std::vector<int>& switchedRows)
      : problem(original), numbers(problem.columns()), reach(problem.columns()) {
    for (int j = 0; j < problem.columns(); ++j)
      if (isEndless(problem, j)) problem.columnType[j] = 'C';
    // The units come first: without them, rows with 12 and 1 would break the network.
    unit = takeEvenUnits(problem);
    network = networksOf(problem);
    for (int i = 0; i < problem.rows(); ++i)
      if (problem.rowType[i] != 'N') addRow(i);
    std::vector<int> members(problem.columns());
    std::vector<double> step(problem.columns(), 1);
    for (int j = 0; j < problem.columns(); ++j) {
      if (network[j] < 0) continue;
      ++members[network[j]];
      if (original.isInteger(j)) {
        // The smallest common multiple of 1 and the steps of whole amounts in the new units: units
        // of 1/2 and 1/3 make steps of 2 and 3, together 6.
        double& ofAll = step[network[j]];
        ofAll *= 1 / unit[j] / commonDivisor(ofAll, 1 / unit[j]);
      }
      for (double end : {problem.lower[j], problem.upper[j]})
        if (std::abs(end) < INFINITE) numbers[network[j]].push_back(std::abs(end));
    }
    for (int j = 0; j < problem.columns(); ++j) {
      std::vector<double>& all = numbers[j];
      // Asked before the list is cut, so a fraction among the smaller numbers counts too. With two
      // members, 100, 40 and 7.5 give 100 + 40, and 2 steps of 1 for the fraction: 142.
      const bool isWhole =
          step[j] == 1 && std::ranges::all_of(all, [](double one) { return one == std::floor(one); });
      std::ranges::sort(all, std::greater());
      if (int(all.size()) > members[j]) all.resize(members[j]);
      reach[j] = std::accumulate(all.begin(), all.end(), 0.0);
      if (!isWhole) reach[j] = std::ceil(reach[j]) + members[j] * step[j];
    }
    // Needs the reach of the networks, so it comes last.
    for (int i : switchedRows) checkSwitches(i);
  }

  // Infinite: nobody knows.
  double operator[](int j) const {
    // Back to the problem's own units, rounded up: 5 dozens are 60.
    const double most = inUnits(j);
    return most >= INFINITE || unit[j] == 1 ? most : std::ceil(most * unit[j]);
  }

private:
  double inUnits(int j) const { return network[j] < 0 ? INFINITE : reach[network[j]]; }

  void addRow(int i) {
    double limit = problem.rhs[i], others = 0, size = 0;
    int group = -1;
    for (const MATRIX::ENTRY entry : problem.byRow.line(i)) {
      const auto [j, value] = entry;
      if (!problem.isInteger(j)) {
        // A row's continuous columns are in one network, with one size, so the last one speaks for
        // them. If it is in none, the row is passed over below.
        group = network[j];
        size = std::abs(value);
      } else if (problem.rowType[i] == 'E' || !isFarSwitch(problem, entry)) {
        // Both ends are finite, as endless integers are continuous here.
        others += std::abs(value) * std::max(std::abs(problem.lower[j]), std::abs(problem.upper[j]));
      } else if ((value > 0) == (problem.rowType[i] == 'L')) {
        // This switch makes the row tight at 1: x + 1e7 z <= 10000050 leaves x <= 50. In x - 1e7 z
        // <= 0 the row is tight at 0, and the limit stays as it is.
        limit -= value;
      }
    }
    if (group >= 0 && std::abs(limit) < INFINITE) numbers[group].push_back((std::abs(limit) + others) / size);
  }

  // A coefficient that amounts may come to is a limit like others, and not "none".
  void checkSwitches(int row) {
    double far = INFINITE, most = 0;
    for (const MATRIX::ENTRY entry : problem.byRow.line(row))
      if (isFarSwitch(problem, entry))
        far = std::min(far, std::abs(entry.value));
      else if (!problem.isInteger(entry.index))
        most += std::abs(entry.value) * inUnits(entry.index);
    // Amounts have to stay within half of the smallest far coefficient: with 1e7, a sum of 4e6
    // passes, while 6e6 makes the reach of the row's network unknown.
    if (2 * most <= far) return;
    for (auto [j, value] : problem.byRow.line(row))
      if (network[j] >= 0) reach[network[j]] = INFINITE;
  }

  PROBLEM problem;          // endless integers are continuous in it,
  std::vector<double> unit; // and columns in these units
  std::vector<int> network;
  std::vector<std::vector<double>> numbers; // by network
  std::vector<double> reach;
};

} // namespace

std::optional<PROBLEM> withNetworkLimits(const PROBLEM& problem) {
  const std::vector<int> rows = rowsOfFarSwitches(problem);
  if (rows.empty()) return {};
  const PROBLEM ended = withEnds(problem, rows);
  // If the objective gets better without end, new limits would make up an optimum that isn't
  // there.
  if (!isObjectiveLimited(ended)) return {};
  const REACHES reach(problem, rows);
  std::optional<PROBLEM> result;
  for (int i : rows)
    for (auto [j, value] : problem.byRow.line(i)) {
      const double most = reach[j];
      // `ended` only tells which columns lack an end; how far they go comes from the problem as it
      // was given.
      if (most >= INFINITE || !isEndless(ended, j)) continue;
      if (!result) result = problem;
      // Never wider than the column's own limits, so a column that stands in several of the rows
      // can be met again.
      result->lower[j] = std::max(result->lower[j], -most);
      result->upper[j] = std::min(result->upper[j], most);
    }
  return result;
}

bool needsCostLimits(const PROBLEM& problem) {
  const std::vector<int> rows = rowsOfFarSwitches(problem);
  // Without costs the row that withCostLimits adds would limit nothing.
  if (rows.empty() || std::ranges::all_of(problem.cost, [](double cost) { return cost == 0; })) return false;
  const PROBLEM ended = withEnds(problem, rows);
  return std::ranges::any_of(rows, [&](int i) {
    return std::ranges::any_of(problem.byRow.line(i), [&](MATRIX::ENTRY entry) {
      // The end towards which the column strains the row: in x - 1e7 z <= 0 that is the upper one
      // of x and the lower one of z.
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
  // Holds for points at least as good as the value; worse ones may be cut off. The constant is no
  // part of the row, so it is taken from the value.
  limited.closeRow(problem.sense > 0 ? 'L' : 'G', value - problem.constant);
  // Asks the problem without the new row: a cost of 1e7 on a switch would otherwise have the cost
  // row itself set aside. The other rows keep their numbers, as the new one comes last.
  limited = withEnds(std::move(limited), rowsOfFarSwitches(problem));
  std::optional<PROBLEM> result;
  for (int j = 0; j < problem.columns(); ++j) {
    const double lower = limited.lower[j], upper = limited.upper[j];
    // Only far ends are replaced, and only by some less than a tenth as far: instead of 1e8, a
    // limit has to be below 1e7.
    const bool hasLower = problem.lower[j] <= -FAR && lower > problem.lower[j] / MUCH,
               hasUpper = problem.upper[j] >= FAR && upper < problem.upper[j] / MUCH;
    if (!hasLower && !hasUpper) continue;
    if (!result) result = problem;
    // Some room, so that rounding in the implied limit cuts off nothing: 3x + 2y <= 750 with y >=
    // 0 implies x <= 250, which becomes 252.5, then 253, then 254.
    if (hasLower) result->lower[j] = std::floor(lower - ROOM * std::abs(lower)) - 1;
    if (hasUpper) result->upper[j] = std::ceil(upper + ROOM * std::abs(upper)) + 1;
  }
  return result;
}

} // namespace persa
