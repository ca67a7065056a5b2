#include "platform/persa/solving/open_prices.h"

#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/global/global_search.h"
#include "platform/persa/global/pools.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/local/equations.h"

#include <algorithm>
#include <climits>
#include <cmath>

namespace persa {

namespace {

bool isNear(double a, double b, double share) {
  return std::abs(a - b) <= share * std::max(1.0, std::abs(b));
}

// The same model for steps of which nobody is told.
MODEL silent(MODEL model) {
  model.callback = nullptr;
  model.newMipSolution = model.newGlobalSolution = nullptr;
  model.log = nullptr;
  return model;
}

// With a larger number on the right of a row.
PROBLEM withStep(MODEL& model, const PROBLEM& problem, int row, double step) {
  LISTS lists = wholeLists(problem);
  int &begin = lists.begin[row + 1], &length = lists.length[row + 1];
  const std::vector<int> list(lists.code.begin() + begin, lists.code.begin() + begin + length);
  begin = int(lists.code.size());
  lists.code.insert(lists.code.end(), list.begin(), list.end());
  pushNumber(lists, step);
  lists.code.push_back(SC_MINUS);
  length = int(lists.code.size()) - begin;
  return *problemOf(model, columnsOf(problem), problem.rowType, lists);
}

class OPENPRICES {
public:
  OPENPRICES(const MODEL& asked, const PROBLEM& whole, RESULT& result)
      : model(silent(asked)), problem(withFixedIntegers(whole, result.x)), result(result),
        search(model, problem) {
    for (int row : search.program.rows)
      if (std::abs(valueAt(row, result.x)) <= search.program.tolerance()) holding.push_back(row);
    // The prices of limits are asked for more than those of equations.
    std::ranges::stable_partition(holding, [&](int row) { return problem.rowType[row] != 'E'; });
  }

  bool areOpen() {
    for (int j = 0; j < problem.columns(); ++j)
      if (isBetween(j) && mayBeAnything(j)) return true;
    return areRowsAlike();
  }

  void measure() {
    std::vector<int> endless;
    for (int j = 0; j < problem.columns(); ++j)
      if (!isBetween(j) && !settleColumn(j) && isEndless(result.reducedCost[j])) endless.push_back(j);
    for (int row : holding)
      if (!settleRow(row) && isEndless(result.dual[row])) result.dual[row] = 0;
    SEARCHRESULT found;
    found.x = result.x;
    found.dual = result.dual;
    const std::vector<double> cost = search.reducedCosts(found);
    for (int j : endless) result.reducedCost[j] = cost[j];
  }

private:
  double valueAt(int row, const std::vector<double>& x) {
    return search.program.evaluator.value(row, x.data());
  }
  bool isBetween(int column) const {
    return result.x[column] > problem.lower[column] && result.x[column] < problem.upper[column];
  }
  // Prices that no step has grow without end in a search.
  bool isEndless(double price) const {
    constexpr double MUCH = 1e3;
    return std::abs(price) > MUCH * std::max(1.0, std::abs(result.objective));
  }

  // Whether the column stands in the objective or in a row that holds, and yet nothing changes where it moves
  // alone.
  bool mayBeAnything(int column) {
    constexpr double FAR = 0.01, NOTHING = 1e-9;
    std::vector<double> x = result.x;
    x[column] += std::min(FAR, (problem.upper[column] - x[column]) / 2);
    bool stands = false;
    auto isSame = [&](int row) {
      stands |= std::ranges::binary_search(search.program.evaluator.columns(row), column);
      return std::abs(valueAt(row, x) - valueAt(row, result.x)) <= NOTHING;
    };
    return isSame(-1) && std::ranges::all_of(holding, isSame) && stands;
  }

