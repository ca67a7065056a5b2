// Quadratic and nonlinear problems: where the searches start, and what they prove.
#include "platform/persa/solving/multistart.h"

#include "platform/numerics/random_numbers.h"
#include "platform/persa/local/neighbours.h"
#include "platform/persa/model/shortcuts.h"
#include "platform/persa/solving/data_starts.h"

#include <algorithm>
#include <climits>
#include <cmath>

namespace persa {

namespace {

constexpr double GOLDEN = 0.6180339887498949;

} // namespace

void MULTISTART::run() {
  if (isInteger && tryPoints(false)) return conclude();
  if (!search(INT_MAX)) return;
  if (isInteger && !model.stopCode && best.outcome != OUT_UNBOUNDED && !local.isFeasible(best))
    (void)tryPoints(true);
  if (succeeded && !isInteger && program.evaluator.hasBranches() && isTaken(SHORTCUT::CHARGES))
    leaveCharges();
  if (isInteger && local.isFeasible(best)) improveWhole();
  conclude();
}

// Sampling plans, staff and spare parts are a few whole numbers, in functions that no proof knows the shape
// of and whose slopes tell little: tries all of them, or with `isOpen` the smallest ones if there is no end
// to them. False: there are too many, or none is a solution.
bool MULTISTART::tryPoints(bool isOpen) {
  constexpr double MOST = 1e5, LITTLE = 0.5 * SECOND;
  const double most = std::min(MOST, LITTLE / program.evaluator.effortOfPoint());
  std::vector<int> columns;
  std::vector<double> first(problem.columns()), last(problem.columns());
  for (int j = 0; j < problem.columns(); ++j) {
    first[j] = local.isUsed[j] ? roundedUp(program.lowest[j]) : program.within(j, 0);
    last[j] = roundedDown(program.highest[j]);
    if (!local.isUsed[j]) continue;
    if (!problem.isInteger(j) || first[j] <= -INFINITE) return false;
    columns.push_back(j);
  }
  if (program.evaluator.isOpaque()) return false;
  double points = 1;
  for (int j : columns) {
    if (isOpen) last[j] = std::min(last[j], first[j] + std::floor(std::pow(most, 1.0 / columns.size())) - 1);
    points *= std::max(0.0, last[j] - first[j] + 1);
  }
  if (!(points <= most)) return false;
  SEARCHRESULT found;
  double least = INFINITE;
  std::vector<double> x = first;
  for (int i = 0; i < int(points) && !mustStop(model, 0); ++i) {
    const double value = problem.sense * program.objective(x.data());
    if (value < least - SAME * std::max(1.0, std::abs(value)) &&
        program.violation(x.data()) <= program.allowed()) {
      least = value;
      found.x = x;
    }
    for (int j : columns) { // the next point
      if (++x[j] <= last[j]) break;
      x[j] = first[j];
    }
  }
  if (found.x.empty() || model.stopCode) return false;
  local.measure(found);
  found.outcome = OUT_SOLVED;
  found.bound = found.objective;
  found.hasBound = haveAll = !isOpen;
  best = std::move(found);
  return true;
}

// Branches end where a search stands still, as functions may be flat around it: beside a large staff all
// probabilities are 0. Whole numbers next to it may be better, and those next to them.
void MULTISTART::improveWhole() {
  constexpr int PATIENCE = 20, ROUNDS = 10;
  const KEPTBOUNDS kept(program);
  program.lower.assign(problem.lower.begin(), problem.lower.end());
  program.upper.assign(problem.upper.begin(), problem.upper.end());
  NEIGHBOURS neighbours(local);
  for (int round = 0; round < ROUNDS && neighbours.improve(best, PATIENCE);) ++round;
}

bool MULTISTART::search(int upTo) {
  // When no search has succeeded, more are tried from other points.
  const int manyStarts = std::max(starts, isInteger ? 2 : 5);
  if (number == 0) {
    for (int j = 0; j < problem.columns(); ++j)
      if (problem.lower[j] > problem.upper[j] + program.tolerance()) {
        result.status = STATUS_INFEASIBLE;
        return false;
      }
    if (const int row = rowWithoutValue(program.lowest.data(), true); row >= -1) {
      result.status = STATUS_NUMERR;
      result.errorRow = row;
      return false;
    }
  }
  while (number < upTo && (number < (succeeded ? starts : manyStarts) || isWorthwhile())) {
    setStart();
    // With a good point in hand, no later search need wander about for long.
    constexpr int LATER = 300;
    constexpr double LITTLE = 1e6;
    const double mostEffort = program.mostEffort, before = model.effort;
    if (succeeded) program.mostEffort = std::min(mostEffort, model.effort + std::max(LITTLE, effortOfFirst));
    const int most = std::exchange(program.mostIterations, succeeded ? std::min(LATER, program.mostIterations)
                                                                     : program.mostIterations);
    SEARCHRESULT found = isInteger     ? branchAndBound(local, isConvex, succeeded ? best.objective : NAN)
                         : number == 0 ? searchNearby()
                                       : local.search();
    const bool isLost = number > 0 && !local.isFeasible(best) && !local.isFeasible(found);
    if (!isInteger && (isLost || (tellsInfeasible && found.outcome == OUT_INFEASIBLE))) searchFeasible(found);
    program.mostIterations = most;
    program.mostEffort = mostEffort;
    spent += model.effort - before;
    ++number;
    program.iterationsBefore += found.iterations;
    result.steps += found.steps;
    result.nonlinearIterations = program.iterationsBefore;
    const OUTCOME outcome = found.outcome;
    if (!succeeded) effortOfFirst = model.effort - begun;
    succeeded |= outcome == OUT_SOLVED && local.isFeasible(found);
    take(std::move(found));
    if (!isInteger) model.progress.steps = result.steps = number;
    if (model.stopCode || outcome == OUT_UNBOUNDED) break;
    if (outcome == OUT_INFEASIBLE && number == 1 && linearPartInfeasible()) {
      result.status = STATUS_INFEASIBLE;
      return false;
    }
    // At a kink only a proof can tell that the point is the optimum.
    const bool isEnough = succeeded || (problem.columns() <= SMALLPROOF && local.isFeasible(best));
    if ((isConvex && isEnough) || (tellsInfeasible && outcome == OUT_INFEASIBLE)) break;
  }
  return true;
}

// Where nothing but equations is asked for, all solutions are as good, but who asks for an angle wants none
// of a thousand turns: when a search has gone far, it looks again next to the start.
SEARCHRESULT MULTISTART::searchNearby() {
  constexpr int FEW = 50;
  constexpr double FAR = 2;
  const std::vector<double> start = program.start;
  const KEPTBOUNDS kept(program);
  const SEARCHRESULT first = local.search();
  auto reachOf = [&](int j) { return FAR * std::max(1.0, std::abs(start[j])); };
  bool isFar = false;
  for (int j = 0; j < int(first.x.size()); ++j) isFar |= std::abs(first.x[j] - start[j]) > reachOf(j);
  if (!isFar || first.outcome != OUT_SOLVED || !local.isFeasible(first) || problem.columns() > FEW ||
      !program.evaluator.columns(-1).empty())
    return first;
  for (double reach : {1.0, 10.0, 500.0})
    for (double side : {1.0, 0.1, -0.1, -1.0}) {
      for (int j = 0; j < problem.columns(); ++j) {
        program.lower[j] = std::max(kept.lower[j], start[j] - reach * reachOf(j));
        program.upper[j] = std::min(kept.upper[j], start[j] + reach * reachOf(j));
        program.start[j] = std::clamp(side * start[j], program.lower[j], program.upper[j]);
      }
      const SEARCHRESULT found = local.search(true);
      if (model.stopCode) return first;
      if (found.outcome == OUT_SOLVED && local.isFeasible(found)) return found;
    }
  return first;
}

// An objective may draw a search away from all points that there are, above all one without an end. Only a
// search without one tells that a convex problem has none; what it finds is the next start.
void MULTISTART::searchFeasible(SEARCHRESULT& found) {
  program.hasGoal = false;
  const SEARCHRESULT any = searchContinuous(program);
  program.hasGoal = true;
  found.iterations += any.iterations;
  if (any.x.empty() || model.stopCode || !(program.violation(any.x.data()) <= program.allowed())) return;
  program.start = any.x;
  SEARCHRESULT next = local.search();
  next.iterations += found.iterations;
  if (next.outcome == OUT_INFEASIBLE) next.outcome = OUT_FAILED;
  found = std::move(next);
}

void MULTISTART::take(SEARCHRESULT found) {
  if (haveBest && isBetter(found, best)) asGood = 0;
  asGood += !haveBest || !isBetter(best, found);
  if (haveBest && !isBetter(found, best)) return;
  best = std::move(found);
  haveBest = true;
  result.bestStart = number - 1;
  if (!local.isFeasible(best) || isInteger) return;
  if (onBetter) return onBetter(best);
  reportSolution(model, best.objective, best.x.data());
}

bool MULTISTART::isWorthwhile() const {
  constexpr double LITTLE = 1e7, SHARE = 0.2; // a short proof needs time for itself
  const double most = std::min(LITTLE, SHARE * (program.mostEffort - begun));
  return isGlobal && !isInteger && asGood < 10 && number < 200 && spent < most;
}

// The first start is the caller's. A start where some row has no value is no use, and one far from feasible
// is little: looking for a better one is cheap.
void MULTISTART::setStart() {
  const int most = number ? 20 : 200;
  int seed = 7919;
  for (int i = 0; i < 3; ++i) UNIFRAND(seed);
  program.start.resize(problem.columns());
  for (int j = 0; j < problem.columns(); ++j) {
    double x = j < int(model.start.size()) ? model.start[j] : NAN;
    const double low = std::min(problem.lower[j], problem.upper[j]), high = problem.upper[j];
    program.start[j] = std::clamp(std::isnan(x) ? USUALSTART : x, low, high);
    // Where columns play the same part, equal starts would keep them equal, at the worst of points perhaps.
    if (isConvex || (!std::isnan(x) && x != USUALSTART)) continue;
    const double step = 1e-3 * std::min(1.0, high - low) * std::fmod(GOLDEN * j, 1);
    program.start[j] += program.start[j] + step <= high ? step : -step;
  }
  if (number % 2 == 0 && isBlindAt(program, program.start)) {
    std::vector<double> found = startAmongData(program, program.start, 1 + number);
    if (!found.empty()) {
      program.start = std::move(found);
      return;
    }
  }
  const std::vector<double> given = program.start;
  std::vector<double> closest = given;
  double least = INFINITE;
  auto isCloser = [&] {
    const double violation = program.violation(program.start.data());
    if (!std::isfinite(program.objective(program.start.data())) || !(violation < least)) return false;
    least = violation;
    closest = program.start;
    return true;
  };
  for (int draws = number > 0; draws <= most && !mustStop(model, 0); ++draws) {
    program.start = given;
    if (number == 1 && draws == 1 && !local.isFeasible(best))
      mirror();
    else if (number == 2 && draws == 1 && !local.isFeasible(best))
      followEquations();
    else if (draws > 0)
      draw(seed, number ? 4 : 4 + 4.0 * draws / most);
    if (isCloser() && (number % 2 == 0 ? number == 0 || least <= program.tolerance() : true)) break;
  }
  // Powers of what counts in millions may have values next to 0 only.
  constexpr double SMALLEST = 1e-12;
  for (double share = 0.1; least == INFINITE && share > SMALLEST; share /= 10) {
    for (int j = 0; j < problem.columns(); ++j) program.start[j] = program.within(j, share * given[j]);
    isCloser();
  }
  program.start = closest;
}

// Equations that lead nowhere from one side of zero may be easy from the other.
void MULTISTART::mirror() {
  for (int j = 0; j < problem.columns(); ++j)
    program.start[j] =
        std::clamp(-program.start[j], std::min(problem.lower[j], problem.upper[j]), problem.upper[j]);
}

// Gives columns the values that equations like K = EXP( -A / T) say they have, time and again, as a machine
// comes to run steadily. Keeps to the closest point on the way.
void MULTISTART::followEquations() {
  constexpr int MOST = 100;
  const MATRIX& linear = problem.byRow;
  std::vector<int> definition(problem.rows(), -1); // by row: its first entry that no other row has taken
  std::vector<bool> isDefined(problem.columns());
  for (int row : program.rows)
    for (int k = linear.begin[row]; k < linear.begin[row + 1] && definition[row] < 0; ++k)
      if (problem.rowType[row] == 'E' && !isDefined[linear.index[k]]) {
        isDefined[linear.index[k]] = true;
        definition[row] = k;
      }
  std::vector<double> x = program.start;
  double least = INFINITE;
  for (int round = 0; round < MOST; ++round) {
    for (int row : program.rows) {
      if (definition[row] < 0) continue;
      const int j = linear.index[definition[row]];
      x[j] -= program.evaluator.value(row, x.data()) / linear.value[definition[row]];
      x[j] = std::clamp(x[j], problem.lower[j], problem.upper[j]);
    }
    const double violation = program.violation(x.data());
    if (std::isnan(violation)) return;
    if (violation >= least) continue;
    least = violation;
    program.start = x;
  }
}

// Moves the start: among the data that a column is compared with, or a little beyond these; evenly within
// bounds that are close; else by distances of all sizes from 0.1 on, over so many powers of ten. From one
// start to the next each column goes on by a stride of its own, so that starts leave no large part of its
// range untried, nor one side of it, and don't line up.
void MULTISTART::draw(int& seed, double powers) {
  const double box = model.parameters[PAR_BOXBOUND];
  if (ranges.empty()) ranges = rangesOfData(program);
  auto next = [&](double stride) {
    const double u = UNIFRAND(seed) + number * stride;
    return u - std::floor(u);
  };
  for (int j = 0; j < problem.columns(); ++j) {
    const double low = std::max(program.lowest[j], -box), high = std::min(program.highest[j], box);
    const double u = next(j == 0 ? GOLDEN : 0.2 + 0.6 * UNIFRAND(seed));
    const bool isBelow = next(j == 0 ? 0.5 : 0.2 + 0.6 * UNIFRAND(seed)) < 0.5;
    double x = program.start[j];
    const INTERVAL data = ranges[j];
    if (data.low < data.high)
      x = data.low + (number % 2 ? u : 2 * u - 0.5) * data.width();
    else if (high - low <= 1000)
      x = low + u * (high - low);
    else
      x += (isBelow ? -1 : 1) * std::pow(10, powers * u - 1);
    // Reflected at a bound, a distance stays a distance.
    if (x < low) x = 2 * low - x;
    if (x > high) x = 2 * high - x;
    program.start[j] = std::clamp(x, std::min(low, high), high);
  }
}

bool MULTISTART::isBetter(const SEARCHRESULT& a, const SEARCHRESULT& b) const {
  if ((a.outcome == OUT_UNBOUNDED) != (b.outcome == OUT_UNBOUNDED)) return a.outcome == OUT_UNBOUNDED;
  if (local.isFeasible(a) != local.isFeasible(b)) return local.isFeasible(a);
  if (!local.isFeasible(a)) return a.violation < b.violation;
  const double margin = SAME * std::max(1.0, std::abs(b.objective));
  const double gain = program.costAt(b.x) - program.costAt(a.x);
  const bool isMoreCertain = a.outcome == OUT_SOLVED && b.outcome != OUT_SOLVED;
  return gain > (isMoreCertain ? -margin : margin);
}

// No slope tells of a charge that comes with any amount, as of @IF( X #GT# 0, 100 + X, 0): tries whether the
// best point gets better without one column after another. What has left stays away.
void MULTISTART::leaveCharges() {
  constexpr double MUCH = 3e6;
  const double most = model.effort + MUCH;
  const KEPTBOUNDS kept(program);
  for (bool gained = true; gained;) {
    gained = false;
    for (int j = 0; j < problem.columns(); ++j) {
      const double low = program.lower[j], high = program.upper[j];
      if (low <= -INFINITE || best.x[j] <= low + program.tolerance() || !local.isUsed[j]) continue;
      if (model.stopCode || model.effort > most) break;
      program.start = best.x;
      program.start[j] = program.upper[j] = low;
      const SEARCHRESULT found = local.search();
      program.iterationsBefore += found.iterations;
      if (found.outcome == OUT_SOLVED && local.isFeasible(found) && isBetter(found, best)) {
        best = found;
        gained = true;
      } else {
        program.upper[j] = high;
      }
    }
  }
}

// The linear rows alone can prove what a search for a feasible point cannot.
bool MULTISTART::linearPartInfeasible() {
  RESULT proof;
  (void)solveLinear(model, linearRowsOf(problem), 0, proof);
  return proof.status == STATUS_INFEASIBLE;
}

// The first row without a value at the point, -1 for the objective; -2: none. Or only one that has none
// wherever the other rows leave it, as 1 / x where x has to be 0.
int MULTISTART::rowWithoutValue(const double* x, bool isFixed) {
  auto isOpen = [&](int column) { return program.lowest[column] < program.highest[column]; };
  for (int i = -1; i < problem.rows(); ++i)
    if (!(isFixed && std::ranges::any_of(program.evaluator.columns(i), isOpen)) &&
        !std::isfinite(program.evaluator.value(i, x)))
      return i;
  return -2;
}

void MULTISTART::conclude() {
  fill();
  if (best.outcome == OUT_UNBOUNDED) {
    result.status = STATUS_UNBOUNDED;
  } else if (result.hasPoint) {
    const bool isSolved = best.outcome == OUT_SOLVED && !model.stopCode;
    const bool isProven = haveAll || (isConvex && best.isExact && (isInteger || isPricedAsOptimum()));
    result.status = !isSolved ? STATUS_FEASIBLE : isProven ? STATUS_OPTIMAL : STATUS_LOCALOPT;
    result.hasBound = isInteger ? best.hasBound : result.status == STATUS_OPTIMAL;
    result.bound = isInteger ? best.bound : result.objective;
  } else if (best.outcome == OUT_STOPPED) {
    result.status = STATUS_UNKNOWN;
  } else {
    result.status = best.outcome == OUT_INFEASIBLE && tellsInfeasible && best.isExact ? STATUS_INFEASIBLE
                                                                                      : STATUS_LOCALINFEAS;
    if (best.outcome != OUT_NOVALUE) return;
    number = 0;
    setStart();
    result.errorRow = rowWithoutValue(program.start.data(), false);
    if (result.errorRow != -2) result.status = STATUS_NUMERR;
  }
}

// Where a convex problem is solved, prices are the proof.
bool MULTISTART::isPricedAsOptimum() {
  return local.mostToGain(best) <= gapOfClaim(model, best.objective);
}

void MULTISTART::fill() {
  result.hasPoint = !best.x.empty() && local.isFeasible(best);
  if (best.x.empty()) best.x = program.start; // a point to measure
  if (result.hasPoint) settlePrices();
  result.x = best.x;
  result.objective = best.objective;
  result.hasDuals = result.hasPoint && best.hasDuals;
  if (!result.hasDuals) return;
  result.dual = best.dual;
  result.reducedCost = local.reducedCosts(best);
}

void MULTISTART::settlePrices() {
  constexpr double HUGEPRICE = 1e3; // of rows and bounds that hold together: these grow without end
  constexpr double BEYOND = 1e12;   // no step has such a price, as where a row has no slope
  constexpr double ROOM = 1e-3;     // of a row's terms: it holds nothing back
  const double size = std::max(1.0, std::abs(best.objective));
  auto isHuge = [&](double price) { return std::abs(price) > HUGEPRICE * size; };
  const bool isOpen =
      isInteger || !best.hasDuals || !local.isPricedRight(best) || std::ranges::any_of(best.dual, isHuge);
  if (isOpen && !model.stopCode) local.settleDuals(best);
  for (int i = 0; i < int(best.dual.size()); ++i) {
    const ROWVALUE value = program.evaluator.measured(i, best.x.data());
    const bool hasRoom =
        problem.rowType[i] != 'E' && std::abs(value.value) > ROOM * std::max(1.0, value.size);
    if (hasRoom || !(std::abs(best.dual[i]) < BEYOND * size)) best.dual[i] = 0;
  }
}

} // namespace persa
