// Linear programs with integers, solved by Cbc.
#include "platform/persa/clp_model.h"

#include <CbcEventHandler.hpp>
#include <CbcModel.hpp>
#include <CbcStrategy.hpp>
#include <CbcTree.hpp>
#include <CglPreProcess.hpp>
#include <OsiClpSolverInterface.hpp>

#include <algorithm>
#include <cmath>
#include <memory>

namespace persa {

namespace {

// The problem that Cbc gets: the model's own, or what its presolve left of it.
struct REDUCTION {
  OsiClpSolverInterface original;
  CglPreProcess process;
  OsiSolverInterface* reduced = &original;

  // A solution of the reduced problem as one of the original; the next call overwrites it.
  const double* restored(const double* solution, bool last) {
    if (reduced == &original) return solution;
    std::unique_ptr<OsiSolverInterface> copy(reduced->clone());
    for (int j = 0; j < copy->getNumCols(); ++j)
      if (copy->isInteger(j)) copy->setColBounds(j, std::round(solution[j]), std::round(solution[j]));
    copy->resolve();
    process.postProcess(*copy, last ? 2 : 0);
    return original.getColSolution();
  }
};

// Tells the model's callbacks how the search goes, and ends it when they say so or the gap is small enough.
class SEARCHWATCHER : public CbcEventHandler {
public:
  SEARCHWATCHER(MODEL& model, const PROBLEM& problem, REDUCTION& reduction, bool& closeEnough)
      : watched(&model), problem(&problem), reduction(&reduction), closeEnough(&closeEnough) {}
  CbcEventHandler* clone() const override { return new SEARCHWATCHER(*this); }

  CbcAction event(CbcEvent event) override {
    const CbcModel& search = *getModel();
    // Small parts of the tree are searched by models of their own, whose figures say nothing.
    if (!search.parentModel()) {
      takeFigures(search);
      if ((event == solution || event == heuristicSolution) && search.bestSolution() &&
          watched->newMipSolution)
        reportSolution(*watched, watched->progress.best, reduction->restored(search.bestSolution(), false));
    }
    return mustStop(*watched, 0) || *closeEnough ? stop : noAction;
  }

private:
  void takeFigures(const CbcModel& search) {
    PROGRESS& progress = watched->progress;
    progress.steps = search.getNodeCount();
    progress.open = search.tree() ? search.tree()->size() : 0;
    progress.iterations = search.getIterationCount();
    progress.bound = problem->sense * search.getBestPossibleObjValue();
    if (!search.bestSolution()) return;
    double best = search.getObjValue();
    progress.objective = progress.best = problem->sense * best;
    progress.infeasibility = 0;
    progress.status = STATUS_FEASIBLE;
    const PARAMETERS& parameters = watched->parameters;
    if (CLOCK::now() - watched->began > std::chrono::seconds(parameters.whole(PAR_RELGAPTIME)) &&
        best - search.getBestPossibleObjValue() <= parameters[PAR_RELGAP] * std::abs(best))
      *closeEnough = true;
  }

  MODEL* watched;
  const PROBLEM* problem;
  REDUCTION* reduction;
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
  if (isAnswered(problem, result)) return 0;
  const PARAMETERS& parameters = model.parameters;
  REDUCTION reduction;
  OsiClpSolverInterface& solver = reduction.original;
  ClpSimplex& clp = *solver.getModelPtr();
  loadClp(clp, problem);
  prepareClp(clp, model);
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.isInteger(j)) solver.setInteger(j);
  solver.messageHandler()->setLogLevel(0);

  result.status = runClp(clp, model, parameters.whole(PAR_COLDMETHOD));
  result.simplexIterations = clp.numberIterations();
  if (result.status == STATUS_UNBOUNDED) result.status = statusOfUnbounded(model, problem);
  if (result.status != STATUS_OPTIMAL) {
    if (result.status == STATUS_FEASIBLE) result.status = STATUS_UNKNOWN; // but for the integers
    return model.stopCode;
  }

  // Only the presolve: the probing of Cbc's own preprocessing cuts off optimal solutions of some models, and
  // the one that its strategy object can do returns fractional ones. The presolve may not reason with the
  // costs of integers either: it fixes some at the wrong bound.
  if (parameters.whole(PAR_PRESOLVE)) {
    constexpr int COSTSOFFINTEGERS = 4096;
    reduction.process.messageHandler()->setLogLevel(0);
    reduction.reduced = reduction.process.preProcessNonDefault(solver, 0, 5, COSTSOFFINTEGERS);
    if (!reduction.reduced) {
      result.status = model.stopCode ? STATUS_UNKNOWN : STATUS_INFEASIBLE;
      return model.stopCode;
    }
    reduction.reduced->resolve();
  }

  CbcModel search(*reduction.reduced);
  search.setLogLevel(0);
  bool closeEnough = false;
  SEARCHWATCHER watcher(model, problem, reduction, closeEnough);
  search.passInEventHandler(&watcher);
  search.setIntegerTolerance(std::max(1e-12, parameters[PAR_INTTOL]));
  search.setAllowableGap(std::max(1e-10, parameters[PAR_ABSGAP]));
  if (parameters.whole(PAR_USEHURDLE)) search.setCutoff(problem.sense * parameters[PAR_HURDLE]);
  CbcStrategyDefault strategy(1, 5, 0, 0);
  search.setStrategy(strategy);
  search.branchAndBound();

  result.simplexIterations += search.getIterationCount();
  result.steps = search.getNodeCount();
  bool finished = search.status() == 0 || closeEnough;
  if (!finished && !model.stopCode) model.stopCode = ERR_ITERLIMIT;
  if (search.bestSolution()) {
    const double* x = reduction.restored(search.bestSolution(), true);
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
  } else {
    result.status = search.isProvenInfeasible() ? STATUS_INFEASIBLE : STATUS_NUMERR;
  }
  return model.stopCode;
}

} // namespace persa