  // The columns between their bounds tell what the rows cost, as each is worth what it takes of them. They
  // don't where the slopes of a row are made up of those of others. Among linear rows any prices that fit
  // will do, as in a linear problem.
  bool areRowsAlike() {
    constexpr double LITTLE = 1e-7;
    EVALUATOR& evaluator = search.program.evaluator;
    auto isLinear = [&](int row) { return evaluator.isLinear(row); };
    std::vector<int> rows = holding;
    std::ranges::stable_partition(rows, isLinear);
    EQUATIONS others(problem.columns(), LITTLE);
    for (int row : rows) {
      auto slopes = evaluator.slopesOf(row, result.x);
      if (!slopes) return false;
      std::erase_if(*slopes, [&](const MATRIX::ENTRY& slope) { return !isBetween(slope.index); });
      if (others.add(*slopes) && !isLinear(row)) return true;
    }
    return false;
  }

  bool settleColumn(int column) {
    const double x = result.x[column], low = problem.lower[column], high = problem.upper[column];
    const double size = std::max(1.0, std::abs(x));
    auto stepped = [&](double step) {
      PROBLEM moved = problem;
      moved.lower[column] = step > 0 ? low + step : std::min(low, high + step);
      moved.upper[column] = step < 0 ? high + step : std::max(high, low + step);
      return moved;
    };
    return (x <= low && settle(result.reducedCost[column], size, stepped)) ||
           (x >= high && settle(result.reducedCost[column], -size, stepped));
  }

  bool settleRow(int row) {
    const double size = std::max(1.0, search.program.evaluator.measured(row, result.x.data()).size);
    auto stepped = [&](double step) { return withStep(model, problem, row, step); };
    return settle(result.dual[row], size, stepped) || settle(result.dual[row], -size, stepped);
  }

  // Takes what a step brings for each of its units if two steps agree. A price that is about the same has the
  // better digits. False: there is no way to step, or it takes too long.
  template <class STEPPED>
  bool settle(double& price, double size, STEPPED stepped) {
    constexpr double ROUGHLY = 1e-2, CLOSELY = 1e-3, NOTHING = 1e-6;
    constexpr int STEPS = 4, RATIO = 10;
    double last = NAN, step = size;
    for (int i = 0; i < STEPS; ++i) {
      step /= RATIO;
      const double next = (bestOf(stepped(step)) - result.objective) / step;
      if (std::isnan(next)) return false;
      if (isNear(last, next, ROUGHLY)) {
        const double slope = next + (next - last) / (RATIO - 1); // where the curve begins
        if (!isNear(price, slope, CLOSELY)) price = std::abs(slope) > NOTHING ? slope : 0;
        return true;
      }
      last = next;
    }
    return false;
  }

  // The optimum by boxes alone: next to such a point local searches find no way. INFINITE: nothing is
  // feasible.
  double bestOf(const PROBLEM& stepped) {
    constexpr double MUCH = 5e5, MUCHINALL = 2e6;
    constexpr int MOSTITERATIONS = 10;
    constexpr size_t MANYTERMS = 150;
    if (model.effort > begun + MUCHINALL) return NAN;
    std::optional<SIMPLEPROBLEM> simple =
        withSimpleTerms(stepped, model.parameters.whole(PAR_BOXTERMS), {}, MANYTERMS);
    if (!simple) return NAN;
    limitQualities(*simple);
    LOCALSEARCH local(model, stepped);
    local.program.isExact = true;
    local.program.mostIterations = MOSTITERATIONS;
    GLOBALSEARCH tree(model, local, std::move(*simple));
    tree.mostEffort = model.effort + MUCH;
    tree.run(INT_MAX);
    if (!tree.isProven()) return NAN;
    return tree.best.x.empty() ? INFINITE : tree.best.objective;
  }

  MODEL model;
  const PROBLEM problem;
  RESULT& result;
  LOCALSEARCH search;
  std::vector<int> holding; // rows
  const double begun = model.effort;
};

} // namespace

void measureOpenPrices(const MODEL& model, const PROBLEM& problem, RESULT& result) {
  constexpr int MANY = 50;
  if (result.status != STATUS_OPTIMAL || !result.hasDuals ||
      std::max(problem.columns(), problem.rows()) > MANY)
    return;
  OPENPRICES prices(model, problem, result);
  if (prices.areOpen()) prices.measure();
}

} // namespace persa
