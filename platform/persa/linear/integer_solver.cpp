// Linear programs with integers, solved by Cbc.
//
// Cbc is fast and sometimes wrong: presolved models come back with points that the model doesn't allow, and
// tolerances let integers be a little fractional where a large coefficient makes much of little. So what it
// finds counts only when Clp comes to the same value with the integers fixed. If not, the search is repeated
// without Cbc's preprocessing, and then by Clp alone.
#include "platform/persa/linear/clp_model.h"
#include "platform/persa/linear/integer_tree.h"
#include "platform/persa/linear/plain_search.h"
#include "platform/persa/lists/extension.h"
#include "platform/persa/model/row_check.h"

#include <CbcEventHandler.hpp>
#include <CbcModel.hpp>
#include <CbcSOS.hpp>
#include <CbcTree.hpp>
#include <CglPreProcess.hpp>
#include <CglProbing.hpp>
#include <OsiClpSolverInterface.hpp>

#include <algorithm>
#include <cmath>
#include <memory>
#include <numeric>

namespace persa {

namespace {

// Lets the model's callback stop Clp wherever it runs: copies of a solver keep their handler.
class STOPPER : public ClpEventHandler {
public:
  explicit STOPPER(MODEL& model, bool isPatient = false) : watched(&model), isPatient(isPatient) {}
  ClpEventHandler* clone() const override { return new STOPPER(*this); }

  // -1 goes on, 0 stops.
  int event(Event event) override {
    // Clp would keep to what it has seen of the columns at the start, and end the process when it is no
    // longer so.
    constexpr int NONEISFREE = 8;
    if (event == endOfFactorization && model_)
      model_->setMoreSpecialOptions(model_->moreSpecialOptions() & ~NONEISFREE);
    const bool canStop = event == endOfIteration || event == endOfFactorization || event == endOfValuesPass;
    return mustStop(*watched, 0) && canStop && !isPatient ? 0 : -1;
  }

private:
  MODEL* watched;
  bool isPatient; // short last steps are whole also when the search was stopped
};

// Clp, as Cbc calls it, without what ends the process.
class CLPSOLVER : public OsiClpSolverInterface {
public:
  OsiSolverInterface* clone(bool = true) const override { return new CLPSOLVER(*this); }
  // Cgl fixes columns at infinity when it restores a point with huge values. Any other value shows as well
  // that the point is of no use.
  void initialSolve() override {
    for (int j = 0; j < getNumCols(); ++j)
      if (getColUpper()[j] <= -INFINITE || getColLower()[j] >= INFINITE) setColBounds(j, 0, 0);
    OsiClpSolverInterface::initialSolve();
  }
  // Clp leaves out what is fixed before it solves. It marks rows of two or more columns with a 2 for that,
  // and in tiny models takes this for a place beyond their end.
  void resolve() override {
    constexpr unsigned KEEPWHOLE = 2048;
    if (std::max(getNumRows(), getNumCols()) <= 2) setSpecialOptions(specialOptions() | KEEPWHOLE);
    OsiClpSolverInterface::resolve();
  }
};

// Continuous columns with costs that are whole in some optimal point whenever the integers are, because all
// rows that lead to them state differences of two such columns in whole numbers. With them the search knows
// the steps that the objective goes in. Empty unless all columns with costs are of this kind or integers.
std::vector<int> wholeByNature(const PROBLEM& problem) {
  const int columns = problem.columns();
  std::vector<int> group(columns); // by column: another one of its group, itself in the group's last
  std::iota(group.begin(), group.end(), 0);
  auto last = [&](int j) {
    while (group[j] != j) j = group[j] = group[group[j]];
    return j;
  };
  std::vector<bool> isBroken(columns);
  auto isMultiple = [](double value, double unit) {
    return std::abs(value) >= INFINITE || std::abs(std::remainder(value, unit)) <= 1e-12 * unit;
  };
  const MATRIX& rows = problem.byRow;
  for (int i = 0; i < problem.rows(); ++i) {
    int one = -1, other = -1, count = 0;
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k)
      if (!problem.isInteger(rows.index[k])) other = one, one = k, ++count;
    if (count == 0 || problem.rowType[i] == 'N') continue;
    const double unit = std::abs(rows.value[one]);
    bool isDifference = count == 1 || (count == 2 && rows.value[one] == -rows.value[other]);
    isDifference = isDifference && isMultiple(problem.rhs[i], unit);
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) {
      if (!isMultiple(rows.value[k], unit)) isDifference = false;
      if (!problem.isInteger(rows.index[k])) group[last(rows.index[k])] = last(rows.index[one]);
    }
    if (!isDifference) isBroken[rows.index[one]] = true;
  }
  for (int j = 0; j < columns; ++j) {
    if (problem.isInteger(j)) continue;
    if (isBroken[j] || !isMultiple(problem.lower[j], 1) || !isMultiple(problem.upper[j], 1))
      isBroken[last(j)] = true;
  }
  std::vector<int> found;
  for (int j = 0; j < columns; ++j) {
    if (problem.isInteger(j) || problem.cost[j] == 0) continue;
    if (isBroken[last(j)]) return {};
    found.push_back(j);
  }
  return found;
}

