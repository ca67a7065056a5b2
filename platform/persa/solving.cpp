// The solves that callers ask for: which solver takes the model, and what its result means.
#include "platform/persa/decomposition.h"
#include "platform/persa/extension.h"
#include "platform/persa/linearisation.h"
#include "platform/persa/memory_reserve.h"
#include "platform/persa/registry.h"
#include "platform/persa/solvers.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace persa;

namespace persa {

// Arithmetic leaves 4.99999999999999 where 5 is meant, which people would find in their workbooks.
static double withoutNoise(double value) {
  // A value counts as noise when it lies within 2e-14, relative to its size but at least absolute,
  // of a number with four decimals. So 4.99999999999999 becomes 5, while 0.12345 is 5e-5 away from
  // its neighbours and stays as it is.
  constexpr double NOISE = 2e-14, DECIMALS = 1e4;
  const double plain = std::nearbyint(value * DECIMALS) / DECIMALS;
  // Adding 0.0 turns a negative zero, which rounding leaves for something like -1e-15, into a
  // plain zero.
  return std::abs(value - plain) <= NOISE * std::max(1.0, std::abs(value)) ? plain + 0.0 : value;
}

// Cleans x first, so that the objective, slacks and infeasibilities belong to exactly the point
// the caller will read. Violations are summed over bounds and rows rather than taking the largest,
// and distance from whole numbers is kept apart in integerInfeasibility.
void measurePoint(const PROBLEM& problem, RESULT& result) {
  std::transform(result.x.begin(), result.x.end(), result.x.begin(), withoutNoise);
  const std::vector<double>& x = result.x;
  std::vector<double> activity(problem.rows());
  result.objective = problem.constant;
  result.infeasibility = result.integerInfeasibility = 0;
  for (int j = 0; j < problem.columns(); ++j) {
    result.objective += problem.cost[j] * x[j];
    result.infeasibility += std::max({problem.lower[j] - x[j], x[j] - problem.upper[j], 0.0});
    if (problem.isInteger(j)) result.integerInfeasibility += std::abs(x[j] - std::round(x[j]));
    for (int i = problem.byColumn.begin[j]; i < problem.byColumn.begin[j + 1]; ++i)
      activity[problem.byColumn.index[i]] += problem.byColumn.value[i] * x[j];
  }
  // A negative row means the term belongs to the objective. Square terms count half: value 2 with
  // x = 3 adds 9, whereas value 2 on two different columns at 3 and 4 adds 24. This has to precede
  // the slacks, which need the complete activity.
  for (const QUADTERM& term : problem.quadratics) {
    double value = term.value * x[term.first] * x[term.second] * (term.first == term.second ? 0.5 : 1);
    (term.row < 0 ? result.objective : activity[term.row]) += value;
  }
  result.slack.resize(problem.rows());
  for (int i = 0; i < problem.rows(); ++i) {
    // Slack is right side minus activity, so its sign tells which way a row is broken: with rhs 10
    // and activity 12 it is -2, which adds 2 for an 'L' row and nothing for a 'G' row.
    double slack = result.slack[i] = problem.rhs[i] - activity[i];
    char type = problem.rowType[i];
    if (type == 'E')
      result.infeasibility += std::abs(slack);
    else if (type == 'L')
      result.infeasibility += std::max(0.0, -slack);
    else if (type == 'G')
      result.infeasibility += std::max(0.0, slack);
  }
}

} // namespace persa

