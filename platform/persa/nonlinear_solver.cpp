// Quadratic and nonlinear problems: where the searches start, and what they prove.
#include "platform/numerics/random_numbers.h"
#include "platform/persa/kinks.h"
#include "platform/persa/nonlinear_program.h"

#include <algorithm>
#include <cmath>
#include <mutex>

namespace persa {

namespace {

// The linear algebra under Ipopt and Bonmin keeps global state: two solves at once crash the process.
std::timed_mutex solverMutex;
thread_local bool solving = false;

// Without a starting value a column starts here, where few functions have a pole or a flat place.
constexpr double USUALSTART = 1.2345678806304932;

// When no search has succeeded, this many more are tried from other points.
constexpr int MORETRIES = 4;

class SEARCHER {
public:
  SEARCHER(MODEL& model, const PROBLEM& problem, RESULT& result, int starts)
      : model(model), problem(problem), result(result), program(model, problem), starts(starts),
        isInteger(problem.hasIntegers()), isConvex(persa::isConvex(problem)), isUsed(problem.columns()) {
    for (int i = -1; i < problem.rows(); ++i)
      for (int column : program.evaluator.columns(i)) isUsed[column] = true;
  }

  void run();
  bool isOpaque() const { return program.evaluator.isOpaque(); }

private:
  void setStart(int number);
  SEARCHRESULT search();
  bool isBetter(const SEARCHRESULT& a, const SEARCHRESULT& b) const;
  bool isFeasible(const SEARCHRESULT& found) const { return found.violation <= allowed(found.x); }
  double allowed(const std::vector<double>& x) const;
  void measure(SEARCHRESULT& found);
  void tidyPoint(SEARCHRESULT& found);
  void settleBounds(SEARCHRESULT& found);
  void walkOn(SEARCHRESULT& found);
  std::vector<double> reducedCosts(const SEARCHRESULT& found);
  bool improvesForever(const SEARCHRESULT& found);
  bool linearPartInfeasible();
  SEARCHRESULT searchFixed(const PROBLEM& fixed, const std::vector<double>& x);
  SEARCHRESULT fixIntegers(const SEARCHRESULT& found);
  int rowWithoutValue();
  void conclude();
  void fill();