// Where a 0/1 column only switches a row off, its coefficient need not be larger than what the rest of the
// row can reach. A much larger one would drown the rest in rounding errors.
void shrinkBigM(ClpSimplex& clp, const PROBLEM& problem) {
  constexpr double BIG = 1e4, MUCH = 10;
  const MATRIX& rows = problem.byRow;
  if (std::none_of(rows.value.begin(), rows.value.end(), [](double a) { return std::abs(a) >= BIG; })) return;
  LARGELIST<double> lower = problem.lower, upper = problem.upper;
  impliedBounds(problem, lower, upper);
  auto isSwitch = [&](int j) {
    return problem.isInteger(j) && problem.lower[j] == 0 && problem.upper[j] == 1;
  };
  for (int i = 0; i < problem.rows(); ++i) {
    if (problem.rowType[i] != 'L' && problem.rowType[i] != 'G') continue;
    const double sign = problem.rowType[i] == 'L' ? 1 : -1; // the sum is at most rhs
    double rhs = sign * problem.rhs[i], highest = 0;
    int big = -1, count = 0;
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) {
      const double a = sign * rows.value[k], end = a > 0 ? upper[rows.index[k]] : lower[rows.index[k]];
      if (std::abs(a) >= BIG && isSwitch(rows.index[k]))
        big = k, ++count;
      else
        highest += std::abs(end) >= INFINITE ? INFINITE : a * end;
    }
    if (count != 1 || highest >= INFINITE) continue;
    // Where the column is 0 (a > 0) or 1, the row says nothing, and need not say it so loudly.
    const double a = sign * rows.value[big], room = a > 0 ? rhs - highest : rhs - a - highest;
    const double smaller = a > 0 ? a - room : a + room;
    if (room <= 0 || smaller * a <= 0 || std::abs(smaller) * MUCH > std::abs(a)) continue;
    clp.modifyCoefficient(i, rows.index[big], sign * smaller);
    if (a > 0) rhs = highest;
    if (sign > 0)
      clp.setRowUpper(i, rhs);
    else
      clp.setRowLower(i, -rhs);
  }
}

struct INCUMBENT {
  std::vector<double> x;   // empty: none
  double value = INFINITE; // of a minimum
};

// What the search works on: the whole problem, or what Cbc's preprocessing has left of it.
class REDUCTION {
public:
  REDUCTION(MODEL& model, const PROBLEM& original, const CLPSOLVER& relaxation)
      : model(model), original(original), whole(relaxation) {}

  // False: there is no feasible point, or the work was stopped. Sets would come before the caller's
  // priorities.
  bool preprocess();

  OsiSolverInterface& problem() { return reduced ? *reduced : whole; }
  int originalColumn(int column) const { return reduced ? columns[column] : column; }
  void describe(CbcModel& tree);
  std::vector<double> restored(const double* point);

private:
  MODEL& model;
  const PROBLEM& original;
  CLPSOLVER whole;
  CglPreProcess process;
  OsiSolverInterface* reduced = nullptr; // owned by `process`
  std::vector<int> columns;              // the original one of each
};

