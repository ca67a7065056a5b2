// Linear programs with integers, solved by Cbc.
#include "platform/persa/clp_model.h"

#include <CbcEventHandler.hpp>
#include <CbcModel.hpp>
#include <CbcStrategy.hpp>
#include <CbcTree.hpp>
#include <OsiClpSolverInterface.hpp>

#include <algorithm>
#include <cmath>

namespace persa {

namespace {

// Tells the model's callbacks how the search goes, and ends it when they say so or the gap is small enough.
class SEARCHWATCHER : public CbcEventHandler {
public:
  SEARCHWATCHER(MODEL& model, const PROBLEM& problem, bool& closeEnough)
      : watched(&model), problem(&problem), closeEnough(&closeEnough) {}
  CbcEventHandler* clone() const override { return new SEARCHWATCHER(*this); }

  CbcAction event(CbcEvent) override {
    const CbcModel& search = *getModel();
    PROGRESS& progress = watched->progress;
    // Clones search small parts of the tree; their figures are not the model's.
    if (!search.parentModel()) {
      progress.steps = search.getNodeCount();
      progress.open = search.tree() ? search.tree()->size() : 0;
      progress.iterations = search.getIterationCount();
      progress.bound = problem->sense * search.getBestPossibleObjValue();
      if (search.bestSolution()) {
        double best = search.getObjValue();
        progress.objective = progress.best = problem->sense * best;
        progress.infeasibility = 0;
        progress.status = STATUS_FEASIBLE;
        const PARAMETERS& parameters = watched->parameters;
        if (CLOCK::now() - watched->began > std::chrono::seconds(parameters.whole(PAR_RELGAPTIME)) &&
            best - search.getBestPossibleObjValue() <= parameters[PAR_RELGAP] * std::abs(best))
          *closeEnough = true;
      }
    }
    return mustStop(*watched, 0) || *closeEnough ? stop : noAction;
  }

private:
  MODEL* watched;
  const PROBLEM* problem;
  bool* closeEnough;
};

// A search ends at once when the continuous model is unbounded. With any feasible point the integer one is
// too.
int statusOfUnbounded(MODEL& model, PROBLEM problem) {
  std::fill(problem.cost.begin(), problem.cost.end(), 0);
  RESULT result;
  solveLinearInteger(model, problem, result);
  return result.status == STATUS_OPTIMAL ? int(STATUS_UNBOUNDED) : result.status;
}

} // namespace

int solveLinearInteger(MODEL& model, const PROBLEM& problem, RESULT& result) {
  const PARAMETERS& parameters = model.parameters;
  OsiClpSolverInterface solver;
  solver.setHintParam(OsiDoReducePrint, true, OsiHintTry);
  loadClp(*solver.getModelPtr(), problem);
  prepareClp(*solver.getModelPtr(), model);
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.isInteger(j)) solver.setInteger(j);

  CbcModel search(solver);
  search.setLogLevel(0);
  search.solver()->messageHandler()->setLogLevel(0);
  bool closeEnough = false;
  SEARCHWATCHER watcher(model, problem, closeEnough);
  search.passInEventHandler(&watcher);
  search.setIntegerTolerance(std::max(1e-12, parameters[PAR_INTTOL]));
  search.setAllowableGap(std::max(1e-10, parameters[PAR_ABSGAP]));
  if (parameters.whole(PAR_USEHURDLE)) search.setCutoff(problem.sense * parameters[PAR_HURDLE]);
  CbcStrategyDefault strategy(1, 5, 0, 0);
  if (parameters.whole(PAR_PRESOLVE)) strategy.setupPreProcessing(1);
  search.setStrategy(strategy);
  search.branchAndBound();

  result.simplexIterations = search.getIterationCount();
  result.steps = search.getNodeCount();
  bool finished = search.status() == 0 || closeEnough;
  if (!finished && !model.stopCode) model.stopCode = ERR_ITERLIMIT;
  if (const double* x = search.bestSolution()) {
    result.x.assign(x, x + problem.columns());
    for (int j = 0; j < problem.columns(); ++j)
      if (problem.isInteger(j) && std::abs(x[j] - std::round(x[j])) < 1e-9)
        result.x[j] = std::round(x[j]) + 0.0;
    measurePoint(problem, result);
    result.hasPoint = true;
    result.status = finished && !model.stopCode ? STATUS_OPTIMAL : STATUS_FEASIBLE;
    result.bound =
        finished && !closeEnough ? result.objective : problem.sense * search.getBestPossibleObjValue();
    result.hasBound = std::abs(result.bound) < INFINITE;
  } else if (model.stopCode) {
    result.status = STATUS_UNKNOWN;
  } else if (search.isContinuousUnbounded()) {
    result.status = statusOfUnbounded(model, problem);
  } else {
    result.status = search.isProvenInfeasible() ? STATUS_INFEASIBLE : STATUS_NUMERR;
  }
  return model.stopCode;
}

} // namespace persa