  MODEL& model;
  const PROBLEM& problem;
  RESULT& result;
  PROGRAM program;
  const int starts;
  const bool isInteger, isConvex;
  std::vector<bool> isUsed; // by column: stands in some row
  SEARCHRESULT best;
  bool haveBest = false, isPolishing = false;
};

void SEARCHER::run() {
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.lower[j] > problem.upper[j] + program.tolerance()) {
      result.status = STATUS_INFEASIBLE;
      return;
    }
  int seen = 0;
  bool succeeded = false;
  for (int number = 0; number < (succeeded ? starts : std::max(starts, 1 + MORETRIES)); ++number) {
    setStart(number);
    SEARCHRESULT found = search();
    ++seen;
    program.iterationsBefore += found.iterations;
    if (!haveBest || isBetter(found, best)) {
      best = found;
      haveBest = true;
      result.bestStart = number;
      if (isFeasible(best)) {
        model.progress.best = best.objective;
        model.progress.status = STATUS_FEASIBLE;
        if (!model.stopCode) reportSolution(model, best.objective, best.x.data());
      }
    }
    succeeded |= found.outcome == OUT_SOLVED && isFeasible(found);
    if (!isInteger) model.progress.steps = seen;
    if (model.stopCode || found.outcome == OUT_UNBOUNDED) break;
    if (isConvex && (succeeded || found.outcome == OUT_INFEASIBLE)) break;
    if (found.outcome == OUT_INFEASIBLE && number == 0 && linearPartInfeasible()) {
      result.status = STATUS_INFEASIBLE;
      result.nonlinearIterations = program.iterationsBefore;
      return;
    }
  }
  result.steps = isInteger ? best.steps : seen;
  result.nonlinearIterations = program.iterationsBefore;
  conclude();
}

// The first start is the caller's, the others are drawn around it: evenly where the bounds are close, else at
// distances of every size. A start where some row has no value is no use, and looking for a better one is
// cheap.
void SEARCHER::setStart(int number) {
  constexpr int MOSTDRAWS = 200;
  int seed = 7919 * (number + 1);
  for (int i = 0; i < 3; ++i) UNIFRAND(seed);
  const double box = model.parameters[PAR_BOXBOUND];
  std::vector<double> first;
  for (int draw = number > 0; draw <= MOSTDRAWS; ++draw) {
    program.start.resize(problem.columns());
    for (int j = 0; j < problem.columns(); ++j) {
      double x = j < int(model.start.size()) ? model.start[j] : NAN;
      if (std::isnan(x)) x = USUALSTART;
      const double lower = problem.lower[j], upper = problem.upper[j];
      if (draw > 0) {
        const double low = std::max(lower, -box), high = std::min(upper, box), u = UNIFRAND(seed);
        if (high - low <= 1000)
          x = low + u * (high - low);
        else
          x += (UNIFRAND(seed) < 0.5 ? -1 : 1) * std::pow(10, 4 * u - 1);
        // Reflected at a bound, a distance stays a distance.
        if (x < low) x = 2 * low - x;
        if (x > high) x = 2 * high - x;
      }
      program.start[j] = std::clamp(x, std::min(lower, upper), upper);
    }
    if (std::isfinite(program.objective(program.start.data())) &&
        std::isfinite(program.violation(program.start.data())))
      return;
    if (first.empty()) first = program.start;
    if (mustStop(model, 0)) break;
  }
  program.start = first;
}

SEARCHRESULT SEARCHER::search() {
  SEARCHRESULT found;
  bool isFixed = true;
  for (int j = 0; j < problem.columns(); ++j) isFixed &= problem.lower[j] >= problem.upper[j];
  if (isFixed) {
    found.x = program.start;
    found.dual.assign(problem.rows(), 0);
    found.hasDuals = true;
    measure(found);
    found.outcome = std::isnan(found.violation) || std::isnan(found.objective) ? OUT_NOVALUE
                    : isFeasible(found)                                        ? OUT_SOLVED
                                                                               : OUT_INFEASIBLE;
    return found;
  }
  found = isInteger ? searchInteger(program) : searchContinuous(program);
  if (found.x.empty()) {
    found.violation = INFINITE;
    return found;
  }
  if (isInteger && found.outcome != OUT_UNBOUNDED) {
    SEARCHRESULT polished = fixIntegers(found);
    polished.outcome = found.outcome;
    polished.steps = found.steps;
    polished.bound = found.bound;
    polished.hasBound = found.hasBound;
    found = std::move(polished);
  }
  for (int j = 0; j < problem.columns(); ++j)
    if (!isUsed[j])
      found.x[j] = std::clamp(0.0, problem.lower[j], std::max(problem.lower[j], problem.upper[j]));
  measure(found);
  if (!isInteger && found.outcome == OUT_FAILED && isFeasible(found)) walkOn(found);
  if (!isInteger && found.outcome == OUT_SOLVED) {
    double largest = 1;
    for (double dual : found.dual) largest = std::max(largest, std::abs(dual));
    for (double& dual : found.dual)
      if (std::abs(dual) <= 1e-8 * largest) dual = 0;
    tidyPoint(found);
    if (!isPolishing) settleBounds(found);
  }
  if (found.outcome == OUT_SOLVED && !isFeasible(found)) found.outcome = OUT_FAILED;
  if (found.outcome != OUT_INFEASIBLE && improvesForever(found)) found.outcome = OUT_UNBOUNDED;
  return found;
}

// One search from x in a problem with some columns fixed.
SEARCHRESULT SEARCHER::searchFixed(const PROBLEM& fixed, const std::vector<double>& x) {
  RESULT ignored;
  SEARCHER searcher(model, fixed, ignored, 1);
  searcher.isPolishing = true;
  for (int j = 0; j < problem.columns(); ++j)
    searcher.program.start.push_back(std::clamp(x[j], fixed.lower[j], fixed.upper[j]));
  return searcher.search();
}

// What is left with the integers where they are: a more exact point, and duals.
SEARCHRESULT SEARCHER::fixIntegers(const SEARCHRESULT& found) {
  PROBLEM fixed = problem;
  SEARCHRESULT polished;
  polished.x = found.x;
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.isInteger(j)) {
      fixed.columnType[j] = 'C';
      fixed.lower[j] = fixed.upper[j] = polished.x[j] = std::round(found.x[j]) + 0.0;
    }
  if (!model.stopCode)
    if (SEARCHRESULT inner = searchFixed(fixed, found.x); inner.outcome == OUT_SOLVED)
      polished = std::move(inner);
  polished.iterations += found.iterations;
  return polished;
}