bool REDUCTION::preprocess() {
  CglProbing probing;
  probing.setUsingObjective(1);
  probing.setMaxPass(3);
  probing.setMaxProbeRoot(whole.getNumCols());
  probing.setMaxElements(100);
  probing.setMaxLookRoot(50);
  // With its other kind of cuts at the same time it cuts off optimal points.
  constexpr int STRONGERROWS = 2;
  probing.setRowCuts(STRONGERROWS);
  process.messageHandler()->setLogLevel(0);
  process.addCutGenerator(&probing);
  // The presolve's dual step would also act on integers, and cut off optimal solutions.
  constexpr int PASSES = 10, SPAREINTEGERS = 4096, USUAL = 6;
  const int findSets = original.priority.empty() && !model.parameters.whole(PAR_BINARIESFIRST) ? 2 : 0;
  whole.setHintParam(OsiDoInBranchAndCut, true, OsiHintDo);
  reduced = process.preProcessNonDefault(whole, findSets, PASSES, SPAREINTEGERS + USUAL);
  whole.setHintParam(OsiDoInBranchAndCut, false, OsiHintDo);
  if (!reduced || model.stopCode) return false;
  reduced->setHintParam(OsiDoInBranchAndCut, false, OsiHintDo);
  columns.assign(process.originalColumns(), process.originalColumns() + reduced->getNumCols());
  return true;
}

// Tells the search which columns need no branches to be whole, and the sets that the preprocessing has found.
void REDUCTION::describe(CbcModel& tree) {
  for (int j = 0; j < problem().getNumCols(); ++j) {
    const int column = originalColumn(j);
    if (problem().isInteger(j) && (column >= original.columns() || !original.isInteger(column)))
      tree.setOptionalInteger(j);
  }
  if (!reduced || !process.numberSOS()) return;
  std::vector<CbcSOS> sets;
  std::vector<OsiObject*> objects;
  const int* start = process.startSOS();
  for (int i = 0; i < process.numberSOS(); ++i) {
    sets.emplace_back(&tree, start[i + 1] - start[i], process.whichSOS() + start[i],
                      process.weightSOS() + start[i], i, process.typeSOS()[i]);
    sets.back().setPriority(10); // before the single integers
  }
  for (CbcSOS& set : sets) objects.push_back(&set);
  tree.addObjects(int(objects.size()), objects.data());
}

// A point of the reduced problem as one of the whole.
std::vector<double> REDUCTION::restored(const double* point) {
  if (!reduced) return {point, point + whole.getNumCols()};
  std::unique_ptr<OsiSolverInterface> fixed(reduced->clone());
  STOPPER patient(model, true);
  dynamic_cast<OsiClpSolverInterface&>(*fixed).getModelPtr()->passInEventHandler(&patient);
  for (int j = 0; j < fixed->getNumCols(); ++j)
    if (fixed->isInteger(j)) fixed->setColBounds(j, std::round(point[j]), std::round(point[j]));
  fixed->resolve();
  process.postProcess(*fixed, 0);
  const double* x = whole.getColSolution();
  return {x, x + whole.getNumCols()};
}

class SOLVER {
public:
  SOLVER(MODEL& model, const PROBLEM& problem, RESULT& result)
      : model(model), problem(problem), parameters(model.parameters), result(result) {}
  int run();
  // Called at every event of the search. False: it has to end.
  bool goesOn(const CbcModel& search);

private:
  enum ANSWER { PROVEN, NOTHING, WRONG };

  bool relax();
  bool limitFreeColumns(bool wanted);
  bool isAtLimits() const;
  bool isFree(int j) const {
    return problem.isInteger(j) && problem.lower[j] <= -INFINITE && problem.upper[j] >= INFINITE;
  }
  INCUMBENT complete(const std::vector<double>& x);
  bool missesRows(const std::vector<double>& x) const;
  bool improve(const INCUMBENT& found);
  bool searchPlainly(double mostIterations);
  ANSWER search(bool preprocess);
  ANSWER judge(const CbcModel& tree);
  int priority(const CbcModel& tree, int integer) const;
  void takeFigures(const CbcModel& search);
  void report();
  void conclude(bool isProven);
  double integerTolerance() const;
  double gap() const { return std::max(1e-10, parameters[PAR_ABSGAP]); }

