// Problems with semicontinuous columns, sets, forbidden points or integers: which solver takes them.
#include "platform/persa/linear/decomposition.h"
#include "platform/persa/lists/extension.h"
#include "platform/persa/lists/linearisation.h"
#include "platform/persa/local/nonlinear_program.h"
#include "platform/persa/model/solvers.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace persa {

PROBLEM withoutIntegers(PROBLEM problem) {
  std::fill(problem.columnType.begin(), problem.columnType.end(), 'C');
  return problem;
}

PROBLEM withFixedIntegers(const PROBLEM& problem, const std::vector<double>& x) {
  PROBLEM fixed = withoutIntegers(problem);
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.isInteger(j)) fixed.lower[j] = fixed.upper[j] = std::round(x[j]);
  return fixed;
}

namespace {

// Leaves of semicontinuous columns and sets what the point has chosen.
void fixChoices(PROBLEM& problem, const std::vector<double>& x) {
  auto fix = [&](int j) { problem.lower[j] = problem.upper[j] = std::round(x[j]); };
  for (const SEMICONTINUOUS& semi : problem.semicontinuous) {
    const SEMICONTINUOUS range = withinBounds(problem, semi);
    bool isZero = x[semi.column] == 0;
    problem.lower[semi.column] = isZero ? 0 : range.lower;
    problem.upper[semi.column] = isZero ? 0 : range.upper;
  }
  const SETS& sets = problem.sets;
  for (int set = 0; set < sets.count(); ++set)
    for (int k = sets.begin[set]; k < sets.begin[set + 1]; ++k)
      if (sets.kind[set] == SET_ONE || x[sets.column[k]] == 0) fix(sets.column[k]);
}

// Whether nothing but a helper's large coefficient keeps one of the point's columns from going on.
bool isHeldByHelpers(const MODEL& model, const std::vector<double>& x, double room) {
  const PROBLEM& problem = model.problem;
  const double most = 0.999 * room * std::max(1.0, model.parameters[PAR_BIGM]);
  for (int j = 0; j < problem.columns(); ++j)
    if ((x[j] >= most && problem.upper[j] >= INFINITE) || (x[j] <= -most && problem.lower[j] <= -INFINITE))
      return true;
  return false;
}

// Whether a member of a set, or a semicontinuous column, has no limit of its own.
bool hasOpenChoices(const PROBLEM& problem) {
  auto isOpen = [&](int j) { return problem.upper[j] >= INFINITE || problem.lower[j] <= -INFINITE; };
  return std::any_of(problem.sets.column.begin(), problem.sets.column.end(), isOpen) ||
         std::any_of(problem.semicontinuous.begin(), problem.semicontinuous.end(),
                     [](const SEMICONTINUOUS& semi) { return semi.upper >= INFINITE; });
}

// Whether without its choices the problem has no end. Then the helpers' large coefficients may have decided.
bool isEndlessWithoutChoices(MODEL& model) {
  if (model.problem.kind() != LINEAR || !hasOpenChoices(model.problem)) return false;
  PROBLEM open = withoutIntegers(model.problem);
  open.sets = SETS();
  open.semicontinuous.clear();
  RESULT result;
  (void)solveLinear(model, open, 0, result);
  return result.status == STATUS_UNBOUNDED;
}

// Hands a solver the model's problem, with helpers where it has semicontinuous columns, sets or forbidden
// points.
template <class SOLVER>
[[nodiscard]] int solveWithHelpers(MODEL& model, RESULT& result, SOLVER solver) {
  if (!needsExtension(model)) return solver(model.problem);
  // Without helpers, for the point's choices alone.
  auto solveChosen = [&](const RESULT& held) {
    PROBLEM chosen = model.problem;
    fixChoices(chosen, held.x);
    chosen.sets = SETS();
    chosen.semicontinuous.clear();
    return solver(chosen);
  };
  auto isBetter = [&](const RESULT& later, const RESULT& before) {
    const double gain = model.problem.sense * (before.objective - later.objective);
    return later.status == STATUS_UNBOUNDED ||
           (later.hasPoint && (!before.hasPoint || gain > 1e-9 * std::abs(before.objective)));
  };
  int error = solver(extended(model));
  double room = 1;
  const bool isHeld = !error && result.status == STATUS_OPTIMAL && isHeldByHelpers(model, result.x, room);
  RESULT ofFirst; // what its choices come to without helpers
  if (isHeld) {
    RESULT held = std::exchange(result, RESULT());
    error = solveChosen(held);
    if (result.status == STATUS_UNBOUNDED) return error; // what has no end needs no more room
    ofFirst = std::exchange(result, std::move(held));
  }
  if (!error && (result.status == STATUS_INFEASIBLE
                     ? hasOpenChoices(model.problem)
                     : result.status == STATUS_OPTIMAL && (isHeld || isEndlessWithoutChoices(model)))) {
    // Amounts may have to be larger than the helpers allow.
    constexpr double MORE = 1e4;
    RESULT tight = std::exchange(result, RESULT());
    error = solver(extended(model, MORE));
    if (isBetter(result, tight))
      room = MORE;
    else
      result = std::move(tight);
  }
  forgetHelpers(model.problem, result);
  if (error && result.status == STATUS_OPTIMAL) result.status = STATUS_FEASIBLE;
  if (error || result.status != STATUS_OPTIMAL || !isHeldByHelpers(model, result.x, room)) return error;
  const RESULT held = std::exchange(result, RESULT());
  if (isHeld && room == 1)
    result = std::move(ofFirst);
  else
    error = solveChosen(held);
  if (result.status == STATUS_UNBOUNDED) return error;
  const bool isConfirmed = result.status == STATUS_OPTIMAL && !isBetter(result, held);
  if (!isBetter(result, held)) result = held;
  if (result.status == STATUS_OPTIMAL && !isConfirmed) {
    result.status = STATUS_LOCALOPT; // other choices may go on as well
    result.hasBound = false;
  }
  return error;
}

[[nodiscard]] int solvePlain(MODEL& model, const PROBLEM& problem, RESULT& result) {
  if (problem.kind() != LINEAR) return solveNonlinear(model, problem, result);
  return solveByBlocks(model, problem, result, [&](const PROBLEM& part, RESULT& found) {
    return part.hasIntegers() ? solveLinearInteger(model, part, found) : solveLinear(model, part, 0, found);
  });
}

// Whether the point says the same of the problem before that was made linear. Beside nonlinear rows searches
// may miss others by as much as lies between two truth values. What is left of the point is its true value.
bool isTrueOfBends(MODEL& model, RESULT& result) {
  if (!model.bending || !result.hasPoint || model.problem.kind() == LINEAR) return true;
  PROGRAM written(model, *model.bending);
  if (written.confirms(result.x, result.objective)) return true;
  result.hasPoint = written.violation(result.x.data()) <= written.allowed();
  result.objective = written.objective(result.x.data());
  if (result.status == STATUS_OPTIMAL) result.status = STATUS_LOCALOPT;
  result.hasBound = false;
  return false;
}

} // namespace

