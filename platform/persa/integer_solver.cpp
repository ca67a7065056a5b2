// Linear programs with integers, solved by Cbc.
#include "platform/persa/clp_model.h"

#include <CbcCompareDepth.hpp>
#include <CbcCompareObjective.hpp>
#include <CbcCutGenerator.hpp>
#include <CbcEventHandler.hpp>
#include <CbcHeuristic.hpp>
#include <CbcModel.hpp>
#include <CbcStrategy.hpp>
#include <CbcTree.hpp>
#include <ClpPresolve.hpp>
#include <OsiClpSolverInterface.hpp>

#include <algorithm>
#include <cmath>
#include <memory>

namespace persa {

namespace {

// The problem that Cbc gets: the model's own, or what the presolve left of it. Cbc's own preprocessing is not
// for us: it cuts off optimal solutions of some models and returns wrong points of others.
class REDUCTION {
public:
  OsiClpSolverInterface original;

  // False: there is no feasible point.
  bool reduce(double tolerance) {
    constexpr int PASSES = 5;
    std::vector<char> isInteger(original.getNumCols());
    for (size_t j = 0; j < isInteger.size(); ++j) isInteger[j] = original.isInteger(int(j));
    ClpSimplex* clp = presolve.presolvedModel(*original.getModelPtr(), tolerance, true, PASSES, false, false,
                                              nullptr, isInteger.data());
    if (!clp) return false;
    smaller = std::make_unique<OsiClpSolverInterface>(clp, true);
    smaller->messageHandler()->setLogLevel(0);
    smaller->resolve();
    doubtInfeasible(*clp);
    smaller->setWarmStart(nullptr); // that is, to the basis found
    return true;
  }
  OsiSolverInterface& reduced() { return smaller ? *smaller : original; }

  // A solution of the reduced problem as one of the original; the next call overwrites it.
  const double* restored(const double* solution) {
    if (!smaller) return solution;
    // This last step has to be whole also when the search was stopped.
    ClpEventHandler patient;
    smaller->getModelPtr()->passInEventHandler(&patient);
    for (int j = 0; j < smaller->getNumCols(); ++j)
      if (smaller->isInteger(j)) smaller->setColBounds(j, std::round(solution[j]), std::round(solution[j]));
    smaller->resolve();
    presolve.postsolve(true);
    return original.getModelPtr()->primalColumnSolution();
  }

  // The column of the original that one of the reduced problem was.
  int originalColumn(int column) const { return smaller ? presolve.originalColumns()[column] : column; }

private:
  ClpPresolve presolve;
  std::unique_ptr<OsiClpSolverInterface> smaller;
};

// Whether a point that Cbc found is one of the whole problem.
bool isSolution(const PROBLEM& problem, const RESULT& result) {
  double size = 1;
  for (double value : result.x) size = std::max(size, std::abs(value));
  return result.infeasibility <= 1e-5 * size && result.integerInfeasibility <= 1e-4 * (1 + problem.columns());
}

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
        report(search.bestSolution());
    }
    return mustStop(*watched, 0) || *closeEnough ? stop : noAction;
  }