  MODEL& model;
  const PROBLEM& problem;
  const PARAMETERS& parameters;
  RESULT& result;
  CLPSOLVER relaxation; // solved
  std::unique_ptr<REDUCTION> reduction;
  INCUMBENT best;                              // all its integers are whole, and Clp agrees
  double bound = -INFINITE, hurdle = INFINITE; // of a minimum
  double cutoff = INFINITE;                    // the search looks for something better
  std::vector<double> latest;                  // best point of the reduced problem that the search told of
  double latestValue = INFINITE, reported = INFINITE;
  CLOCK::time_point nextReport;
  bool closeEnough = false;
};

// Tells the solver how the search goes.
class SEARCHWATCHER : public CbcEventHandler {
public:
  explicit SEARCHWATCHER(SOLVER& solver) : solver(&solver) {}
  CbcEventHandler* clone() const override { return new SEARCHWATCHER(*this); }
  CbcAction event(CbcEvent) override { return solver->goesOn(*getModel()) ? noAction : stop; }

private:
  SOLVER* solver;
};

// A search would end at once when the continuous model is unbounded. With any feasible point the integer one
// is too.
int statusOfUnbounded(MODEL& model, PROBLEM problem) {
  if (std::all_of(problem.cost.begin(), problem.cost.end(), [](double cost) { return cost == 0; }))
    return STATUS_NUMERR; // nothing could grow
  std::fill(problem.cost.begin(), problem.cost.end(), 0);
  RESULT result;
  solveLinearInteger(model, problem, result);
  return result.status == STATUS_OPTIMAL ? int(STATUS_UNBOUNDED) : result.status;
}

// The problem without its integers. False: the result has its status.
bool SOLVER::relax() {
  ClpSimplex& clp = *relaxation.getModelPtr();
  loadClp(clp, problem);
  shrinkBigM(clp, problem);
  prepareClp(clp, model);
  relaxation.messageHandler()->setLogLevel(0);
  result.status = runClp(clp, model, parameters.whole(PAR_COLDMETHOD));
  result.simplexIterations = clp.numberIterations();
  if (result.status == STATUS_UNBOUNDED) result.status = statusOfUnbounded(model, problem);
  if (result.status != STATUS_OPTIMAL) {
    if (result.status == STATUS_FEASIBLE) result.status = STATUS_UNKNOWN;  // but for the integers
    if (result.status == STATUS_INFEASIBLE) readClp(clp, problem, result); // tells by how much
    return false;
  }
  bound = clp.objectiveValue();
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.isInteger(j)) relaxation.setInteger(j);
  for (int j : wholeByNature(problem)) relaxation.setInteger(j);
  relaxation.setCleanupScaling(1); // else points count that miss rows which scaling has made small
  STOPPER stopper(model);
  clp.passInEventHandler(&stopper);
  clp.setMaximumIterations(std::numeric_limits<int>::max()); // all counted together from now on
  clp.setPerturbation(50);
  return true;
}

// The point with its integers rounded, and the rest as good as it can be with them.
INCUMBENT SOLVER::complete(const std::vector<double>& x) {
  ClpSimplex clp(*relaxation.getModelPtr());
  STOPPER patient(model, true);
  clp.passInEventHandler(&patient);
  for (int j = 0; j < problem.columns(); ++j) {
    const double value = std::round(x[j]) + 0.0;
    if (!problem.isInteger(j) || std::isnan(value)) continue;
    if (value < problem.lower[j] || value > problem.upper[j]) return {};
    clp.setColumnBounds(j, value, value);
  }
  if (runClp(clp, model, 0) != STATUS_OPTIMAL) return {};
  INCUMBENT found{{clp.primalColumnSolution(), clp.primalColumnSolution() + problem.columns()},
                  clp.objectiveValue()};
  for (int j = 0; j < problem.columns(); ++j) {
    if (!problem.isInteger(j)) continue;
    const double value = std::round(found.x[j]) + 0.0;
    if (std::abs(found.x[j] - value) > 1e-9) return {}; // one that wasn't given
    found.x[j] = value;
  }
  return missesRows(found.x) ? INCUMBENT() : found;
}

