// Solves stochastic models through their deterministic equivalent, and finds out what it is worth to know the
// outcomes before, and what it costs to plan with their means.
#include "platform/persa/lists/evaluator.h"
#include "platform/persa/model/registry.h"
#include "platform/persa/model/solvers.h"
#include "platform/persa/stochastic/scenarios.h"

#include <algorithm>
#include <cmath>

namespace persa {

namespace {

bool isSolved(const RESULT& result) {
  return result.status == STATUS_OPTIMAL || result.status == STATUS_LOCALOPT;
}

class STOCHASTICSOLVE {
public:
  STOCHASTICSOLVE(MODEL& model, RESULT& result)
      : model(model), data(model.stochastic), found(data.found), result(result), derived(model),
        part(*derived), working(part, -1) {}

  [[nodiscard]] int solve() {
    found = SCENARIOSOLUTIONS();
    CHANCEROWS chance;
    int error = buildEquivalent(model, part, chance);
    if (error == ERR_NOVALUE) {
      result.status = STATUS_NUMERR;
      result.errorRow = model.result.errorRow;
      return 0;
    }
    if (error) return error;
    logEquivalent();
    part.callback = [](int, int location, void* self) {
      return int(static_cast<STOCHASTICSOLVE*>(self)->reportPart(location));
    };
    part.callbackData = this;
    if (chance
            .helpers) { // a helper next to 0 must not hide a row that fails, nor make one of a row that holds
      part.parameters.put(
          PAR_INTTOL, std::clamp(part.parameters[PAR_INTTOL], 1e-12, std::max(1e-12, 1e-6 / chance.largest)));
      part.parameters.put(PAR_NLPFEASTOL,
                          std::min(part.parameters[PAR_NLPFEASTOL], 0.01 * model.parameters[PAR_INTTOL]));
    }

    auto whole = std::make_shared<RESULT>();
    error = solvePart(*whole);
    if (chance.isGuessed && !error) doubt(chance, *whole);
    found.solution = whole;
    takeResult(*whole);
    if (whole->hasPoint) {
      findObjectives();
      findFailures(chance);
    }
    part.parameters = model.parameters;
    part.mipStart.clear();
    if (data.stages > 1 && !error) {
      if (isSolved(*whole) && model.parameters.whole(PAR_EXPECTEDVALUES)) measure();
      if (whole->status == STATUS_INFEASIBLE || whole->status == STATUS_LOCALINFEAS) findInfeasible();
    }
    result.simplexIterations = total.simplexIterations;
    result.barrierIterations = total.barrierIterations;
    result.nonlinearIterations = total.nonlinearIterations;
    result.steps = total.steps;
    return error;
  }

private:
  // Where rows that fail may have been held back all the same, nothing is proven. What fails now, fails
  // freely: that leads to a better point, or shows that there is no best one.
  void doubt(const CHANCEROWS& chance, RESULT& whole) {
    if (whole.status == STATUS_OPTIMAL) whole.status = STATUS_LOCALOPT;
    if (whole.status == STATUS_INFEASIBLE) whole.status = STATUS_LOCALINFEAS;
    whole.hasBound = false;
    if (whole.status != STATUS_LOCALOPT) return;
    PROBLEM& problem = part.problem;
    const int rows = data.rows.count(data.tree), firstHelper = data.columns.count(data.tree);
    auto release = [&](const CHANCEROWS::COPY& copy, int row) {
      if (copy.helper < 0) return;
      const bool eases = (copy.type == 'G') == (copy.coefficient > 0); // when the helper is 1
      if ((whole.x[firstHelper + copy.helper] > 0.5) == eases) problem.rowType[row] = 'N';
    };
    for (const CHANCEROWS::COPY& copy : chance.copies)
      release(copy, data.rows.at(copy.row, data.tree.path(copy.scenario)));
    for (size_t k = 0; k < chance.others.size(); ++k) release(chance.others[k], rows + int(k));
    for (int j = firstHelper; j < problem.columns(); ++j) {
      problem.columnType[j] = 'C';
      problem.lower[j] = problem.upper[j] = std::round(whole.x[j]);
    }
    part.start = whole.x;
    RESULT freed;
    if (solvePart(freed)) return;
    if (freed.status == STATUS_UNBOUNDED) whole.status = STATUS_UNBOUNDED, whole.hasPoint = false;
    if (isSolved(freed) && problem.sense * (freed.objective - whole.objective) < 0) {
      whole = std::move(freed);
      whole.status = STATUS_LOCALOPT;
      whole.hasBound = false;
    }
  }