private:
  void report(const double* solution) {
    RESULT incumbent;
    const double* x = reduction->restored(solution);
    incumbent.x.assign(x, x + problem->columns());
    measurePoint(*problem, incumbent);
    if (isSolution(*problem, incumbent)) reportSolution(*watched, incumbent.objective, incumbent.x.data());
  }

  void takeFigures(const CbcModel& search) {
    PROGRESS& progress = watched->progress;
    progress.steps = search.getNodeCount();
    progress.open = search.tree() ? search.tree()->size() : 0;
    progress.iterations = search.getIterationCount();
    progress.bound = problem->sense * search.getBestPossibleObjValue();
    double limit = watched->parameters[PAR_MIPITERLIMIT];
    if (limit >= 0 && progress.iterations >= limit && !watched->stopCode) watched->stopCode = ERR_ITERLIMIT;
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

// Cbc's usual ways, but for what the caller has turned off.
class STRATEGY : public CbcStrategyDefault {
public:
  // The usual level of strong branching, 10, stands for Cbc's usual 5 columns.
  explicit STRATEGY(const PARAMETERS& parameters)
      : CbcStrategyDefault(1, (parameters.whole(PAR_STRONGBRANCH) + 1) / 2, 0, 0), parameters(parameters) {}
  CbcStrategy* clone() const override { return new STRATEGY(*this); }

  void setupCutGenerators(CbcModel& search) override {
    CbcStrategyDefault::setupCutGenerators(search);
    constexpr int NEVER = -100, ATROOT = -99;
    constexpr struct {
      const char* generator;
      int bit;
    } CUTS[] = {{"Clique", 2},   {"FlowCover", 4},    {"Knapsack", 64},
                {"Gomory", 256}, {"TwoMirCuts", 256}, {"MixedIntegerRounding2", 512}};
    for (int i = 0; i < search.numberCutGenerators(); ++i) {
      CbcCutGenerator& generator = *search.cutGenerator(i);
      std::string_view name = generator.cutGeneratorName();
      if (name == "Probing" && (!parameters.whole(PAR_PROBING) || misleadsProbing(*search.solver())))
        generator.setHowOften(NEVER);
      for (auto [cut, bit] : CUTS) {
        if (name != cut) continue;
        if (!(parameters.whole(PAR_TREECUTS) & bit)) generator.setHowOften(ATROOT);
        if (!(parameters.whole(PAR_ROOTCUTS) & bit)) generator.setHowOften(NEVER);
      }
    }
  }
  void setupHeuristics(CbcModel& search) override {
    if (parameters.whole(PAR_HEURISTICS)) CbcStrategyDefault::setupHeuristics(search);
  }

private:
  // With columns that have no lower bound it cuts off solutions, or even ends the process.
  static bool misleadsProbing(const OsiSolverInterface& solver) {
    const double *lower = solver.getColLower(), infinity = solver.getInfinity();
    return std::any_of(lower, lower + solver.getNumCols(), [&](double bound) { return bound <= -infinity; });
  }

  PARAMETERS parameters;
};

void setUpTree(CbcModel& tree, const PROBLEM& problem, const REDUCTION& reduction,
               const PARAMETERS& parameters) {
  tree.setLogLevel(0);
  tree.setIntegerTolerance(std::max(1e-12, parameters[PAR_INTTOL]));
  tree.setAllowableGap(std::max(1e-10, parameters[PAR_ABSGAP]));
  if (parameters.whole(PAR_USEHURDLE)) tree.setCutoff(problem.sense * parameters[PAR_HURDLE]);
  if (parameters[PAR_MIPITERLIMIT] >= 0)
    tree.setMaximumNumberIterations(int(std::min(parameters[PAR_MIPITERLIMIT], 2e9)));
  // Passes beyond Cbc's own number rarely find more; fewer are the caller's wish.
  if (int passes = parameters.whole(PAR_ROOTCUTPASSES);
      passes >= 0 && passes < tree.getMaximumCutPassesAtRoot())
    tree.setMaximumCutPassesAtRoot(passes);
  if (int passes = parameters.whole(PAR_TREECUTPASSES); passes >= 0 && passes < tree.getMaximumCutPasses())
    tree.setMaximumCutPasses(passes);
  if (int direction = parameters.whole(PAR_BRANCHING)) tree.setPreferredWay(direction == 1 ? 1 : -1);
  if (parameters.whole(PAR_NODECHOICE) == 1) {
    CbcCompareDepth depthFirst;
    tree.setNodeComparison(depthFirst);
  } else if (parameters.whole(PAR_NODECHOICE) == 3) {
    CbcCompareObjective bestBound;
    tree.setNodeComparison(bestBound);
  }
  STRATEGY strategy(parameters);
  tree.setStrategy(strategy);

  if (problem.priority.empty()) return;
  tree.findIntegers(false);
  std::vector<int> priorities;
  for (int i = 0; i < tree.numberIntegers(); ++i) // Cbc takes the smallest first
    priorities.push_back(
        1'000'000 -
        std::clamp(problem.priority[reduction.originalColumn(tree.integerVariable()[i])], -900'000, 900'000));
  if (!priorities.empty()) tree.passInPriorities(priorities.data(), false);
}

// Gives the search a starting point as its first incumbent, if its integers can be completed.
class GIVENSTART : public CbcHeuristic {
public:
  GIVENSTART(CbcModel& tree, std::vector<double> start) : CbcHeuristic(tree), start(std::move(start)) {
    setHeuristicName("given start");
  }
  CbcHeuristic* clone() const override { return new GIVENSTART(*this); }
  void resetModel(CbcModel*) override {}

  int solution(double& best, double* point) override {
    if (start.empty()) return 0;
    std::unique_ptr<OsiSolverInterface> fixed(model_->solver()->clone());
    const std::vector<double> wanted = std::move(start);
    start.clear();
    for (int j = 0; j < fixed->getNumCols(); ++j) {
      double value = std::round(wanted[j]);
      if (!fixed->isInteger(j) || std::isnan(value)) continue;
      if (value < fixed->getColLower()[j] || value > fixed->getColUpper()[j]) return 0;
      fixed->setColBounds(j, value, value);
    }
    fixed->resolve();
    if (!fixed->isProvenOptimal() || fixed->getObjValue() >= best) return 0;
    const double* x = fixed->getColSolution();
    for (int j = 0; j < fixed->getNumCols(); ++j)
      if (fixed->isInteger(j) && std::abs(x[j] - std::round(x[j])) > model_->getIntegerTolerance()) return 0;
    std::copy_n(x, fixed->getNumCols(), point);
    best = fixed->getObjValue();
    return 1;
  }

private:
  std::vector<double> start; // one a column of the reduced problem
};

// A search ends at once when the continuous model is unbounded. With any feasible point the integer one is
// too.
int statusOfUnbounded(MODEL& model, PROBLEM problem) {
  if (std::all_of(problem.cost.begin(), problem.cost.end(), [](double cost) { return cost == 0; }))
    return STATUS_NUMERR; // nothing could grow
  std::fill(problem.cost.begin(), problem.cost.end(), 0);
  RESULT result;
  solveLinearInteger(model, problem, result);
  return result.status == STATUS_OPTIMAL ? int(STATUS_UNBOUNDED) : result.status;
}

} // namespace

