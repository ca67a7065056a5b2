#include "platform/persa/local/alternation.h"

#include "platform/numerics/random_numbers.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace persa {

SEARCHRESULT ALTERNATION::run(int& seed) {
  std::vector<double> x = search.program.start;
  SEARCHRESULT best;
  for (bool isNew = draw(seed, x); isNew && !model.stopCode; isNew = chooseWhole(best.x, x)) {
    SEARCHRESULT found = settle(x);
    if (!search.isFeasible(found) || (!best.x.empty() && search.isAsGood(best, found))) break;
    best = std::move(found);
  }
  return best;
}

// Whole numbers to begin with: at first the corner of the linear rows to which random costs lead, later those
// that are best where the other columns have each come to at some time.
bool ALTERNATION::draw(int& seed, std::vector<double>& x) {
  constexpr int FIRST = 5;
  if (runs++ >= FIRST && !points.empty()) {
    std::vector<double> at = search.program.start;
    for (int j = 0; j < problem.columns(); ++j)
      if (!problem.isInteger(j)) at[j] = points[size_t(UNIFRAND(seed) * double(points.size()))][j];
    return chooseWhole(at, x);
  }
  PROBLEM linear = linearRowsOf(problem);
  for (int j = 0; j < problem.columns(); ++j) {
    if (!problem.isInteger(j)) continue;
    double cost = UNIFRAND(seed) - 0.5;
    if (cost < 0 ? problem.upper[j] >= INFINITE : problem.lower[j] <= -INFINITE) cost = -cost;
    linear.cost[j] = problem.sense * cost;
  }
  return makeWhole(linear, x);
}

// The best whole numbers for the other columns' values, as far as slopes tell. False: they are the same.
bool ALTERNATION::chooseWhole(const std::vector<double>& at, std::vector<double>& x) {
  std::optional<PROBLEM> linear = search.program.evaluator.linearised(at);
  if (!linear) return false;
  auto fix = [&](int j) {
    if (!problem.isInteger(j)) linear->lower[j] = linear->upper[j] = at[j];
  };
  std::ranges::for_each(problem.nonlinear.index, fix);
  std::ranges::for_each(problem.objectiveNonlinear, fix);
  for (const QUADTERM& term : problem.quadratics) fix(term.first), fix(term.second);
  x = at;
  if (!makeWhole(*linear, x)) return false;
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.isInteger(j) && std::abs(x[j] - at[j]) > 0.5) return true;
  return false;
}

int closestToWhole(const PROBLEM& problem, const std::vector<double>& x) {
  constexpr double WHOLE = 1e-6;
  int closest = -1;
  double least = 1;
  for (int j = 0; j < problem.columns(); ++j) {
    const double distance = std::abs(x[j] - std::round(x[j]));
    if (problem.isInteger(j) && distance > WHOLE && distance < least) least = distance, closest = j;
  }
  return closest;
}

// Solves the linear problem, and again with the column fixed that is closest to a whole number, until all are
// whole.
bool ALTERNATION::makeWhole(PROBLEM& linear, std::vector<double>& x) {
  for (;;) {
    RESULT solved;
    (void)solveLinear(model, linear, 0, solved);
    if (solved.status != STATUS_OPTIMAL) return false;
    const int nearest = closestToWhole(problem, solved.x);
    if (nearest < 0) {
      for (int j = 0; j < problem.columns(); ++j)
        if (problem.isInteger(j)) x[j] = std::round(solved.x[j]);
      return true;
    }
    linear.lower[nearest] = linear.upper[nearest] = std::round(solved.x[nearest]);
  }
}

// The other columns as good as they can be.
SEARCHRESULT ALTERNATION::settle(const std::vector<double>& x) {
  PROGRAM& program = search.program;
  const KEPTBOUNDS kept(program);
  program.startFrom(x);
  SEARCHRESULT found = search.search(true);
  program.iterationsBefore += found.iterations;
  if (search.isFeasible(found)) points.push_back(found.x);
  return found;
}

} // namespace persa
