// Linear programs with integers, solved by Cbc.
//
// Cbc is fast and sometimes wrong: presolved models come back with points that the model doesn't allow, and
// tolerances let integers be a little fractional where a large coefficient makes much of little. So what it
// finds counts only when Clp comes to the same value with the integers fixed. If not, the search is repeated
// without Cbc's preprocessing, and then by Clp alone.
#include "platform/persa/linear/amount_units.h"
#include "platform/persa/linear/cbc_model.h"
#include "platform/persa/linear/clp_answers.h"
#include "platform/persa/linear/column_steps.h"
#include "platform/persa/linear/cost_limits.h"
#include "platform/persa/linear/endless_integers.h"
#include "platform/persa/linear/integer_tree.h"
#include "platform/persa/linear/joined_conflicts.h"
#include "platform/persa/linear/plain_search.h"
#include "platform/persa/linear/spread_costs.h"
#include "platform/persa/linear/survival.h"
#include "platform/persa/linear/whole_limits.h"
#include "platform/persa/model/memory_reserve.h"
#include "platform/persa/model/row_check.h"

#include <CbcEventHandler.hpp>
#include <CbcModel.hpp>
#include <CbcTree.hpp>

#include <algorithm>
#include <cmath>
#include <memory>
#include <optional>
#include <utility>

namespace persa {

namespace {

// The steps that the objective goes in where continuous columns have costs, else 0: Cbc finds them itself.
double stepOfObjective(const PROBLEM& problem) {
  const std::vector<double> steps = columnSteps(problem);
  bool hasContinuous = false;
  double step = 0;
  for (int j = 0; j < problem.columns(); ++j) {
    if (problem.cost[j] == 0) continue;
    if (!problem.isInteger(j) && steps[j] == 0) return 0;
    hasContinuous |= !problem.isInteger(j);
    step = commonDivisor(step, std::abs(problem.cost[j]) * (problem.isInteger(j) ? 1 : steps[j]));
  }
  return hasContinuous ? step : 0;
}

struct INCUMBENT {
  std::vector<double> x;   // empty: none
  double value = INFINITE; // of a minimum
};

// What is known after an attempt.
enum ANSWER { UNSEARCHED = 1, PROVEN = 2, DOUBTFUL = 4, WRONG = 8, NOTHING = 16 };

// By Cbc, with its preprocessing or limits for free integers, or by Clp alone, for a while.
enum MEANS { PREPROCESSED = 1, LIMITED = 2, PLAIN = 4, BRIEF = 8 };

struct ATTEMPT {
  int due; // after which answers
  int means;
};
constexpr ATTEMPT ATTEMPTS[] = {
    {UNSEARCHED, PREPROCESSED | LIMITED},
    {DOUBTFUL, PREPROCESSED},
    {UNSEARCHED | WRONG, LIMITED},
    {DOUBTFUL, 0},
    {PROVEN, PLAIN | BRIEF}, // small coefficients may hide points from Cbc, or make it contradict itself
    {UNSEARCHED | DOUBTFUL | WRONG, PLAIN},
};

class SOLVER {
public:
  SOLVER(MODEL& model, const PROBLEM& problem, RESULT& result, bool areEndless)
      : model(model), problem(problem), parameters(model.parameters), result(result), areEndless(areEndless),
        factor(costFactor(problem)) {}
  void run();
  // Called at every event of the search. False: it has to end.
  bool goesOn(const CbcModel& search);

private:
  bool relax();
  void setUnits(const PROBLEM& relaxed);
  void takeHurdle();
  void takeStart();
  // What Cbc searches.
  const PROBLEM& searched() const { return units ? *units->problem : problem; }
  CLPSOLVER& searchedRelaxation() { return units ? inUnits : relaxation; }
  std::vector<double> restored(const double* point);
  bool isDue(const ATTEMPT& attempt) const;
  ANSWER searchCombined(const PROBLEM& wanted);
  ANSWER searchEndless();
  ANSWER searched(int means);
  ANSWER searchFast(int means);
  ANSWER searchSlowly(int means);
  ANSWER search(bool preprocess);
  double leastGain() const;
  void setUp(CbcModel& tree);
  ANSWER judge(const CbcModel& tree);
  ANSWER searchPlainly(double mostIterations);
  INCUMBENT complete(const std::vector<double>& x);
  bool missesRows(const std::vector<double>& x) const;
  bool improve(const INCUMBENT& found);
  int priority(const CbcModel& tree, int integer) const;
  void takePlan(double value, const std::vector<double>& x);
  void takeFigures(const CbcModel& search);
  void report();
  void conclude();
  // No point is better than the relaxation, so one that is as good needs no search.
  bool isAtBound() const { return best.value - bound <= std::max(gap(), 1e-9 * std::abs(bound)); }
  double gap() const { return std::max(1e-10, std::abs(factor) * parameters[PAR_ABSGAP]); }
  // A value of what Clp minimises as one of the objective.
  double told(double value) const {
    return std::abs(value) < INFINITE ? value / factor : problem.sense * value;
  }