// Where a bound holds, but hardly matters, an interior point method stops well before it. Tries the search
// again with such columns at their bounds, and keeps the result when none of them wants to leave.
void SEARCHER::settleBounds(SEARCHRESULT& found) {
  PROBLEM fixed = problem;
  std::vector<int> columns;
  for (int j = 0; j < problem.columns(); ++j) {
    if (problem.lower[j] >= problem.upper[j]) continue;
    for (double bound : {problem.lower[j], problem.upper[j]})
      if (double distance = std::abs(found.x[j] - bound);
          distance > 0 && distance <= 1e-3 * std::max(1.0, std::abs(bound))) {
        fixed.lower[j] = fixed.upper[j] = bound;
        columns.push_back(j);
        break;
      }
  }
  if (columns.empty() || model.stopCode) return;
  SEARCHRESULT settled = searchFixed(fixed, found.x);
  if (settled.outcome != OUT_SOLVED) return;
  std::vector<double> cost = reducedCosts(settled);
  for (int j : columns) {
    double pull = problem.sense * cost[j] * (settled.x[j] == problem.lower[j] ? 1 : -1);
    if (pull < -1e-7 * std::max(1.0, std::abs(found.objective))) return;
  }
  settled.iterations += found.iterations;
  found = std::move(settled);
}

// Where functions bend or jump an interior point method comes to no end. Goes on from its best point by
// solving the linear problem that touches there, in a box that shrinks when the step is no gain. When the
// smallest step is none, the point is a local optimum as far as slopes can tell.
void SEARCHER::walkOn(SEARCHRESULT& found) {
  double size = 1;
  for (double x : found.x) size = std::max(size, std::abs(x));
  int stepsLeft = 200;
  for (double box = 0.1 * size; box > 1e-9 * size; box /= 4) {
    PROBLEM linear = program.evaluator.linearised(found.x);
    for (bool gained = true; gained;) {
      if (--stepsLeft == 0 || mustStop(model, 0)) return;
      for (int j = 0; j < problem.columns(); ++j) {
        linear.lower[j] = std::max(problem.lower[j], found.x[j] - box);
        linear.upper[j] = std::min(problem.upper[j], found.x[j] + box);
      }
      RESULT step;
      solveLinear(model, linear, 0, step);
      if (step.status != STATUS_OPTIMAL) break;
      SEARCHRESULT next = found;
      next.x = step.x;
      next.dual = step.dual;
      next.hasDuals = true;
      measure(next);
      gained = isFeasible(next) && problem.sense * (found.objective - next.objective) >
                                       1e-10 * std::max(1.0, std::abs(found.objective));
      if (!gained) break;
      found = std::move(next);
      linear = program.evaluator.linearised(found.x);
    }
  }
  found.outcome = OUT_SOLVED;
}

void SEARCHER::measure(SEARCHRESULT& found) {
  found.violation = program.violation(found.x.data());
  found.objective = program.objective(found.x.data());
  if (std::isnan(found.violation) || std::isnan(found.objective)) found.violation = INFINITE;
}

double SEARCHER::allowed(const std::vector<double>& x) const {
  double size = 1;
  for (double value : x) size = std::max(size, std::abs(value));
  // Rows with large numbers in them cannot be met to the last digit.
  return 2 * program.tolerance() * std::min(size, 1e6);
}

bool SEARCHER::isBetter(const SEARCHRESULT& a, const SEARCHRESULT& b) const {
  if ((a.outcome == OUT_UNBOUNDED) != (b.outcome == OUT_UNBOUNDED)) return a.outcome == OUT_UNBOUNDED;
  if (isFeasible(a) != isFeasible(b)) return isFeasible(a);
  if (!isFeasible(a)) return a.violation < b.violation;
  double margin = 1e-9 * std::max(1.0, std::abs(b.objective));
  return problem.sense * (b.objective - a.objective) > margin;
}