namespace {

int searchTree(MODEL& model, const PROBLEM& problem, bool wantsPresolve, RESULT& result) {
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

  if (wantsPresolve && !reduction.reduce(std::max(1e-12, parameters[PAR_FEASTOL]))) {
    result.status = model.stopCode ? STATUS_UNKNOWN : STATUS_INFEASIBLE;
    return model.stopCode;
  }
  CbcModel tree(reduction.reduced());
  setUpTree(tree, problem, reduction, parameters);
  bool closeEnough = false;
  SEARCHWATCHER watcher(model, problem, reduction, closeEnough);
  tree.passInEventHandler(&watcher);
  if (!model.mipStart.empty()) {
    std::vector<double> start(tree.getNumCols(), NAN);
    for (size_t j = 0; j < start.size(); ++j)
      if (size_t original = reduction.originalColumn(int(j)); original < model.mipStart.size())
        start[j] = model.mipStart[original];
    GIVENSTART heuristic(tree, std::move(start));
    tree.addHeuristic(&heuristic, nullptr, 0);
  }
  tree.branchAndBound();

  result.simplexIterations += tree.getIterationCount();
  result.steps = tree.getNodeCount();
  bool finished = tree.status() == 0 || closeEnough;
  if (!finished && !model.stopCode) model.stopCode = ERR_ITERLIMIT;
  if (tree.bestSolution()) {
    const double* x = reduction.restored(tree.bestSolution());
    result.x.assign(x, x + problem.columns());
    for (int j = 0; j < problem.columns(); ++j)
      if (problem.isInteger(j) && std::abs(x[j] - std::round(x[j])) < 1e-9)
        result.x[j] = std::round(x[j]) + 0.0;
    measurePoint(problem, result);
    // The presolve sometimes forgets that a column it took out is an integer.
    if (wantsPresolve && !model.stopCode && !isSolution(problem, result)) {
      result = RESULT();
      return searchTree(model, problem, false, result);
    }
    result.hasPoint = true;
    result.status = finished && !model.stopCode ? STATUS_OPTIMAL : STATUS_FEASIBLE;
    result.bound =
        finished && !closeEnough ? result.objective : problem.sense * tree.getBestPossibleObjValue();
    result.hasBound = std::abs(result.bound) < INFINITE;
  } else if (model.stopCode) {
    result.status = STATUS_UNKNOWN;
  } else {
    result.status = tree.isProvenInfeasible() ? STATUS_INFEASIBLE : STATUS_NUMERR;
  }
  return model.stopCode;
}

} // namespace

int solveLinearInteger(MODEL& model, const PROBLEM& problem, RESULT& result) {
  return searchTree(model, problem, model.parameters.whole(PAR_PRESOLVE), result);
}

} // namespace persa