// Clp scales rows, and may not notice.
bool SOLVER::missesRows(const std::vector<double>& x) const {
  const double tolerance = std::max(1e-6, parameters[PAR_FEASTOL]);
  const MATRIX& rows = problem.byRow;
  for (int i = 0; i < problem.rows(); ++i) {
    ROWVALUE row;
    row.add(-problem.rhs[i]);
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) row.add(rows.value[k] * x[rows.index[k]]);
    if (missed(problem.rowType[i], row) > tolerance) return true;
  }
  return false;
}

bool SOLVER::improve(const INCUMBENT& found) {
  if (found.x.empty() || found.value >= best.value || found.value > hurdle) return false;
  best = found;
  if (!model.stopCode) reportSolution(model, problem.sense * best.value, best.x.data());
  return true;
}

// Large coefficients make much of a small fraction: rounding it must not break a row.
double SOLVER::integerTolerance() const {
  double largest = 0;
  const CoinPackedMatrix& matrix = *relaxation.getMatrixByCol();
  for (int j = 0; j < problem.columns(); ++j) {
    if (!problem.isInteger(j)) continue;
    const CoinBigIndex begin = matrix.getVectorStarts()[j], end = begin + matrix.getVectorLengths()[j];
    for (CoinBigIndex k = begin; k < end; ++k) largest = std::max(largest, std::abs(matrix.getElements()[k]));
  }
  return std::clamp(std::max(1e-9, parameters[PAR_FEASTOL]) / largest, 1e-12,
                    std::max(1e-12, std::min(parameters[PAR_INTTOL], parameters[PAR_RELINTTOL])));
}

// Cbc calls some problems infeasible that have free integers; so these get bounds, far from where they are in
// the relaxation. False: there are none.
constexpr double FAR = 1e7;

bool SOLVER::limitFreeColumns(bool wanted) {
  bool found = false;
  for (int j = 0; j < problem.columns(); ++j) {
    if (!isFree(j)) continue;
    const double x = std::round(relaxation.getColSolution()[j]);
    relaxation.setColBounds(j, wanted ? x - FAR : -COIN_DBL_MAX, wanted ? x + FAR : COIN_DBL_MAX);
    found = true;
  }
  return found;
}

bool SOLVER::isAtLimits() const {
  for (size_t j = 0; j < best.x.size(); ++j)
    if (isFree(int(j)) && std::abs(best.x[j] - relaxation.getColSolution()[j]) > FAR / 2) return true;
  return false;
}

// Of one of the search's integers. Cbc takes the smallest first.
int SOLVER::priority(const CbcModel& tree, int integer) const {
  constexpr int USUAL = 1'000'000;
  const int j = tree.integerVariable()[integer], column = reduction->originalColumn(j);
  if (!problem.priority.empty())
    return column < problem.columns() ? USUAL - std::clamp(problem.priority[column], -900'000, 900'000)
                                      : USUAL;
  return tree.isBinary(j) ? USUAL - 1 : USUAL;
}

SOLVER::ANSWER SOLVER::search(bool preprocess) {
  reduction = std::make_unique<REDUCTION>(model, problem, relaxation);
  latest.clear();
  latestValue = reported = INFINITE;
  if (preprocess && !reduction->preprocess()) return NOTHING;
  CbcModel tree(reduction->problem());
  // Trying branches, Clp makes the same mistake with tiny models, but has no switch for it there.
  constexpr int TINY = 2;
  while (std::max(tree.getNumRows(), tree.getNumCols()) <= TINY)
    tree.solver()->addRow(CoinPackedVector(), -COIN_DBL_MAX, COIN_DBL_MAX);
  auto& solver = dynamic_cast<OsiClpSolverInterface&>(*tree.solver());
  tree.setLogLevel(0);
  solver.messageHandler()->setLogLevel(0);
  solver.getModelPtr()->setLogLevel(0);
  SEARCHWATCHER watcher(*this);
  tree.passInEventHandler(&watcher);
  tree.initialSolve();
  if (!solver.isProvenOptimal() || solver.getModelPtr()->tightenPrimalBounds() != 0) return NOTHING;
  solver.resolve();
  tree.setResolveAfterTakeOffCuts(false);
  reduction->describe(tree);
  setUpTree(tree, parameters);
  tree.setIntegerTolerance(integerTolerance());
  tree.setAllowableGap(gap());
  if (parameters[PAR_ABSGAP] > 0) tree.setCutoffIncrement(parameters[PAR_ABSGAP]);
  if (cutoff < INFINITE) tree.setCutoff(cutoff);
  if (!problem.priority.empty() || parameters.whole(PAR_BINARIESFIRST)) {
    tree.findIntegers(false);
    std::vector<int> priorities;
    for (int i = 0; i < tree.numberIntegers(); ++i) priorities.push_back(priority(tree, i));
    if (!priorities.empty()) tree.passInPriorities(priorities.data(), false);
  }
  tree.branchAndBound();
  return judge(tree);
}