namespace {

void logProblem(MODEL& model) {
  const PROBLEM& problem = model.problem;
  // Indexed by kind(), so the order of the words must follow its values, and a further kind needs
  // a word here.
  constexpr const char* KINDS[] = {"linear", "quadratic", "nonlinear"};
  writeLog(model, "Solving a " + std::string(KINDS[problem.kind()]) + " model: " +
                      std::to_string(problem.rows()) + " rows, " + std::to_string(problem.columns()) +
                      " columns, " + std::to_string(problem.byColumn.value.size()) + " linear coefficients");
}

// Runs a solver on the model and keeps what it found.
template <class SOLVER>
int run(int handle, int* status, int timeLimit, SOLVER solver,
        std::vector<std::vector<double>> exclude = {}) {
  return changing(handle, [&](MODEL& model) -> int {
    // An ordinary solve passes no points, so this also clears those left by an earlier search,
    // even when one of the checks below refuses the call.
    model.foundPoints = std::move(exclude);
    if (model.result.status == STATUS_NOTLOADED) return ERR_NORESULT;
    if (model.problem.parameters && timeLimit != PAR_STOCTIMELIMIT) return ERR_NOTNOW; // they have no values
    WORKING working(model, model.parameters.whole(timeLimit));
    MEMORYRESERVE reserve(model);
    // The time limit's parameter also tells which entry point is running; only QSsolveGOP passes
    // this one.
    model.global = timeLimit == PAR_GOPTIMELIMIT;
    model.progress = PROGRESS();
    logProblem(model);
    RESULT result;
    result.status = STATUS_UNKNOWN;
    // When a stop is already requested the solver is not called, and the result keeps
    // STATUS_UNKNOWN without a point.
    int error = mustStop(model, 0, true) ? model.stopCode : solver(model, result);
    restoreBends(model, result);
    // The old result is replaced even when the solver returns an error. The cached fixedResult was
    // derived from the old point and must go with it.
    model.result = std::move(result);
    model.fixedResult.reset();
    PROGRESS& progress = model.progress;
    progress.infeasibility = model.result.infeasibility;
    progress.objective = progress.best = model.result.objective;
    // Without a proven bound the weakest one is reported: -INFINITE when sense is 1, +INFINITE
    // when it is -1.
    progress.bound = model.result.hasBound ? model.result.bound : -model.problem.sense * INFINITE;
    progress.iterations =
        model.result.simplexIterations + model.result.barrierIterations + model.result.nonlinearIterations;
    progress.status = model.result.status;
    progress.steps = model.result.steps;
    progress.open = model.result.open;
    mustStop(model, 0, true);
    logProgress(model);
    writeLog(model, "Status " + std::to_string(model.result.status));
    if (status) *status = model.result.status;
    return error;
  });
}

PROBLEM withoutIntegers(PROBLEM problem) {
  std::fill(problem.columnType.begin(), problem.columnType.end(), 'C');
  return problem;
}

// Leaves of semicontinuous columns and sets what the point has chosen.
void fixChoices(PROBLEM& problem, const std::vector<double>& x) {
  // Rounding removes a solver's small deviations, so a chosen member at 0.9999999 is fixed at 1.
  auto fix = [&](int j) { problem.lower[j] = problem.upper[j] = std::round(x[j]); };
  for (const SEMICONTINUOUS& semi : problem.semicontinuous) {
    // The range is read before this column's bounds are overwritten below. With a range of 5 to
    // 20, a point at 0 fixes the column at 0, and a point at 7 leaves it free between 5 and 20.
    // The test for zero is exact.
    const SEMICONTINUOUS range = withinBounds(problem, semi);
    bool isZero = x[semi.column] == 0;
    problem.lower[semi.column] = isZero ? 0 : range.lower;
    problem.upper[semi.column] = isZero ? 0 : range.upper;
  }
  // In a SET_ONE set every member is fixed. In other sets only the members at zero are, so the
  // nonzero ones can still move within their bounds.
  const SETS& sets = problem.sets;
  for (int set = 0; set < sets.count(); ++set)
    for (int k = sets.begin[set]; k < sets.begin[set + 1]; ++k)
      if (sets.kind[set] == SET_ONE || x[sets.column[k]] == 0) fix(sets.column[k]);
}

// Whether nothing but a helper's large coefficient keeps one of the point's columns from going on.
bool isHeldByHelpers(const MODEL& model, const std::vector<double>& x, double room) {
  const PROBLEM& problem = model.problem;
  // The factor 0.999 also catches values that stop just short of the limit: with PAR_BIGM at 1000
  // and room 1, a column without an upper bound counts as held from 999 on.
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

// Hands a solver the model's problem, with helpers where it has semicontinuous columns, sets or forbidden
// points.
template <class SOLVER>
int solveWithHelpers(MODEL& model, RESULT& result, SOLVER solver) {
  // The solver receives only a problem and writes to the same result that is passed here, through
  // the caller's lambda. That is why result is emptied before each further solve.
  if (!needsExtension(model)) return solver(model.problem);
  int error = solver(extended(model));
  double room = 1;
  if (!error && (result.status == STATUS_INFEASIBLE
                     ? hasOpenChoices(model.problem)
                     : result.status == STATUS_OPTIMAL && isHeldByHelpers(model, result.x, room))) {
    // Amounts may have to be larger than the helpers allow.
    constexpr double MORE = 1e4;
    // The first outcome is kept aside and comes back if the larger helpers yield no point; room
    // then stays 1, matching the point that is tested below.
    RESULT tight = std::exchange(result, RESULT());
    error = solver(extended(model, MORE));
    if (result.hasPoint)
      room = MORE;
    else
      result = std::move(tight);
  }
  forgetHelpers(model.problem, result);
  // A point still at the limit may owe its value to the helpers alone. Its choices are then
  // written into plain bounds and the problem is solved once more without sets, semicontinuous
  // columns or helpers.
  if (error || result.status != STATUS_OPTIMAL || !isHeldByHelpers(model, result.x, room)) return error;
  const RESULT held = std::exchange(result, RESULT());
  PROBLEM chosen = model.problem;
  fixChoices(chosen, held.x);
  chosen.sets = SETS();
  chosen.semicontinuous.clear();
  error = solver(chosen);
  // The fixed problem only narrows the model, so if it is unbounded the model is too.
  if (result.status == STATUS_UNBOUNDED) return error;
  // Positive when the new point is better: with sense 1, going from 100 to 90 gains 10. On a tie
  // within the tolerance the held result stays, with its status and bound.
  const double gain = chosen.sense * (held.objective - result.objective);
  if (!result.hasPoint || gain <= 1e-9 * std::abs(held.objective)) {
    result = held;
  } else if (result.status == STATUS_OPTIMAL) {
    result.status = STATUS_LOCALOPT; // other choices may go on as well
    // The bound was proven for these fixed choices only and says nothing about the others.
    result.hasBound = false;
  }
  return error;
}

int solveLocal(MODEL& model, const PROBLEM& problem, RESULT& result) {
  // The nonlinear solver takes integer columns as well. A linear problem is split, and each block
  // picks its own solver, so blocks without integers avoid the integer search.
  if (problem.kind() != LINEAR) return solveNonlinear(model, problem, result);
  return solveByBlocks(model, problem, result, [&](const PROBLEM& part, RESULT& found) {
    return part.hasIntegers() ? solveLinearInteger(model, part, found) : solveLinear(model, part, 0, found);
  });
}

} // namespace

int persa::solveMixed(MODEL& model, RESULT& result) {
  int error = solveWithHelpers(model, result,
                               [&](const PROBLEM& problem) { return solveLocal(model, problem, result); });
  // The second solve is for a point that reaches bounds which were merely assumed when the model
  // was made linear. model.bending is dereferenced below, so it must be set whenever
  // reachesAssumedBounds says yes.
  if (error || !reachesAssumedBounds(model, result) || needsExtension(model)) return error;
  // Then the problem that was made linear has the last word.
  RESULT bent;
  error = solveLocal(model, *model.bending, bent);
  const double gain = model.problem.sense * (result.objective - bent.objective);
  // The second outcome wins if it is unbounded, or if it has a point and the first has none or a
  // strictly worse one. With sense 1, 100 against 90 gives a gain of 10.
  if (bent.status != STATUS_UNBOUNDED && !(bent.hasPoint && (!result.hasPoint || gain > 0))) return error;
  result = std::move(bent);
  // The other problem may differ in size, so the vectors are cut to the model's own columns and
  // rows, and only where they were filled.
  const size_t columns = model.problem.columns(), rows = model.problem.rows();
  if (result.hasPoint) result.x.resize(columns), result.slack.resize(rows);
  if (result.hasDuals) result.reducedCost.resize(columns), result.dual.resize(rows);
  return error;
}

namespace {

// The duals of an integer solution are those of the problem that is left when its discrete choices are fixed.
int solveFixed(MODEL& model, RESULT& fixed) {
  PROBLEM problem = withoutIntegers(model.problem);
  const std::vector<double>& x = model.result.x;
  // Integrality is asked of the model, since the copy has lost it. A value of 2.9999999 gives both
  // bounds 3. x refers to the model's current result, which must therefore stay untouched until
  // the solve is over.
  for (int j = 0; j < problem.columns(); ++j)
    if (model.problem.isInteger(j)) problem.lower[j] = problem.upper[j] = std::round(x[j]);
  fixChoices(problem, x);
  if (problem.kind() == LINEAR) return solveLinear(model, problem, 0, fixed);
  // The nonlinear solver starts from the known solution; the caller's own starting point is put
  // back afterwards.
  std::vector<double> start = std::exchange(model.start, x);
  int error = solveNonlinear(model, problem, fixed);
  model.start = std::move(start);
  return error;
}

} // namespace

int QSoptimize(int handle, int method, int* status) {
  // The method matters only for linear models, yet a wrong one is refused for every model, before
  // the handle is looked at.
  if (method < 0 || method > 3) return ERR_VALUE;
  return run(handle, status, PAR_TIMELIMIT, [&](MODEL& model, RESULT& result) {
    const PROBLEM& problem = model.problem;
    if (problem.kind() == LINEAR)
      return solveByBlocks(model, problem, result, [&](const PROBLEM& part, RESULT& found) {
        return solveLinear(model, part, method, found);
      });
    // Integer columns are treated as continuous here; the copy is made only when there are any.
    return problem.hasIntegers() ? solveNonlinear(model, withoutIntegers(problem), result)
                                 : solveNonlinear(model, problem, result);
  });
}

int QSoptimizeQP(int handle, int* status) {
  return run(handle, status, PAR_TIMELIMIT, solveMixed);
}

int QSsolveMIP(int handle, int* status) {
  return run(handle, status, PAR_MIPTIMELIMIT, solveMixed);
}

int QSgetNextBestMIPSol(int handle, int* status) {
  return changing(handle, [&](MODEL& model) -> int {
    const PROBLEM& problem = model.problem;
    // Every integer column has to lie within 0 and 1, otherwise the call is refused before
    // anything is changed.
    for (int j = 0; j < problem.columns(); ++j)
      if (problem.isInteger(j) && (problem.lower[j] < 0 || problem.upper[j] > 1)) return ERR_NOTNOW;
    // The list grows with each call: after a solve finds A, the next call excludes A and finds B,
    // and the one after excludes A and B. It is taken out first because run stores it again. run
    // also enters changing for the same handle, so that must allow nesting.
    std::vector<std::vector<double>> points = std::move(model.foundPoints);
    if (model.result.hasPoint) points.push_back(model.result.x);
    return run(handle, status, PAR_MIPTIMELIMIT, solveMixed, points);
  });
}

int QSsolveGOP(int handle, int* status) {
  return run(handle, status, PAR_GOPTIMELIMIT, [](MODEL& model, RESULT& result) {
    return solveWithHelpers(model, result, [&](const PROBLEM& problem) {
      // For a linear problem the local solve already gives a global optimum.
      return problem.kind() == LINEAR ? solveLocal(model, problem, result)
                                      : solveGlobal(model, problem, result);
    });
  });
}

int QSsolveSP(int handle, int* status) {
  // This time limit is what lets a model with parameters past the check in run.
  return run(handle, status, PAR_STOCTIMELIMIT, solveStochastic);
}

int QSgetDualMIPsolution(int handle, double* x, double* dual, double* reducedCost, double* slack,
                         int* status) {
  return changing(handle, [&](MODEL& model) -> int {
    if (!model.result.hasPoint || model.problem.parameters) return ERR_NORESULT;
    // The fixed problem is solved on the first request only and kept until the next run. A solve
    // that fails is not stored, so a later call tries again.
    if (!model.result.hasDuals && !model.fixedResult) {
      WORKING working(model, model.parameters.whole(PAR_MIPTIMELIMIT));
      auto fixed = std::make_shared<RESULT>();
      int error = mustStop(model, 22, true) ? model.stopCode : solveFixed(model, *fixed);
      mustStop(model, 23, true);
      if (error) return error;
      model.fixedResult = fixed;
    }
    const RESULT& fixed = model.result.hasDuals ? model.result : *model.fixedResult;
    if (status) *status = fixed.status;
    // The status is handed over before this check, so the caller can learn why there are no duals.
    if (!fixed.hasDuals) return ERR_NORESULT;
    copyOut(fixed.x, x);
    copyOut(fixed.dual, dual);
    copyOut(fixed.reducedCost, reducedCost);
    copyOut(fixed.slack, slack);
    return 0;
  });
}
