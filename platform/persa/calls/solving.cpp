// The solves that callers ask for: which solver takes the model, and what its result means.
#include "platform/persa/linear/clp_model.h"
#include "platform/persa/linear/decomposition.h"
#include "platform/persa/linear/survival.h"
#include "platform/persa/lists/extension.h"
#include "platform/persa/lists/linearisation.h"
#include "platform/persa/model/memory_reserve.h"
#include "platform/persa/model/registry.h"
#include "platform/persa/model/solvers.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace persa;

namespace {

void logProblem(MODEL& model) {
  const PROBLEM& problem = model.problem;
  // The kind is used as an index, so this order must be that of its values.
  constexpr const char* KINDS[] = {"linear", "quadratic", "nonlinear"};
  writeLog(model, "Solving a " + std::string(KINDS[problem.kind()]) + " model: " +
                      std::to_string(problem.rows()) + " rows, " + std::to_string(problem.columns()) +
                      " columns, " + std::to_string(problem.byColumn.value.size()) + " linear coefficients");
}

// These statuses come with a point whose objective counts as the best found; for others, run
// reports INFINITE as the best.
bool isSolution(const RESULT& result) {
  return result.status == STATUS_OPTIMAL || result.status == STATUS_LOCALOPT ||
         result.status == STATUS_FEASIBLE;
}

// Runs a solver on the model and keeps what it found.
template <class SOLVER>
int run(int handle, int* status, int timeLimit, SOLVER solver,
        std::vector<std::vector<double>> exclude = {}) {
  return changing(handle, [&](MODEL& model) -> int {
    // This comes before the checks, so even a refused solve replaces the list. Solves that pass no
    // points empty it, and a search for the next best solution then starts afresh.
    model.foundPoints = std::move(exclude);
    if (model.result.status == STATUS_NOTLOADED) return ERR_NORESULT;
    // Only the stochastic solve, known by its time limit, can give the parameters values.
    if (model.problem.parameters && timeLimit != PAR_STOCTIMELIMIT) return ERR_NOTNOW; // they have no values
    WORKING working(model, model.parameters.whole(timeLimit));
    MEMORYRESERVE reserve(model);
    // The solver for mixed models is the same for local and global solves; this flag is what tells
    // it which is wanted.
    model.global = timeLimit == PAR_GOPTIMELIMIT;
    model.progress = PROGRESS();
    logProblem(model);
    // The solver fills a result of its own, so the model keeps the previous one, and can still use
    // it, until the solve is over.
    RESULT result;
    result.status = STATUS_UNKNOWN;
    int error = 0;
    // If the solve is stopped before it begins, the code goes on with an unknown status, so that
    // the old result doesn't pass for that of this solve.
    if (mustStop(model, 0, true))
      error = model.stopCode;
    else if (!survives(model, [&] { error = solver(model, result); }))
      giveUp(model.problem, result);
    model.global = false;
    // This must come before the result is stored, as callers see the stored one.
    restoreBends(model, result);
    model.result = std::move(result);
    // The prices with fixed integers belong to the previous point. If they stayed,
    // QSgetDualMIPsolution would return them for the new one.
    model.fixedResult.reset();
    PROGRESS& progress = model.progress;
    progress.infeasibility = model.result.infeasibility;
    progress.objective = model.result.objective;
    progress.best = isSolution(model.result) ? model.result.objective : INFINITE;
    // Without a bound the weakest one is given: -INFINITE with sense 1, and INFINITE with sense
    // -1.
    progress.bound = model.result.hasBound ? model.result.bound : -model.problem.sense * INFINITE;
    progress.iterations =
        model.result.simplexIterations + model.result.barrierIterations + model.result.nonlinearIterations;
    progress.status = model.result.status;
    progress.steps = model.result.steps;
    progress.open = model.result.open;
    // This reports the final numbers, set just above. Its answer is ignored, as there is nothing
    // left to stop.
    mustStop(model, 0, true);
    logProgress(model);
    writeLog(model, "Status " + std::to_string(model.result.status));
    if (status) *status = model.result.status;
    return error;
  });
}

} // namespace

int QSoptimize(int handle, int method, int* status) {
  if (method < 0 || method > 3) return ERR_VALUE;
  // A linear model is first split into blocks, each of which goes to the linear solver with the
  // chosen method. Other models ignore the method, and have their integer requirements dropped
  // before the solve.
  return run(handle, status, PAR_TIMELIMIT, [&](MODEL& model, RESULT& result) {
    const PROBLEM& problem = model.problem;
    if (problem.kind() == LINEAR)
      return solveByBlocks(model, problem, result, [&](const PROBLEM& part, RESULT& found) {
        return solveLinear(model, part, method, found);
      });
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
    // A point can be excluded this way only if the integers are 0 or 1, so wider bounds on an
    // integer column are refused.
    for (int j = 0; j < problem.columns(); ++j)
      if (problem.isInteger(j) && (problem.lower[j] < 0 || problem.upper[j] > 1)) return ERR_NOTNOW;
    // The points add up over the calls: after a solve that found A, the first call excludes A and
    // finds B, and the second excludes A and B. The list is taken out here and put back by run.
    std::vector<std::vector<double>> points = std::move(model.foundPoints);
    if (model.result.hasPoint) points.push_back(model.result.x);
    return run(handle, status, PAR_MIPTIMELIMIT, solveMixed, points);
  });
}

int QSsolveGOP(int handle, int* status) {
  return run(handle, status, PAR_GOPTIMELIMIT, solveMixed);
}

int QSsolveSP(int handle, int* status) {
  return run(handle, status, PAR_STOCTIMELIMIT, solveStochastic);
}

int QSgetDualMIPsolution(int handle, double* x, double* dual, double* reducedCost, double* slack,
                         int* status) {
  return changing(handle, [&](MODEL& model) -> int {
    if (!model.result.hasPoint || model.problem.parameters) return ERR_NORESULT;
    // If the solve gave no duals, the model is solved again with its integers fixed. That result
    // is kept, so later calls, until the next solve, only copy it.
    if (!model.result.hasDuals && !model.fixedResult) {
      // The time for this is what the solve has left, or a little more: an answer needs its prices.
      const CLOCK::time_point end = model.deadline;
      // A tenth of the whole time of the solve: 10 seconds if it had 100. Both times are read
      // before WORKING starts, since it is for new work on the same model.
      const CLOCK::duration least = (end - model.began) / 10;
      WORKING working(model, -1);
      model.deadline = std::max(end, model.began + least);
      auto fixed = std::make_shared<RESULT>();
      int error = mustStop(model, 22, true) ? model.stopCode : solveFixed(model, *fixed);
      mustStop(model, 23, true);
      // A failed attempt isn't kept, so the next call tries again.
      if (error) return error;
      model.fixedResult = fixed;
    }
    const RESULT& fixed = model.result.hasDuals ? model.result : *model.fixedResult;
    // The status is given before the duals are checked, so a caller without an answer still learns
    // how that solve ended.
    if (status) *status = fixed.status;
    if (!fixed.hasDuals) return ERR_NORESULT;
    copyOut(fixed.x, x);
    copyOut(fixed.dual, dual);
    copyOut(fixed.reducedCost, reducedCost);
    copyOut(fixed.slack, slack);
    return 0;
  });
}