SOLVER::ANSWER SOLVER::judge(const CbcModel& tree) {
  result.simplexIterations += tree.getIterationCount();
  result.steps += tree.getNodeCount();
  if (tree.status() != 0 && !closeEnough && !model.stopCode) model.stopCode = ERR_ITERLIMIT;
  constexpr double NOVALUE = 1e49;
  const bool hasPoint = tree.bestSolution() && tree.getObjValue() < NOVALUE;
  // A search that was stopped may have lost its point.
  if (!hasPoint && (latest.empty() || tree.status() == 0)) return NOTHING;
  const double claimed = hasPoint ? tree.getObjValue() : latestValue;
  const INCUMBENT found = complete(reduction->restored(hasPoint ? tree.bestSolution() : latest.data()));
  improve(found);
  const double difference = std::abs(found.value - claimed) / std::max(1.0, std::abs(claimed));
  return difference <= (closeEnough ? std::max(1e-6, parameters[PAR_RELGAP]) : 1e-6) ? PROVEN : WRONG;
}

bool SOLVER::goesOn(const CbcModel& search) {
  // Small parts of the tree are searched by models of their own, whose figures say nothing.
  if (!search.parentModel() && !model.stopCode && !closeEnough) {
    takeFigures(search);
    report();
  }
  return !mustStop(model, 0) && !closeEnough;
}

void SOLVER::takeFigures(const CbcModel& search) {
  PROGRESS& progress = model.progress;
  progress.steps = search.getNodeCount();
  progress.open = search.tree() ? search.tree()->size() : 0;
  progress.iterations = result.simplexIterations + search.getIterationCount();
  const double limit = parameters[PAR_MIPITERLIMIT];
  if (limit >= 0 && progress.iterations >= limit) model.stopCode = ERR_ITERLIMIT;
  if (search.bestSolution() && search.getObjValue() < latestValue) {
    latestValue = search.getObjValue();
    latest.assign(search.bestSolution(), search.bestSolution() + search.getNumCols());
  }
  const double value = std::min(best.value, latestValue);
  bound = std::max(bound, std::min(search.getBestPossibleObjValue(), value - gap()));
  progress.bound = problem.sense * bound;
  if (value >= INFINITE) return;
  progress.objective = progress.best = problem.sense * value;
  progress.infeasibility = 0;
  progress.status = STATUS_FEASIBLE;
  closeEnough = CLOCK::now() - model.began > std::chrono::seconds(parameters.whole(PAR_RELGAPTIME)) &&
                value - bound <= parameters[PAR_RELGAP] * std::abs(value);
}

// Restoring a point takes a while; no more than a small part of the time is spent on it.
void SOLVER::report() {
  const CLOCK::time_point start = CLOCK::now();
  if (!model.newMipSolution || latestValue >= reported || start < nextReport) return;
  reported = latestValue;
  improve(complete(reduction->restored(latest.data())));
  const CLOCK::time_point now = CLOCK::now();
  nextReport = now + 20 * (now - start);
}