  void logEquivalent() {
    writeLog(model, "Deterministic equivalent of " + std::to_string(data.tree.scenarios()) +
                        " scenarios: " + std::to_string(part.problem.rows()) + " rows, " +
                        std::to_string(part.problem.columns()) + " columns");
  }

  double iterations() const {
    return total.simplexIterations + total.barrierIterations + total.nonlinearIterations;
  }

  // Passes on how a part of the work goes as progress of the whole.
  bool reportPart(int location) {
    model.progress = part.progress;
    model.progress.iterations += iterations();
    model.progress.steps += total.steps;
    return mustStop(model, location, true);
  }

  // Solves part.problem; a linear one from the basis that the answer has. What limits the whole leaves less
  // for each further part.
  [[nodiscard]] int solvePart(RESULT& answer) {
    if (const int limit = model.parameters.whole(PAR_STOCITERLIMIT); limit >= 0) {
      const double left = std::max(0.0, limit - iterations());
      part.parameters.put(PAR_ITERLIMIT, left);
      part.parameters.put(PAR_NLPITERLIMIT, left);
      part.parameters.put(PAR_MIPITERLIMIT, left);
    }
    const int solver = model.parameters.whole(PAR_STOCSOLVER);
    constexpr int BARRIER = 3, GLOBAL = 7;
    if (solver == GLOBAL) part.parameters.put(PAR_USEGLOBAL, 1);
    const PROBLEM& problem = part.problem;
    const bool isLinear = problem.kind() == LINEAR && !problem.hasIntegers() && !problem.sets.count() &&
                          problem.semicontinuous.empty();
    part.stopCode = 0;
    std::vector<unsigned char> basis = std::move(answer.basis);
    answer = RESULT();
    answer.status = STATUS_UNKNOWN;
    answer.basis = std::move(basis);
    int error = isLinear ? solveLinear(part, problem, solver <= BARRIER ? solver : 0, answer)
                         : solveMixed(part, answer);
    total.simplexIterations += answer.simplexIterations;
    total.barrierIterations += answer.barrierIterations;
    total.nonlinearIterations += answer.nonlinearIterations;
    total.steps += answer.steps;
    return error && model.stopCode ? model.stopCode : error;
  }

  // The model's own result is that of the equivalent, with the point of the first scenario.
  void takeResult(const RESULT& whole) {
    result = whole;
    result.hasDuals = false;
    for (std::vector<double>* list : {&result.x, &result.slack, &result.dual, &result.reducedCost})
      list->clear();
    result.basis.clear();
    if (!whole.hasPoint) return;
    const std::vector<int> path = data.tree.path(0);
    for (int j = 0; j < model.problem.columns(); ++j) result.x.push_back(whole.x[data.columns.at(j, path)]);
    for (int i = 0; i < model.problem.rows(); ++i) result.slack.push_back(whole.slack[data.rows.at(i, path)]);
  }

  std::vector<double> pointOf(int scenario) const {
    const std::vector<int> path = data.tree.path(scenario);
    std::vector<double> x(model.problem.columns());
    for (size_t j = 0; j < x.size(); ++j) x[j] = found.solution->x[data.columns.at(int(j), path)];
    return x;
  }

  void findObjectives() {
    OUTCOMEWRITER writer(model);
    for (int s = 0; s < data.tree.scenarios(); ++s) {
      data.tree.readOutcomes(data.tree.path(s), writer.outcomes());
      PROBLEM problem;
      const bool hasValue = readScenario(model, writer, problem, false) == 0;
      found.objective.push_back(hasValue ? EVALUATOR(model, problem).value(-1, pointOf(s).data()) : NAN);
    }
  }