int solveMixed(MODEL& model, RESULT& result) {
  int error = solveWithHelpers(model, result,
                               [&](const PROBLEM& problem) { return solvePlain(model, problem, result); });
  const bool isTrue = isTrueOfBends(model, result);
  if (error || (isTrue && !reachesAssumedBounds(model, result)) || needsExtension(model)) return error;
  // Then the problem that was made linear has the last word.
  RESULT bent;
  error = solvePlain(model, *model.bending, bent);
  const double gain = model.problem.sense * (result.objective - bent.objective);
  if (bent.status != STATUS_UNBOUNDED && !(bent.hasPoint && (!result.hasPoint || gain > 0))) return error;
  result = std::move(bent);
  const size_t columns = model.problem.columns(), rows = model.problem.rows();
  if (result.hasPoint) result.x.resize(columns), result.slack.resize(rows);
  if (result.hasDuals) result.reducedCost.resize(columns), result.dual.resize(rows);
  return error;
}

int solveFixed(MODEL& model, RESULT& fixed) {
  const std::vector<double>& x = model.result.x;
  PROBLEM problem = withFixedIntegers(model.problem, x);
  fixChoices(problem, x);
  if (problem.kind() == LINEAR) return solveLinear(model, problem, 0, fixed);
  std::vector<double> start = std::exchange(model.start, x);
  int error = solveNonlinear(model, problem, fixed);
  model.start = std::move(start);
  return error;
}

} // namespace persa