// An interior point method ends next to the bounds it means: moves the point onto them, and next to nothing
// to zero, where the problem does not mind.
void SEARCHER::tidyPoint(SEARCHRESULT& found) {
  if (!isFeasible(found)) return;
  SEARCHRESULT tidy = found;
  for (int j = 0; j < problem.columns(); ++j) {
    double& x = tidy.x[j];
    for (double target : {problem.lower[j], problem.upper[j], std::round(x)})
      if (std::abs(x - target) <= 1e-7 * std::max(1.0, std::abs(target))) {
        x = target + 0.0;
        break;
      }
  }
  measure(tidy);
  double margin = 1e-7 * std::max(1.0, std::abs(found.objective));
  if (tidy.violation <= std::max(found.violation, program.tolerance()) &&
      problem.sense * (tidy.objective - found.objective) <= margin)
    found = std::move(tidy);
}

// Far out a search may end though the way goes on: then points much farther out are feasible and better.
bool SEARCHER::improvesForever(const SEARCHRESULT& found) {
  if (!isFeasible(found)) return false;
  double size = 0;
  for (double x : found.x) size = std::max(size, std::abs(x));
  if (size < 1e5) return false;
  SEARCHRESULT before = found;
  for (int i = 0; i < 3; ++i) {
    SEARCHRESULT farther = before;
    for (int j = 0; j < problem.columns(); ++j)
      farther.x[j] = std::clamp(10 * before.x[j], problem.lower[j], problem.upper[j]);
    measure(farther);
    double gain = problem.sense * (before.objective - farther.objective);
    if (!isFeasible(farther) || !(gain > 0.5 * std::abs(before.objective))) return false;
    before = std::move(farther);
  }
  return true;
}

// The linear rows alone can prove what a search for a feasible point cannot.
bool SEARCHER::linearPartInfeasible() {
  PROBLEM linear = problem;
  linear.quadratics.clear();
  linear.objectiveKind = LINEAR;
  std::fill(linear.cost.begin(), linear.cost.end(), 0);
  for (int i = 0; i < problem.rows(); ++i)
    if (problem.rowKind[i] != LINEAR) linear.rowType[i] = 'N', linear.rowKind[i] = LINEAR;
  RESULT proof;
  solveLinear(model, linear, 0, proof);
  return proof.status == STATUS_INFEASIBLE;
}

int SEARCHER::rowWithoutValue() {
  setStart(0);
  for (int i = -1; i < problem.rows(); ++i)
    if (!std::isfinite(program.evaluator.value(i, program.start.data()))) return i;
  return -2;
}

void SEARCHER::conclude() {
  const bool feasible = !best.x.empty() && isFeasible(best);
  if (feasible) {
    fill();
    result.status = best.outcome == OUT_UNBOUNDED ? STATUS_UNBOUNDED
                    : best.outcome == OUT_SOLVED && !model.stopCode
                        ? (isConvex ? STATUS_OPTIMAL : STATUS_LOCALOPT)
                        : STATUS_FEASIBLE;
    if (result.status == STATUS_OPTIMAL) result.bound = result.objective, result.hasBound = true;
    return;
  }
  if (!best.x.empty()) fill();
  result.hasPoint = result.hasDuals = false;
  switch (best.outcome) {
  case OUT_UNBOUNDED: result.status = STATUS_UNBOUNDED; break;
  case OUT_INFEASIBLE: result.status = isConvex ? STATUS_INFEASIBLE : STATUS_LOCALINFEAS; break;
  case OUT_STOPPED: result.status = STATUS_UNKNOWN; break;
  case OUT_NOVALUE:
    result.status = STATUS_NUMERR;
    result.errorRow = rowWithoutValue();
    break;
  default: result.status = best.x.empty() ? STATUS_NUMERR : STATUS_LOCALINFEAS;
  }
}

void SEARCHER::fill() {
  const int columns = problem.columns(), rows = problem.rows();
  result.x = best.x;
  result.hasPoint = true;
  result.objective = best.objective;
  result.infeasibility = result.integerInfeasibility = 0;
  for (int j = 0; j < columns; ++j) {
    result.infeasibility += std::max({problem.lower[j] - best.x[j], best.x[j] - problem.upper[j], 0.0});
    if (problem.isInteger(j)) result.integerInfeasibility += std::abs(best.x[j] - std::round(best.x[j]));
  }
  result.slack.resize(rows);
  for (int i = 0; i < rows; ++i) {
    double slack = result.slack[i] = 0.0 - program.evaluator.value(i, best.x.data());
    char type = problem.rowType[i];
    if (type != 'N')
      result.infeasibility += type == 'L'   ? std::max(0.0, -slack)
                              : type == 'G' ? std::max(0.0, slack)
                                            : std::abs(slack);
  }
  result.hasDuals = best.hasDuals;
  if (result.hasDuals) {
    result.dual = best.dual;
    result.reducedCost = reducedCosts(best);
  }
}

