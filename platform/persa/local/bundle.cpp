#include "platform/persa/local/bundle.h"

#include <algorithm>
#include <cmath>

namespace persa {

constexpr double EXACT = 1e-9;    // by which rows may be missed
constexpr double STEEPEST = 1e10; // slope with which the linear solver comes to an end

bool BUNDLE::descend(SEARCHRESULT& found) {
  constexpr double MUCH = 1e7;
  constexpr int FEW = 40; // planes for each step, as long as these lead on
  // Columns that nothing depends on here may lie anywhere.
  for (int row = -1; row < problem.rows(); ++row)
    if (const auto slopes = program.evaluator.slopesOf(row, found.x))
      for (auto [column, slope] : *slopes)
        if (slope != 0) size = std::max(size, std::abs(found.x[column]));
  mostEffort = std::min(model.effort + MUCH, program.mostEffort);
  for (int most : {FEW, 20 + 3 * problem.columns()}) {
    for (double reach = 0.1 * size; reach > 1e-7 * size; reach /= 10)
      while (step(found, reach, most))
        if (mustStop(model, 0)) return false;
    if (!found.pull.empty()) return true;
  }
  return program.evaluator.hasBranches(); // beside a jump planes never agree
}

// To where the planes are lowest within reach. False: nowhere; if no way leads down, the point gets its
// prices.
bool BUNDLE::step(SEARCHRESULT& found, double reach, int most) {
  constexpr double SHARE = 0.1, NOTHING = 1e-6; // of the promised gain, of the objective's terms
  constexpr double LITTLE = 1e-4;
  const double terms = program.evaluator.measured(-1, found.x.data()).size;
  begin(found, reach);
  found.pull.clear();
  if (!touch(found, found.x, reach)) return false;
  RESULT lowest;
  std::vector<double> before;
  for (int i = 0; i < most && model.effort < mostEffort && !mustStop(model, 0); ++i) {
    constexpr unsigned char OPEN = 1; // Clp's status of a row that doesn't hold, as new ones don't
    if (i > 0) lowest.basis.resize(planes.columns() + planes.rows(), OPEN);
    (void)solveLinear(model, planes, 0, lowest);
    if (lowest.status != STATUS_OPTIMAL) return false;
    if (lowest.x == before) return false; // functions that bend the other way tell nothing new
    before = lowest.x;
    SEARCHRESULT next = found;
    for (int j = 0; j < problem.columns(); ++j)
      next.x[j] = std::clamp(found.x[j] + reach * lowest.x[j], program.lower[j], program.upper[j]);
    search.measure(next);
    const double gain = problem.sense * (found.objective - next.objective);
    const double promise = -problem.sense * lowest.objective * reach;
    const bool isRepaired = found.violation > EXACT && next.violation < SHARE * found.violation;
    if (isRepaired
            ? gain > -LITTLE * terms
            : next.violation <= std::max(found.violation, EXACT) && gain > 0 && gain >= SHARE * promise) {
      found = std::move(next);
      return true;
    }
    if (promise * size / reach <= NOTHING * terms) {
      // What a point gains by missing its rows is no descent. Rows that say the same but for rounding errors
      // leave no way either, at prices without end.
      constexpr double ENDLESSPRICE = 1e9;
      auto isEndless = [&](double price) { return std::abs(price) > ENDLESSPRICE * std::max(1.0, terms); };
      if (found.violation <= 100 * EXACT && std::ranges::none_of(lowest.dual, isEndless))
        takePrices(lowest, found);
      return false;
    }
    if (!touch(found, next.x, reach)) return false;
  }
  return false;
}

void BUNDLE::takePrices(const RESULT& lowest, SEARCHRESULT& found) const {
  found.dual.assign(problem.rows(), 0);
  for (size_t k = 0; k < origin.size(); ++k)
    if (origin[k] >= 0) found.dual[origin[k]] += lowest.dual[k];
  found.hasDuals = true;
  found.pull.assign(lowest.reducedCost.begin(), lowest.reducedCost.begin() + problem.columns());
}

void BUNDLE::begin(const SEARCHRESULT& found, double reach) {
  const int columns = problem.columns();
  planes = PROBLEM();
  origin.clear();
  planes.sense = problem.sense;
  planes.columnType.assign(columns + 1, 'C');
  for (int j = 0; j < columns; ++j) {
    planes.lower.push_back(std::max((program.lower[j] - found.x[j]) / reach, -1.0));
    planes.upper.push_back(std::min((program.upper[j] - found.x[j]) / reach, 1.0));
  }
  planes.lower.push_back(-INFINITE);
  planes.upper.push_back(INFINITE);
  planes.cost.assign(columns + 1, 0);
  planes.cost.back() = 1;
}

// Adds the planes that touch at x. None may say that the point itself is worse than it is: where functions
// bend the other way, they would. False: something has no slope there, or one that is too steep.
bool BUNDLE::touch(const SEARCHRESULT& found, const std::vector<double>& x, double reach) {
  const bool isFirst = origin.empty();
  for (int row = -1; row < problem.rows(); ++row) {
    const char type = row >= 0 ? problem.rowType[row] : problem.sense > 0 ? 'L' : 'G';
    if (type == 'N' || (!isFirst && (type == 'E' || program.evaluator.isLinear(row)))) continue;
    const auto slopes = program.evaluator.slopesOf(row, x);
    auto isSteep = [](const MATRIX::ENTRY& slope) { return std::abs(slope.value) > STEEPEST; };
    if (!slopes || std::ranges::any_of(*slopes, isSteep)) return false;
    double there = program.evaluator.value(row, x.data()); // the plane's value at the point
    for (auto [column, slope] : *slopes) there += slope * (found.x[column] - x[column]);
    const double known = row < 0 ? found.objective : program.evaluator.value(row, found.x.data());
    if (row < 0) there -= known;
    // What the point misses a row by, the step makes good as far as it can.
    const double slack = row < 0 ? 0 : std::clamp(known, -INFINITE, 0.1 * reach);
    const double excess = row < 0 ? 0 : std::clamp(known, -0.1 * reach, INFINITE);
    there = type == 'L' ? std::min(there, slack) : type == 'G' ? std::max(there, excess) : 0;

    for (auto [column, slope] : *slopes)
      if (slope != 0) planes.byRow.add(column, slope);
    if (row < 0) planes.byRow.add(problem.columns(), -1);
    planes.closeRow(type, -there / reach);
    origin.push_back(row);
  }
  planes.byColumn = transposed(planes.byRow, planes.columns());
  return true;
}

} // namespace persa