  MODEL& model;
  const PROBLEM& problem;
  const PARAMETERS& parameters;
  RESULT& result;
  const bool areEndless; // the integers, perhaps
  const double factor;
  CLPSOLVER relaxation;             // solved
  std::optional<AMOUNTUNITS> units; // other ones, if Cbc needs any,
  CLPSOLVER inUnits;                // and the relaxation in these
  std::unique_ptr<REDUCTION> reduction;
  ANSWER answer = UNSEARCHED;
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

void search(MODEL& model, const PROBLEM& problem, RESULT& result, bool areEndless);

// There may be endlessly many places to look for a point, so this has a limit.
RESULT searchBriefly(MODEL& model, const PROBLEM& problem, bool areEndless) {
  constexpr double ENOUGH = 20'000;
  const PARAMETERS asked = model.parameters;
  const bool isOurs = asked[PAR_MIPITERLIMIT] < 0 || asked[PAR_MIPITERLIMIT] > ENOUGH;
  if (isOurs) model.parameters.put(PAR_MIPITERLIMIT, ENOUGH);
  const QSnewSolution report =
      std::exchange(model.newMipSolution, nullptr); // what is found is none of its own
  RESULT result;
  search(model, problem, result, areEndless);
  model.newMipSolution = report;
  model.parameters = asked;
  if (isOurs && model.stopCode == ERR_ITERLIMIT) model.stopCode = 0;
  return result;
}

PROBLEM withoutCosts(PROBLEM problem) {
  std::fill(problem.cost.begin(), problem.cost.end(), 0);
  return problem;
}

// A search would end at once when the continuous model is unbounded. With any feasible point the integer one
// is too.
int statusOfUnbounded(MODEL& model, const PROBLEM& problem) {
  if (std::all_of(problem.cost.begin(), problem.cost.end(), [](double cost) { return cost == 0; }))
    return STATUS_NUMERR; // nothing could grow
  const RESULT found = searchBriefly(model, withoutCosts(problem), true);
  const bool isUnknown = found.status == STATUS_UNKNOWN && !model.stopCode;
  return found.hasPoint ? STATUS_UNBOUNDED : isUnknown ? STATUS_INFORUNB : found.status;
}

// The problem without its integers. False: the result has its status.
bool SOLVER::relax() {
  std::optional<PROBLEM> joined = withJoinedConflicts(problem, model.effort), limited;
  const PROBLEM* relaxed = joined ? &*joined : &problem;
  const WHOLELIMITS limits = wholeLimits(*relaxed, parameters[PAR_FEASTOL]);
  model.effort += limits.effort;
  if (!limits.found.empty()) relaxed = &limited.emplace(withLimits(*relaxed, limits.found));
  loadCbc(relaxation, *relaxed, model);
  if (limits.areClose) { // in a row made smaller they would be the same
    relaxation.setHintParam(OsiDoScale, false, OsiHintDo);
    relaxation.getModelPtr()->scaling(0);
  }
  const ClpSimplex& clp = *relaxation.getModelPtr();
  result.status = runClp(*relaxation.getModelPtr(), model, parameters.whole(PAR_COLDMETHOD));
  result.simplexIterations = model.progress.iterations = clp.numberIterations();
  if (result.status == STATUS_UNBOUNDED) result.status = statusOfUnbounded(model, problem);
  if (result.status != STATUS_OPTIMAL) {
    if (result.status == STATUS_FEASIBLE) result.status = STATUS_UNKNOWN;  // but for the integers
    if (result.status == STATUS_INFEASIBLE) readClp(clp, problem, result); // tells by how much
    return false;
  }
  if (!limits.areMet) {
    result.status = STATUS_INFEASIBLE;
    result.infeasibility = INFINITE; // nobody knows by how much
    return false;
  }
  bound = clp.objectiveValue();
  allowBranches(relaxation, problem, model);
  setUnits(*relaxed);
  return true;
}

void SOLVER::setUnits(const PROBLEM& relaxed) {
  units.emplace(relaxed, relaxation.getColSolution());
  if (!units->problem) return units.reset();
  loadCbc(inUnits, *units->problem, model);
  ClpSimplex &clp = *inUnits.getModelPtr(), &solved = *relaxation.getModelPtr();
  const double other = factor / costFactor(*units->problem); // costs are compared with the relaxation's
  for (int j = 0; j < clp.numberColumns(); ++j) clp.setObjectiveCoefficient(j, other * clp.objective()[j]);
  clp.setObjectiveOffset(other * clp.objectiveOffset());
  clp.createStatus();
  std::copy_n(solved.statusArray(), clp.numberRows() + clp.numberColumns(), clp.statusArray());
  if (!runNearby(clp) && runClp(clp, model, 0) != STATUS_OPTIMAL) return units.reset();
  allowBranches(inUnits, *units->problem, model);
}

// Only points better than the hurdle count. Without costs none is better than another.
void SOLVER::takeHurdle() {
  const bool hasCosts =
      std::any_of(problem.cost.begin(), problem.cost.end(), [](double cost) { return cost != 0; });
  if (!parameters.whole(PAR_USEHURDLE) || !hasCosts) return;
  hurdle = factor * parameters[PAR_HURDLE];
  hurdle = std::min(hurdle - 1e-7 * std::max(1.0, std::abs(hurdle)), INFINITE);
}

void SOLVER::takeStart() {
  const std::vector<double>& given = model.mipStart.empty() ? model.start : model.mipStart;
  std::vector<double> start(problem.columns(), NAN);
  bool isGiven = false;
  for (int j = 0; j < std::min(problem.columns(), int(given.size())); ++j) {
    if (!problem.isInteger(j) || given[j] == USUALSTART) continue;
    start[j] = given[j];
    isGiven |= !std::isnan(given[j]);
  }
  if (isGiven) improve(complete(start));
  cutoff = std::min(hurdle, best.value);
  // Rounding often gives a point to keep in case of an early stop.
  const double* relaxed = relaxation.getColSolution();
  if (best.x.empty()) improve(complete({relaxed, relaxed + problem.columns()}));
}

// The point with its integers rounded, and the rest as good as it can be with them.
INCUMBENT SOLVER::complete(const std::vector<double>& x) {
  ClpSimplex clp(*relaxation.getModelPtr());
  listenTo(clp, model, PATIENTLY);
  for (int j = 0; j < problem.columns(); ++j) {
    const double value = std::round(x[j]) + 0.0;
    if (!problem.isInteger(j) || std::isnan(value)) continue;
    if (value < problem.lower[j] || value > problem.upper[j]) return {};
    clp.setColumnBounds(j, value, value);
  }
  if (runClp(clp, model, 0) != STATUS_OPTIMAL) return {};
  INCUMBENT found{{clp.primalColumnSolution(), clp.primalColumnSolution() + problem.columns()},
                  clp.objectiveValue()};
  settleRest(problem, clp.statusArray(), found.x);
  for (int j = 0; j < problem.columns(); ++j) {
    if (!problem.isInteger(j)) continue;
    const double value = std::round(found.x[j]) + 0.0, change = value - found.x[j];
    if (std::abs(change) > 1e-9 * std::max(1.0, 1e-3 * std::abs(value))) return {}; // one that wasn't given
    found.x[j] = value;
    found.value += factor * problem.cost[j] * change;
  }
  if (missesRows(found.x)) { // what arithmetic leaves of 0 beside billions, times some coefficient
    double largest = 0;
    for (double x : found.x) largest = std::max(largest, std::abs(x));
    for (double& x : found.x)
      if (std::abs(x) <= ROUNDING * largest) x = 0;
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
  reportSolution(model, told(best.value), best.x.data());
  return true;
}

// Of one of the search's integers. Cbc takes the smallest first. Columns that are whole by themselves come
// last: by then they are, but Cbc would halve the range of an amount in millions again and again.
int SOLVER::priority(const CbcModel& tree, int integer) const {
  constexpr int USUAL = 1'000'000, LAST = 2'000'000;
  const int j = tree.integerVariable()[integer];
  if (!reduction->needsBranches(j)) return LAST;
  if (!problem.priority.empty())
    return USUAL - std::clamp(problem.priority[reduction->originalColumn(j)], -900'000, 900'000);
  return parameters.whole(PAR_BINARIESFIRST) && tree.isBinary(j) ? USUAL - 1 : USUAL;
}

ANSWER SOLVER::search(bool preprocess) {
  reduction = std::make_unique<REDUCTION>(model, searched(), searchedRelaxation());
  latest.clear();
  latestValue = reported = INFINITE;
  closeEnough = false;
  if (preprocess && !reduction->preprocess()) return NOTHING;
  CbcModel tree(reduction->problem());
  padTiny(tree);
  auto& solver = dynamic_cast<OsiClpSolverInterface&>(*tree.solver());
  tree.setLogLevel(0);
  solver.messageHandler()->setLogLevel(0);
  solver.getModelPtr()->setLogLevel(0);
  SEARCHWATCHER watcher(*this);
  tree.passInEventHandler(&watcher);
  tree.initialSolve();
  if (!solver.isProvenOptimal() || solver.getModelPtr()->tightenPrimalBounds() != 0) return NOTHING;
  solver.resolve();
  setUp(tree);
  tree.branchAndBound();
  return judge(tree);
}

// By how much a point has to be better than the last one. Cbc's usual gain is more than small costs come to.
double SOLVER::leastGain() const {
  constexpr double USUAL = 1e-5, PART = 1e-3, NONE = 1e-9;
  const double known = std::max(0.999 * std::abs(factor) * stepOfObjective(problem), gap());
  if (known > NONE) return known;
  double least = INFINITE;
  for (double cost : problem.cost)
    if (cost != 0) least = std::min(least, std::abs(factor * cost));
  return std::clamp(PART * least, gap(), USUAL);
}

void SOLVER::setUp(CbcModel& tree) {
  tree.setResolveAfterTakeOffCuts(false);
  reduction->describe(tree);
  PLANS plans;
  for (int j = 0; j < tree.getNumCols() && !best.x.empty(); ++j) {
    const int column = reduction->originalColumn(j);
    const double amount = column < problem.columns() ? best.x[column] : 0;
    plans.known.push_back(units && amount != 0 ? units->counted(column, amount) : amount);
  }
  plans.tell = [&](double value, const std::vector<double>& x) { takePlan(value, x); };
  setUpTree(tree, model, plans);
  tree.setIntegerTolerance(integerTolerance(searchedRelaxation(), searched(), parameters));
  tree.setAllowableGap(gap());
  tree.setCutoffIncrement(leastGain());
  if (cutoff < INFINITE) tree.setCutoff(cutoff);
  tree.findIntegers(false);
  std::vector<int> priorities;
  for (int i = 0; i < tree.numberIntegers(); ++i) priorities.push_back(priority(tree, i));
  const bool differ = std::ranges::any_of(priorities, [&](int one) { return one != priorities.front(); });
  if (differ) tree.passInPriorities(priorities.data(), false);
}

// A point of the search as one of the problem.
std::vector<double> SOLVER::restored(const double* point) {
  std::vector<double> x = reduction->restored(point);
  if (units) units->restore(x);
  return x;
}

ANSWER SOLVER::judge(const CbcModel& tree) {
  result.simplexIterations += tree.getIterationCount();
  result.steps += tree.getNodeCount();
  if (tree.status() != 0 && !closeEnough && !model.stopCode) model.stopCode = ERR_ITERLIMIT;
  constexpr double NOVALUE = 1e49;
  // A search that was stopped may have lost its last point.
  const bool isLost =
      tree.status() != 0 && latestValue < (tree.bestSolution() ? tree.getObjValue() : INFINITE);
  if (!isLost && !(tree.bestSolution() && tree.getObjValue() < NOVALUE)) return NOTHING;
  const double claimed = isLost ? latestValue : tree.getObjValue();
  const INCUMBENT found = complete(restored(isLost ? latest.data() : tree.bestSolution()));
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

void SOLVER::takePlan(double value, const std::vector<double>& x) {
  if (value >= latestValue) return;
  latestValue = value;
  latest = x;
}

void SOLVER::takeFigures(const CbcModel& search) {
  PROGRESS& progress = model.progress;
  // Cbc counts apart what it does in small parts of the tree, until it is at the end.
  progress.steps = result.steps + search.getNodeCount() + search.getExtraNodeCount();
  progress.open = search.tree() ? search.tree()->size() : 0;
  if (search.bestSolution() && search.getObjValue() < latestValue)
    takePlan(search.getObjValue(), {search.bestSolution(), search.bestSolution() + search.getNumCols()});
  const double value = std::min(best.value, latestValue);
  bound = std::max(bound, std::min(search.getBestPossibleObjValue(), value - gap()));
  progress.bound = told(bound);
  if (value >= INFINITE) return;
  progress.objective = progress.best = told(value);
  progress.infeasibility = 0;
  progress.status = STATUS_FEASIBLE;
  closeEnough = value - bound < std::abs(factor) * gapAskedFor(model, told(value));
}

// Restoring a point takes a while; no more than a small part of the time is spent on it.
void SOLVER::report() {
  const CLOCK::time_point start = CLOCK::now();
  if (!model.newMipSolution || latestValue >= reported || start < nextReport) return;
  reported = latestValue;
  improve(complete(restored(latest.data())));
  const CLOCK::time_point now = CLOCK::now();
  nextReport = now + 20 * (now - start);
}

void SOLVER::conclude() {
  const bool isProven = answer == PROVEN;
  const bool isStopped = model.stopCode != 0;
  result.simplexIterations = model.progress.iterations;
  result.status = isStopped || !isProven ? STATUS_UNKNOWN : STATUS_INFEASIBLE;
  if (!best.x.empty()) {
    result.x = best.x;
    measurePoint(problem, result);
    result.hasPoint = true;
    result.status = isStopped || !isProven ? STATUS_FEASIBLE : STATUS_OPTIMAL;
    if (result.status == STATUS_OPTIMAL && !closeEnough)
      bound = std::max(bound, best.value - std::abs(factor) * parameters[PAR_ABSGAP]);
    bound = std::min(bound, best.value);
  } else {
    result.infeasibility = INFINITE; // nobody knows by how much
  }
  result.bound = told(bound);
  result.hasBound = std::abs(bound) < INFINITE && result.status != STATUS_INFEASIBLE;
}

bool SOLVER::isDue(const ATTEMPT& attempt) const {
  constexpr int SMALL = 1000;
  if (model.stopCode || !(attempt.due & answer)) return false;
  if (!areEndless) return attempt.means == PLAIN;
  if (attempt.means & PREPROCESSED) return parameters.whole(PAR_PRESOLVE);
  return !(attempt.means & BRIEF) || (!closeEnough && problem.rows() + problem.columns() <= SMALL);
}

ANSWER SOLVER::searchFast(int means) {
  const double before = bound;
  const bool isLimited = limitFree(searchedRelaxation(), searched(), means & LIMITED) && means & LIMITED;
  ANSWER found = search(means & PREPROCESSED);
  if (found == NOTHING && (answer == WRONG || best.value < cutoff)) found = WRONG;
  if (isLimited && (found == NOTHING || isAtLimits(searchedRelaxation(), searched(), best.x)))
    found = DOUBTFUL;
  if (found == NOTHING) found = PROVEN; // there is none
  if (found != PROVEN && !model.stopCode) bound = before;
  return found;
}

ANSWER SOLVER::searchSlowly(int means) {
  constexpr double FEW = 500, MANY = 50'000;
  const double claimed = best.value;
  closeEnough = false; // Cbc thought so of a point that was none
  const ANSWER found = searchPlainly(means & BRIEF ? FEW : std::max(MANY, result.simplexIterations));
  const bool isDoubtful = best.value < claimed || (found == WRONG && best.x.empty());
  return found == PROVEN || (means & BRIEF && !isDoubtful) ? PROVEN : WRONG;
}

// UNSEARCHED: it came to no end; WRONG: it contradicts itself.
ANSWER SOLVER::searchPlainly(double mostIterations) {
  limitFree(relaxation, problem, false);
  std::vector<int> integers;
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.isInteger(j)) integers.push_back(j);
  PLAINSEARCH plain(model, *relaxation.getModelPtr(), std::move(integers),
                    integerTolerance(relaxation, problem, parameters));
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
  return isDone ? PROVEN : plain.isSure ? UNSEARCHED : WRONG;
}

// Where integers can go on for ever, looks for those that stay where they are.
ANSWER SOLVER::searchCombined(const PROBLEM& wanted) {
  const ENDLESSINTEGERS endless(model, wanted);
  if (!endless.combined()) return UNSEARCHED;
  RESULT found;
  found.status = STATUS_OPTIMAL;
  found.objective = wanted.constant; // where all can go anywhere
  if (endless.combined()->columns() > 0) found = searchBriefly(model, *endless.combined(), false);
  result.simplexIterations += found.simplexIterations;
  result.steps += found.steps;
  if (found.status == STATUS_INFEASIBLE) return NOTHING;
  if (found.status != STATUS_OPTIMAL) return UNSEARCHED;
  for (double room : {0.0, 0.5, 5.0, 50.0, 5000.0}) {
    const INCUMBENT point = complete(endless.restored(found.x, room));
    improve(point);
    if (point.value <= factor * found.objective + std::max(gap(), 1e-9 * std::abs(point.value)))
      return PROVEN;
  }
  return UNSEARCHED;
}

// Without an end a search may never tell that there is no point. So that comes first.
ANSWER SOLVER::searchEndless() {
  if (best.x.empty() && (searchCombined(withoutCosts(problem)) == NOTHING || isAtBound())) return PROVEN;
  return searchCombined(problem) == PROVEN ? PROVEN : UNSEARCHED;
}

ANSWER SOLVER::searched(int means) {
  ANSWER found = WRONG;
  if (!survives(model, [&] { found = means & PLAIN ? searchSlowly(means) : searchFast(means); }))
    reduction.release(); // nobody knows what is left of it
  return found;
}

void SOLVER::run() {
  if (isAnswered(problem, result)) return;
  if (!relax()) return;
  takeHurdle();
  if (bound >= hurdle) {
    result.status = STATUS_INFEASIBLE;
    return;
  }
  takeStart();
  if (isAtBound()) answer = PROVEN;
  if (answer == UNSEARCHED && areEndless) answer = searchEndless();
  for (const ATTEMPT& attempt : ATTEMPTS)
    if (isDue(attempt)) answer = searched(attempt.means);
  conclude();
}

void search(MODEL& model, const PROBLEM& problem, RESULT& result, bool areEndless) {
  if (!survives(model, [&] { SOLVER(model, problem, result, areEndless).run(); })) giveUp(problem, result);
}

// Once a plan is known, its costs tell how far a better one can go. So any plan is looked for first.
void searchWithinReach(MODEL& model, const PROBLEM& problem, RESULT& result) {
  if (!needsCostLimits(problem)) return search(model, problem, result, true);
  const RESULT first = searchBriefly(model, problem, true);
  if (model.stopCode || first.status == STATUS_INFEASIBLE) {
    result = first;
    return;
  }
  const std::optional<PROBLEM> limited =
      first.hasPoint ? withCostLimits(problem, first.objective) : std::nullopt;
  const std::vector<double> given = model.mipStart;
  if (limited) model.mipStart.assign(first.x.begin(), first.x.end());
  search(model, limited ? *limited : problem, result, true);
  model.mipStart = given;
  result.simplexIterations += first.simplexIterations;
  result.steps += first.steps;
}

} // namespace

int solveLinearInteger(MODEL& model, const PROBLEM& problem, RESULT& result) {
  if (!beginAlgebra()) return model.stopCode = ERR_MEMORY;
  std::vector<double> missingPrices; // those of whole numbers come from another solve
  std::optional<PROBLEM> changed = withSpreadCosts(problem, missingPrices);
  const bool isSpread = changed.has_value();
  if (std::optional<PROBLEM> limited = withNetworkLimits(changed ? *changed : problem))
    changed = std::move(limited);
  searchWithinReach(model, changed ? *changed : problem, result);
  if (isSpread && result.hasPoint) measurePoint(problem, result);
  return model.stopCode;
}

} // namespace persa