// What each column's cost would have to fall by, from the derivatives at the point. What rounding has left of
// a zero becomes one.
std::vector<double> SEARCHER::reducedCosts(const SEARCHRESULT& found) {
  const int columns = problem.columns();
  std::vector<double> cost(columns), derivative(columns), scale(columns, 1);
  for (int i = -1; i < problem.rows(); ++i) {
    double factor = i < 0 ? 1 : -found.dual[i];
    if (factor == 0 || !program.evaluator.gradient(i, found.x.data(), derivative.data())) continue;
    auto entries = program.evaluator.columns(i);
    for (size_t k = 0; k < entries.size(); ++k) {
      double part = factor * derivative[k];
      cost[entries[k]] += part;
      scale[entries[k]] = std::max(scale[entries[k]], std::abs(part));
    }
  }
  for (int j = 0; j < columns; ++j) {
    double room = std::min(found.x[j] - problem.lower[j], problem.upper[j] - found.x[j]);
    if (std::abs(cost[j]) <= (room > 1e-6 ? 1e-4 : 1e-8) * scale[j]) cost[j] = 0;
  }
  return cost;
}

int solve(MODEL& model, const PROBLEM& problem, RESULT& result, int starts, bool global) {
  if (solving) return ERR_NOTNOW; // from a callback of another model on this thread
  std::unique_lock lock(solverMutex, std::defer_lock);
  while (!lock.try_lock_for(std::chrono::milliseconds(50)))
    if (mustStop(model, 0)) return model.stopCode;
  struct TURN {
    TURN() { solving = true; }
    ~TURN() { solving = false; }
  } turn;
  SEARCHER searcher(model, problem, result, starts);
  if (global && searcher.isOpaque()) return ERR_NOTGLOBAL;
  searcher.run();
  return model.stopCode;
}

// Cuts a result of the problem without kinks down to the columns and rows of the one with them. False: its
// point is none of that problem.
bool restoreKinks(PROGRAM& program, RESULT& result) {
  const PROBLEM& problem = program.problem;
  if (result.hasDuals) {
    result.dual.resize(problem.rows());
    result.reducedCost.resize(problem.columns());
  }
  result.basis.clear();
  if (!result.hasPoint) return result.status != STATUS_UNBOUNDED;
  const double claimed = result.objective;
  result.x.resize(problem.columns());
  result.slack.resize(problem.rows());
  result.objective = program.objective(result.x.data());
  for (int i = 0; i < problem.rows(); ++i)
    result.slack[i] = 0.0 - program.evaluator.value(i, result.x.data());
  return program.violation(result.x.data()) <= 10 * program.tolerance() + result.infeasibility &&
         std::abs(result.objective - claimed) <= 1e-5 * std::max(1.0, std::abs(claimed));
}

int solveAny(MODEL& model, const PROBLEM& problem, RESULT& result, int starts, bool global) {
  PROBLEM smooth;
  for (bool hopeful : {true, false}) {
    if (!replaceKinks(model, problem, hopeful, smooth)) break;
    RESULT found;
    int error = smooth.kind() != LINEAR ? solve(model, smooth, found, starts, global)
                : smooth.hasIntegers()  ? solveLinearInteger(model, smooth, found)
                                        : solveLinear(model, smooth, 0, found);
    PROGRAM program(model, problem);
    if (restoreKinks(program, found) || !hopeful || error) {
      result = std::move(found);
      return error;
    }
  }
  return solve(model, problem, result, starts, global);
}

} // namespace

int solveNonlinear(MODEL& model, const PROBLEM& problem, RESULT& result) {
  int starts = model.parameters.whole(PAR_STARTS);
  if (model.parameters.whole(PAR_USEGLOBAL)) return solveGlobal(model, problem, result);
  return solveAny(model, problem, result, std::max(1, starts), false);
}

int solveGlobal(MODEL& model, const PROBLEM& problem, RESULT& result) {
  constexpr int LEAST = 10;
  return solveAny(model, problem, result, std::max(LEAST, model.parameters.whole(PAR_STARTS)), true);
}

} // namespace persa
