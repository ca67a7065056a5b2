// The solves that callers ask for: which solver takes the model, and what its result means.
#include "platform/persa/registry.h"
#include "platform/persa/solvers.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace persa;

namespace persa {

void measurePoint(const PROBLEM& problem, RESULT& result) {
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
  for (const QUADTERM& term : problem.quadratics) {
    double value = term.value * x[term.first] * x[term.second] * (term.first == term.second ? 0.5 : 1);
    (term.row < 0 ? result.objective : activity[term.row]) += value;
  }
  result.slack.resize(problem.rows());
  for (int i = 0; i < problem.rows(); ++i) {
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

// Runs a solver on the model and keeps what it found.
template <class SOLVER>
int run(int handle, int* status, int timeLimit, SOLVER solver) {
  return changing(handle, [&](MODEL& model) -> int {
    if (model.result.status == STATUS_NOTLOADED) return ERR_NORESULT;
    WORKING working(model, model.parameters.whole(timeLimit));
    model.global = timeLimit == PAR_GOPTIMELIMIT;
    model.progress = PROGRESS();
    RESULT result;
    result.status = STATUS_UNKNOWN;
    int error = mustStop(model, 0, true) ? model.stopCode : solver(model, result);
    model.result = std::move(result);
    model.fixedResult.reset();
    PROGRESS& progress = model.progress;
    progress.infeasibility = model.result.infeasibility;
    progress.objective = progress.best = model.result.objective;
    progress.bound = model.result.hasBound ? model.result.bound : model.result.objective;
    progress.iterations =
        model.result.simplexIterations + model.result.barrierIterations + model.result.nonlinearIterations;
    progress.status = model.result.status;
    progress.steps = model.result.steps;
    progress.open = model.result.open;
    mustStop(model, 0, true);
    if (status) *status = model.result.status;
    return error;
  });
}

PROBLEM withoutIntegers(PROBLEM problem) {
  std::fill(problem.columnType.begin(), problem.columnType.end(), 'C');
  return problem;
}

// The duals of an integer solution are those of the problem in which its integers are fixed.
int solveFixed(MODEL& model, RESULT& fixed) {
  PROBLEM problem = withoutIntegers(model.problem);
  const std::vector<double>& x = model.result.x;
  for (int j = 0; j < problem.columns(); ++j)
    if (model.problem.isInteger(j)) problem.lower[j] = problem.upper[j] = std::round(x[j]);
  if (problem.kind() == LINEAR) return solveLinear(model, problem, 0, fixed);
  std::vector<double> start = std::exchange(model.start, x);
  int error = solveNonlinear(model, problem, fixed);
  model.start = std::move(start);
  return error;
}

int solveMixed(MODEL& model, RESULT& result) {
  const PROBLEM& problem = model.problem;
  if (problem.kind() != LINEAR) return solveNonlinear(model, problem, result);
  return problem.hasIntegers() ? solveLinearInteger(model, problem, result)
                               : solveLinear(model, problem, 0, result);
}

} // namespace

int QSoptimize(int handle, int method, int* status) {
  if (method < 0 || method > 3) return ERR_VALUE;
  return run(handle, status, PAR_TIMELIMIT, [&](MODEL& model, RESULT& result) {
    const PROBLEM& problem = model.problem;
    if (problem.kind() == LINEAR) return solveLinear(model, problem, method, result);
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

int QSsolveGOP(int handle, int* status) {
  return run(handle, status, PAR_GOPTIMELIMIT, [&](MODEL& model, RESULT& result) {
    return model.problem.kind() == LINEAR ? solveMixed(model, result)
                                          : solveGlobal(model, model.problem, result);
  });
}

int QSgetDualMIPsolution(int handle, double* x, double* dual, double* reducedCost, double* slack,
                         int* status) {
  return changing(handle, [&](MODEL& model) -> int {
    if (!model.result.hasPoint) return ERR_NORESULT;
    if (!model.fixedResult) {
      WORKING working(model, model.parameters.whole(PAR_MIPTIMELIMIT));
      auto fixed = std::make_shared<RESULT>();
      int error = mustStop(model, 22, true) ? model.stopCode : solveFixed(model, *fixed);
      mustStop(model, 23, true);
      if (error) return error;
      model.fixedResult = fixed;
    }
    const RESULT& fixed = *model.fixedResult;
    if (status) *status = fixed.status;
    if (!fixed.hasDuals) return ERR_NORESULT;
    copyOut(fixed.x, x);
    copyOut(fixed.dual, dual);
    copyOut(fixed.reducedCost, reducedCost);
    copyOut(fixed.slack, slack);
    return 0;
  });
}
