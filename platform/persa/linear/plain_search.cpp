#include "platform/persa/linear/plain_search.h"

#include <algorithm>
#include <cmath>

namespace persa {

PLAINSEARCH::PLAINSEARCH(MODEL& model, const ClpSimplex& relaxation, std::vector<int> integers,
                         double tolerance)
    : model(model), clp(relaxation), integers(std::move(integers)), tolerance(tolerance) {
  // Scaled rows may be missed by far more than the tolerance says.
  clp.scaling(0);
  clp.setPrimalTolerance(std::min(clp.primalTolerance(), 1e-9));
}

bool PLAINSEARCH::run(double mostIterations) {
  open.push_back({0, -1, 0, 0});
  while (!open.empty()) {
    if (iterations > mostIterations || mustStop(model, 0)) return false;
    const STEP step = open.back();
    open.pop_back();
    enter(step);
    ++iterations;
    if (!solve() || isHopeless(clp.objectiveValue())) continue;
    if (int column = mostBroken(tolerance); column >= 0) {
      branch(column);
      continue;
    }
    // A large coefficient may make much of the little that was rounded away.
    const double claimed = clp.objectiveValue(), found = tryPoint(clp.primalColumnSolution());
    cutoff = std::min(cutoff, found);
    if (isHopeless(claimed)) continue;
    if (int column = mostBroken(-1); column >= 0)
      setApart(column);
    else if (found >= INFINITE)
      isSure = false; // the two disagree
  }
  return isSure;
}

void PLAINSEARCH::enter(const STEP& step) {
  for (; path.size() > step.depth; path.pop_back())
    clp.setColumnBounds(path.back().column, path.back().lower, path.back().upper);
  if (step.column < 0) return;
  path.push_back({0, step.column, clp.columnLower()[step.column], clp.columnUpper()[step.column]});
  clp.setColumnBounds(step.column, step.lower, step.upper);
}

// False: there is no point. The dual simplex alone says so too often.
bool PLAINSEARCH::solve() {
  const int most = clp.maximumIterations();
  clp.setMaximumIterations(std::min(most, enoughIterations(clp)));
  clp.dual();
  clp.setMaximumIterations(most);
  iterations += clp.numberIterations();
  if (clp.status() == 0) return true;
  clp.allSlackBasis(true);
  const int status = runClp(clp, model, 0);
  iterations += clp.numberIterations();
  isSure &= status == STATUS_OPTIMAL || status == STATUS_INFEASIBLE;
  return status == STATUS_OPTIMAL;
}

bool PLAINSEARCH::isHopeless(double value) const {
  return value >= cutoff - 1e-9 * std::max(1.0, std::abs(cutoff));
}

// The column that is farthest from a whole number, and by more than `least`; -1 when there is none.
int PLAINSEARCH::mostBroken(double least) const {
  int most = -1;
  for (int j : integers) {
    const double x = clp.primalColumnSolution()[j], distance = std::abs(x - std::round(x));
    if (distance <= least || clp.columnLower()[j] >= clp.columnUpper()[j]) continue;
    least = distance;
    most = j;
  }
  return most;
}

// The nearer number is tried first.
void PLAINSEARCH::branch(int column) {
  const double x = clp.primalColumnSolution()[column], floor = std::floor(x);
  const STEP below{path.size(), column, clp.columnLower()[column], floor},
      above{path.size(), column, floor + 1, clp.columnUpper()[column]};
  const bool isNearer = x - floor < 0.5;
  for (const STEP& step : {isNearer ? above : below, isNearer ? below : above})
    if (step.lower <= step.upper) open.push_back(step);
}

// The number next to the point alone, those below it, and those above.
void PLAINSEARCH::setApart(int column) {
  const double number = std::round(clp.primalColumnSolution()[column]), lower = clp.columnLower()[column],
               upper = clp.columnUpper()[column];
  for (auto [low, high] : {std::pair{lower, number - 1}, {number + 1, upper}, {number, number}})
    if (low <= high) open.push_back({path.size(), column, low, high});
}

} // namespace persa