void SOLVER::conclude(bool isProven) {
  const bool isStopped = model.stopCode != 0;
  result.status = isStopped || !isProven ? STATUS_UNKNOWN : STATUS_INFEASIBLE;
  if (!best.x.empty()) {
    result.x = best.x;
    measurePoint(problem, result);
    result.hasPoint = true;
    result.status = isStopped || !isProven ? STATUS_FEASIBLE : STATUS_OPTIMAL;
    if (result.status == STATUS_OPTIMAL && !closeEnough)
      bound = std::max(bound, best.value - parameters[PAR_ABSGAP]);
    bound = std::min(bound, best.value);
  } else {
    result.infeasibility = INFINITE; // nobody knows by how much
  }
  result.bound = problem.sense * bound;
  result.hasBound = std::abs(bound) < INFINITE && result.status != STATUS_INFEASIBLE;
}

int SOLVER::run() {
  if (isAnswered(problem, result) || !relax()) return model.stopCode;
  // Only points better than the hurdle count. Without costs none is better than another.
  const bool hasCosts =
      std::any_of(problem.cost.begin(), problem.cost.end(), [](double cost) { return cost != 0; });
  if (parameters.whole(PAR_USEHURDLE) && hasCosts) {
    hurdle = problem.sense * parameters[PAR_HURDLE];
    hurdle -= 1e-7 * std::max(1.0, std::abs(hurdle));
  }
  if (hurdle >= INFINITE) hurdle = INFINITE;
  if (bound >= hurdle) {
    result.status = STATUS_INFEASIBLE;
    return model.stopCode;
  }
  if (!model.mipStart.empty()) {
    std::vector<double> start(problem.columns(), NAN);
    std::copy_n(model.mipStart.begin(), std::min(start.size(), model.mipStart.size()), start.begin());
    improve(complete(start));
  }
  cutoff = std::min(hurdle, best.value);
  // Rounding often gives a point to keep in case of an early stop.
  const double* relaxed = relaxation.getColSolution();
  if (best.x.empty()) improve(complete({relaxed, relaxed + problem.columns()}));
  // No point is better than the relaxation, so one that is as good needs no search.
  bool isProven = best.value - bound <= std::max(gap(), 1e-9 * std::abs(bound));
  bool preprocess = parameters.whole(PAR_PRESOLVE), isLimited = limitFreeColumns(true), wasWrong = false;
  while (!isProven && !model.stopCode) {
    const double before = bound;
    ANSWER answer = search(preprocess);
    if (answer == NOTHING && (wasWrong || best.value < cutoff)) answer = WRONG;
    wasWrong = answer == WRONG;
    const bool isDoubtful = isLimited && (answer == NOTHING || isAtLimits());
    isProven = answer != WRONG && !isDoubtful;
    if (isProven || model.stopCode) break;
    bound = before;
    if (isDoubtful) {
      limitFreeColumns(false);
      isLimited = false;
    } else if (preprocess) {
      preprocess = false;
    } else {
      break;
    }
  }
  // Small coefficients may hide points from Cbc, or make it contradict itself.
  constexpr int SMALL = 1000;
  constexpr double FEW = 500, MANY = 50'000;
  if (isProven && !model.stopCode && !closeEnough && problem.rows() + problem.columns() <= SMALL) {
    const double claimed = best.value;
    isProven = searchPlainly(FEW) || best.value == claimed;
  }
  if (!isProven && !model.stopCode) isProven = searchPlainly(std::max(MANY, result.simplexIterations));
  conclude(isProven);
  return model.stopCode;
}

// False: it came to no end.
bool SOLVER::searchPlainly(double mostIterations) {
  limitFreeColumns(false);
  std::vector<int> integers;
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.isInteger(j)) integers.push_back(j);
  PLAINSEARCH plain(model, *relaxation.getModelPtr(), std::move(integers), integerTolerance());
  plain.cutoff = std::min(hurdle, best.value);
  if (plain.cutoff < INFINITE) // no more than Cbc's own tolerances
    plain.cutoff -= std::max(gap(), 1e-6 * std::max(1.0, std::abs(plain.cutoff)));
  plain.tryPoint = [&](const double* x) {
    const INCUMBENT found = complete({x, x + problem.columns()});
    improve(found);
    return found.value;
  };
  const bool isDone = plain.run(mostIterations);
  result.simplexIterations += plain.iterations;
  return isDone;
}

} // namespace

int solveLinearInteger(MODEL& model, const PROBLEM& problem, RESULT& result) {
  return SOLVER(model, problem, result).run();
}

} // namespace persa