  // By how much each chance set fails in each scenario.
  void findFailures(const CHANCEROWS& chance) {
    const RESULT& whole = *found.solution;
    const int scenarios = data.tree.scenarios(), firstHelper = data.columns.count(data.tree);
    found.violation.assign(data.chanceSets.size() * scenarios, 0);
    for (const CHANCEROWS::COPY& copy : chance.copies) {
      if (copy.helper < 0 || whole.x[firstHelper + copy.helper] < 0.5) continue;
      const double value =
          -whole.slack[data.rows.at(copy.row, data.tree.path(copy.scenario))] - copy.coefficient;
      const double violation = missed(model.problem.rowType[copy.row], value);
      double& worst = found.violation[copy.helper];
      if (violation > model.parameters[PAR_INTTOL]) worst = std::max(worst, violation);
    }
  }

  // Each scenario alone, once as it is and once with what the mean outcomes ask to do at once. For two stages
  // that is as good as the whole equivalent, as nothing else connects the scenarios.
  void measure() {
    OUTCOMEWRITER writer(model);
    const SCENARIOTREE& tree = data.tree;
    const std::vector<double> plan = data.stages == 2 ? planForMeans(writer) : std::vector<double>();
    double waitAndSee = 0, meanPolicy = 0;
    bool isGood = !plan.empty();
    RESULT alone, planned; // linear ones go on from the basis of the one before
    for (int s = 0; s < tree.scenarios(); ++s) {
      tree.readOutcomes(tree.path(s), writer.outcomes());
      part.start = pointOf(s);
      if (readScenario(model, writer, part.problem) || solvePart(alone)) return;
      if (alone.status == STATUS_UNBOUNDED) result.status = STATUS_UNBOUNDED;
      if (!isSolved(alone)) return;
      waitAndSee += tree.level.back().probability[s] * alone.objective;
      if (!isGood) continue;
      for (int j = 0; j < model.problem.columns(); ++j)
        if (data.columnStage[j] == 0) part.problem.lower[j] = part.problem.upper[j] = part.start[j] = plan[j];
      isGood = solvePart(planned) == 0 && isSolved(planned);
      meanPolicy += tree.level.back().probability[s] * planned.objective;
    }
    found.waitAndSee = waitAndSee;
    if (isGood) found.meanPolicy = meanPolicy;
  }

  // What to do when every parameter takes its mean; empty when there is no answer.
  std::vector<double> planForMeans(OUTCOMEWRITER& writer) {
    double* mean = writer.outcomes();
    std::fill_n(mean, data.parameters(), 0.0);
    for (const SCENARIOTREE::LEVEL& level : data.tree.level)
      for (size_t k = 0; k < level.outcome.size(); ++k)
        mean[level.parameter[k % level.parameter.size()]] +=
            level.probability[k / level.parameter.size()] * level.outcome[k];
    part.start = pointOf(0);
    RESULT planned;
    if (readScenario(model, writer, part.problem) || solvePart(planned) || !isSolved(planned)) return {};
    const PROBLEM& core = model.problem;
    for (int j = 0; j < core.columns(); ++j) {
      double& x = planned.x[j];
      if (core.isInteger(j)) x = std::round(x);
      x = std::clamp(x, core.lower[j], core.upper[j]);
    }
    return planned.x;
  }

  // A scenario that has no feasible point by itself; -1 when they have, but not with the same first
  // decisions.
  void findInfeasible() {
    OUTCOMEWRITER writer(model);
    part.start = model.start;
    for (int s = 0; s < data.tree.scenarios(); ++s) {
      data.tree.readOutcomes(data.tree.path(s), writer.outcomes());
      RESULT alone;
      if (readScenario(model, writer, part.problem) || solvePart(alone)) return;
      if (alone.status != STATUS_INFEASIBLE && alone.status != STATUS_LOCALINFEAS) continue;
      found.infeasible = s;
      return;
    }
    found.infeasible = -1;
  }

  MODEL& model;
  STOCHASTIC& data;
  SCENARIOSOLUTIONS& found;
  RESULT& result;
  RESULT total; // of all solves: iterations and steps
  DERIVEDMODEL derived;
  MODEL& part;
  WORKING working; // ends before the model goes
};

} // namespace

int solveStochastic(MODEL& model, RESULT& result) {
  if (!model.stochastic.stages) return ERR_NOTNOW;
  if (int error = needTree(model)) return error;
  return STOCHASTICSOLVE(model, result).solve();
}

} // namespace persa
