#include "platform/persa/linear/clp_answers.h"

#include "platform/persa/linear/clp_model.h"
#include "platform/persa/model/groups.h"
#include "platform/persa/model/row_check.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <ranges>
#include <vector>

namespace persa {

// Whether all that isn't in the basis is at a bound, or at 0 without one. If not, it may stand at one that
// Clp has invented, so far out that rounding alone misses the rows.
bool isCorner(const ClpSimplex& clp) {
  for (int i = 0; i < clp.numberRows() + clp.numberColumns(); ++i) {
    const ClpSimplex::Status status = clp.getStatus(i);
    if (status == ClpSimplex::superBasic) return false;
    if (i >= clp.numberColumns()) continue;
    if (status == ClpSimplex::isFree && clp.primalColumnSolution()[i] != 0) return false;
    // Clp's presolve may have had a bound there.
    if (status == ClpSimplex::atLowerBound && clp.columnLower()[i] == -COIN_DBL_MAX) return false;
    if (status == ClpSimplex::atUpperBound && clp.columnUpper()[i] == COIN_DBL_MAX) return false;
  }
  return true;
}

// Whether prices say that something could still be gained.
bool hasGap(const ClpSimplex& clp) {
  double gap = 0, dearest = 1;
  for (int j = 0; j < clp.numberColumns(); ++j) dearest = std::max(dearest, std::abs(clp.objective()[j]));
  auto add = [&](int count, const double* price, const double* value, const double* lower,
                 const double* upper) {
    for (int i = 0; i < count; ++i)
      if (std::abs(price[i]) > 1e-7 * dearest)
        gap += std::abs(price[i] * (value[i] - (price[i] > 0 ? lower[i] : upper[i])));
  };
  add(clp.numberColumns(), clp.dualColumnSolution(), clp.primalColumnSolution(), clp.columnLower(),
      clp.columnUpper());
  add(clp.numberRows(), clp.dualRowSolution(), clp.primalRowSolution(), clp.rowLower(), clp.rowUpper());
  return !(gap <= 1e-5 * (1 + std::abs(clp.objectiveValue())));
}

// Clp sometimes calls a point optimal that is no corner, or where something has a price that is at none of
// its bounds; then the model may even be unbounded. At an optimum prices times distances from the bounds come
// to nothing.
static bool isProven(const ClpSimplex& clp) {
  return isCorner(clp) && !hasGap(clp);
}

// Nor needs a column to go as far out as Clp takes some.
bool isOptimum(const ClpSimplex& clp) {
  constexpr double FAR = 1e10;
  const double* x = clp.primalColumnSolution();
  return isProven(clp) &&
         std::none_of(x, x + clp.numberColumns(), [](double value) { return std::abs(value) > FAR; });
}

namespace {

// Whether weights on the rows show that no point meets them all: together they ask for more than the columns
// can give. What rounding may have left of a weight says nothing where a limit is infinite.
bool isContradiction(const ClpSimplex& clp, const double* weight) {
  constexpr double ROUNDING = 1e-9;
  const int rows = clp.numberRows(), columns = clp.numberColumns();
  double heaviest = 0;
  for (int i = 0; i < rows; ++i) heaviest = std::max(heaviest, std::abs(weight[i]));
  std::vector<double> sum(columns), size(columns);
  eachEntry(clp, [&](int i, int j, double value) {
    sum[j] += value * weight[i];
    size[j] += std::abs(value * weight[i]);
  });
  for (const double sign : {1.0, -1.0}) {
    double lack = 0, terms = 0;
    auto add = [&](double times, double noise, double lower, double upper) {
      const double end = times > 0 ? lower : upper;
      if (std::abs(end) >= COIN_DBL_MAX) {
        if (std::abs(times) > noise) lack = -INFINITY;
        return;
      }
      lack += times * end;
      terms += std::abs(times * end);
    };
    for (int i = 0; i < rows; ++i)
      add(sign * weight[i], ROUNDING * heaviest, clp.rowLower()[i], clp.rowUpper()[i]);
    for (int j = 0; j < columns; ++j)
      add(-sign * sum[j], ROUNDING * size[j], clp.columnLower()[j], clp.columnUpper()[j]);
    if (lack > ROUNDING * terms) return true;
  }
  return false;
}

// Whether Clp can show why it calls a problem infeasible. Its presolve can't; then it is solved once more.
bool isInfeasible(const ClpSimplex& clp) {
  std::unique_ptr<double[]> weight(clp.infeasibilityRay());
  if (!weight) {
    constexpr unsigned KEEPPROOF = 32;
    ClpSimplex again(clp); // the original may lose its way
    again.setSpecialOptions(again.specialOptions() | KEEPPROOF);
    again.dual();
    weight.reset(again.infeasibilityRay());
  }
  return weight && isContradiction(clp, weight.get());
}

double largestAmount(const ClpSimplex& clp) {
  double largest = 0;
  for (int j = 0; j < clp.numberColumns(); ++j)
    largest = std::max(largest, std::abs(clp.primalColumnSolution()[j]));
  return largest;
}

// Clp calls some feasible models infeasible: most often with free columns, in its dual simplex, but also
// where equations repeat others but for rounding errors, or where rounding leaves as much of an amount as a
// row may be missed by. A proof takes as long as another solve.
bool isDoubtful(const ClpSimplex& clp) {
  constexpr int SMALL = 10'000; // entries: some hundredths of a second
  if (clp.getNumElements() <= SMALL || ROUNDING * largestAmount(clp) > 0.01 * clp.primalTolerance())
    return true;
  const int* rows = clp.matrix()->getVectorLengths();
  for (int j = 0; j < clp.numberColumns(); ++j)
    if (rows[j] == 0 || (clp.columnLower()[j] == -COIN_DBL_MAX && clp.columnUpper()[j] == COIN_DBL_MAX))
      return true;
  return false;
}

// Whether Clp can show a way on which costs fall for ever, within all limits.
bool isUnbounded(const ClpSimplex& clp) {
  constexpr double ROUNDING = 1e-10;
  const std::unique_ptr<double[]> way(clp.unboundedRay());
  if (!way) return false;
  const int rows = clp.numberRows(), columns = clp.numberColumns();
  auto isOpen = [](double step, double lower, double upper) {
    return step == 0 || (step > 0 ? upper >= COIN_DBL_MAX : lower <= -COIN_DBL_MAX);
  };
  double longest = 0, gain = 0, terms = 0;
  for (int j = 0; j < columns; ++j) longest = std::max(longest, std::abs(way[j]));
  for (int j = 0; j < columns; ++j) {
    if (!isOpen(way[j], clp.columnLower()[j], clp.columnUpper()[j])) {
      if (std::abs(way[j]) > ROUNDING * longest) return false;
      way[j] = 0; // or a dear column would seem to gain
    }
    gain -= clp.objective()[j] * way[j];
    terms += std::abs(clp.objective()[j] * way[j]);
  }
  std::vector<double> sum(rows), size(rows);
  eachEntry(clp, [&](int i, int j, double value) {
    sum[i] += value * way[j];
    size[i] += std::abs(value * way[j]);
  });
  for (int i = 0; i < rows; ++i)
    if (std::abs(sum[i]) > ROUNDING * size[i] && !isOpen(sum[i], clp.rowLower()[i], clp.rowUpper()[i]))
      return false;
  return gain > ROUNDING * terms;
}

bool isWithinLimits(const ClpSimplex& clp) {
  const double* x = clp.primalColumnSolution();
  std::vector<double> terms(clp.numberRows());
  eachEntry(clp, [&](int i, int j, double value) { terms[i] += std::abs(value * x[j]); });
  auto isWithin = [](double value, double lower, double upper, double noise) {
    const double leeway = 1e-6 * std::max(1.0, std::abs(value)) + noise;
    return value >= lower - leeway && value <= upper + leeway;
  };
  for (int j = 0; j < clp.numberColumns(); ++j)
    if (!isWithin(x[j], clp.columnLower()[j], clp.columnUpper()[j], 0)) return false;
  for (int i = 0; i < clp.numberRows(); ++i)
    if (!isWithin(clp.primalRowSolution()[i], clp.rowLower()[i], clp.rowUpper()[i], ROUNDING * terms[i]))
      return false;
  return true;
}

// Whether Clp knows that its point misses rows, or its prices costs, once all is in the problem's own units.
bool isMissed(const ClpSimplex& clp) {
  constexpr int MISSESROWS = 2, MISSESBOTH = 4;
  return clp.secondaryStatus() == MISSESROWS || clp.secondaryStatus() == MISSESBOTH;
}

enum : int { OPTIMAL, INFEASIBLE, UNBOUNDED, STOPPED, GAVEUP, STOPPEDBYUS }; // how Clp says that it has ended

// Whether what Clp says holds for the problem as it was loaded.
bool isCertain(const ClpSimplex& clp) {
  switch (clp.status()) {
  case OPTIMAL: return !isMissed(clp) && isOptimum(clp);
  case INFEASIBLE: return !isDoubtful(clp) || isInfeasible(clp);
  case UNBOUNDED: return isUnbounded(clp);
  case GAVEUP: return false;
  default: return true;
  }
}

// Whether the problem contradicts what Clp says.
bool isWrong(const ClpSimplex& clp) {
  return clp.status() == OPTIMAL     ? !isWithinLimits(clp)
         : clp.status() == UNBOUNDED ? !isUnbounded(clp)
                                     : clp.status() == GAVEUP;
}

// Looks for one without costs. Beside large amounts rows may be missed by what rounding leaves of these.
void findPoint(ClpSimplex& clp) {
  constexpr double LOOSE = 0.01; // for trillions; beyond, an amount can't be told from the next one
  std::fill_n(clp.objective(), clp.numberColumns(), 0.0);
  clp.allSlackBasis(true);
  clp.primal();
  const bool isUnproven = clp.status() == INFEASIBLE && !isInfeasible(clp);
  const double noise = ROUNDING * largestAmount(clp);
  if ((clp.status() != OPTIMAL && !isUnproven) || noise > LOOSE) return;
  clp.setPrimalTolerance(std::max(clp.primalTolerance(), noise));
  if (isUnproven) clp.primal();
}

// Clp scales problems and makes them smaller, and may lose its way in either. The second time it does
// neither, or begins at a point that meets the rows.
void solveAgain(ClpSimplex& clp) {
  const bool hasPoint = clp.status() == OPTIMAL;
  ClpSimplex again(clp);
  if (hasPoint) {
    again.scaling(0);
    again.setPrimalTolerance(std::min(clp.primalTolerance(), 1e-9));
    if (!isMissed(clp)) again.allSlackBasis(true);
  } else {
    findPoint(again);
    clp.setProblemStatus(again.status() == INFEASIBLE ? INFEASIBLE : GAVEUP);
    if (again.status() != OPTIMAL) return;
    std::copy_n(clp.objective(), clp.numberColumns(), again.objective());
  }
  const int enough = enoughIterations(clp);
  const bool isLimited = hasPoint && isWithinLimits(clp) && enough < again.maximumIterations();
  if (isLimited) again.setMaximumIterations(enough);
  again.primal();
  if (isLimited && again.status() == STOPPED) {
    if (!isProven(clp)) clp.setProblemStatus(GAVEUP);
    return;
  }
  again.setMaximumIterations(clp.maximumIterations());
  if (again.status() == INFEASIBLE) {
    if (hasPoint && isWithinLimits(clp)) return;      // rows that agree but for rounding
    if (!hasPoint) again.setProblemStatus(UNBOUNDED); // lost on the way there
  }
  // Only amounts in billions made the first answer doubtful, and the second one is none.
  if (hasPoint && again.status() == OPTIMAL && isProven(clp) && isWithinLimits(clp)) {
    const double value = clp.objectiveValue();
    const bool isWorse = again.objectiveValue() > value + 1e-9 * std::abs(value);
    if (!isProven(again) || (isWorse && !isMissed(clp))) return;
  }
  if (!isWrong(again))
    clp = again;
  else if (isWrong(clp))
    clp.setProblemStatus(GAVEUP);
}

// Whether the prices of missed rows show a contradiction. A problem where all may be missed has an optimum,
// which Clp finds even if it can't say anything about the problem itself.
bool isContradictory(const ClpSimplex& clp) {
  ClpSimplex loose(clp);
  std::fill_n(loose.objective(), loose.numberColumns(), 0.0);
  letRowsMiss(loose, 1);
  loose.allSlackBasis(true);
  loose.setMaximumIterations(std::min(clp.maximumIterations(), enoughIterations(clp)));
  loose.primal();
  return loose.status() == OPTIMAL && isContradiction(clp, loose.dualRowSolution());
}

} // namespace

void confirm(ClpSimplex& clp) {
  if (isCertain(clp)) return;
  solveAgain(clp);
  if (clp.status() == GAVEUP && isContradictory(clp)) clp.setProblemStatus(INFEASIBLE);
}

// Basic columns are 0 if they hang together only with others, in rows that hold, beside nothing that isn't 0.
void settleRest(const PROBLEM& problem, const unsigned char* basis, std::vector<double>& x) {
  constexpr double SMALL = 1e-6;
  constexpr unsigned char BASIC = ClpSimplex::basic, STATUS = 7;
  auto isBasic = [&](int place) { return (basis[place] & STATUS) == BASIC; };
  auto isSmall = [&](int j) { return isBasic(j) && x[j] != 0 && std::abs(x[j]) <= SMALL; };
  const auto columns = std::views::iota(0, problem.columns());
  if (std::ranges::none_of(columns, isSmall)) return;
  GROUPS groups(problem.columns());
  std::vector<char> isAtWork(problem.columns());
  for (int i = 0; i < problem.rows(); ++i) {
    if (isBasic(problem.columns() + i)) continue; // it has room
    bool works = problem.rhs[i] != 0;
    int first = -1;
    for (auto [j, value] : problem.byRow.line(i)) {
      if (!isBasic(j)) {
        works |= x[j] != 0;
        continue;
      }
      const int other = groups.of(j);
      if (first < 0) first = other;
      works |= isAtWork[other] != 0;
      groups.join(first, other);
    }
    if (first >= 0) isAtWork[groups.of(first)] |= works;
  }
  for (int j : columns)
    if (isSmall(j) && !isAtWork[groups.of(j)] && problem.lower[j] <= 0 && problem.upper[j] >= 0) x[j] = 0;
}

} // namespace persa
