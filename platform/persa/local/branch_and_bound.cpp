// Nonlinear problems with integers: branch and bound over local searches.
#include "platform/persa/local/branch_prices.h"
#include "platform/persa/local/local_search.h"

#include <algorithm>
#include <cmath>
#include <queue>
#include <utility>

namespace persa {

namespace {

class TREE {
public:
  TREE(LOCALSEARCH& search, bool isConvex, double cutoff)
      : search(search), program(search.program), model(program.model), problem(program.problem),
        isConvex(isConvex), whole(program), start(program.start), prices(problem.columns()) {
    if (!std::isnan(cutoff)) bestValue = problem.sense * cutoff;
    if (model.parameters.whole(PAR_USEHURDLE))
      bestValue = std::min(bestValue, problem.sense * model.parameters[PAR_HURDLE]);
  }

  SEARCHRESULT run(int mostSteps);

private:
  // A branch: its parent's bounds but for one column. Values are those of a minimum.
  struct NODE {
    int parent = -1, column = -1;
    double lower = 0, upper = 0;
    double value = -INFINITE;   // no point below can be better, as far as is known
    double distance = 0;        // that the column has to move
    std::vector<double> x = {}; // where the parent's search ended
  };

  SEARCHRESULT relax(int node);
  bool hasNoEnd(std::vector<double> x) const;
  void learn(const NODE& node, double value);
  int chooseColumn(const std::vector<double>& x) const;
  void branch(int node, int column, const SEARCHRESULT& relaxed);
  bool leaveNumber(int node, const SEARCHRESULT& relaxed);
  bool tryIntegers(const std::vector<double>& x);
  double accuracy() const { return LASTDIGITS * std::max(1.0, std::abs(bestValue)); }
  // A point must be better than the best one by more to be worth a search.
  double margin() const {
    return bestValue < INFINITE ? std::max(gapAskedFor(model, bestValue), accuracy()) : 0;
  }
  bool isHopeless(double value) const { return value >= bestValue - margin(); }
  void leave(double value) { leftValue = std::min(leftValue, value); }
  double leastValue() const;
  bool mustEnd(double current);

  LOCALSEARCH& search;
  PROGRAM& program;
  MODEL& model;
  const PROBLEM& problem;
  const bool isConvex;
  const KEPTBOUNDS whole;
  const std::vector<double> start;
  BRANCHPRICES prices; // for each unit that a column moved
  std::vector<NODE> nodes;
  std::priority_queue<std::pair<double, int>, std::vector<std::pair<double, int>>, std::greater<>> open;
  int next = -1; // the branch to follow at once
  double bestValue = INFINITE,
         leftValue = INFINITE; // of the best branch that was left though it may hold more
  SEARCHRESULT best;
};

SEARCHRESULT TREE::run(int mostSteps) {
  constexpr int MANY = 100;
  best.violation = INFINITE;
  nodes.emplace_back();
  next = 0;
  while ((next >= 0 || !open.empty()) && best.steps < mostSteps) {
    int node = next;
    if (node < 0) {
      node = open.top().second;
      open.pop();
    }
    next = -1;
    const double before = nodes[node].value;
    if (isHopeless(before)) {
      leave(before);
      continue;
    }
    SEARCHRESULT relaxed;
    if (!mustEnd(before)) relaxed = relax(node);
    if (model.stopCode) {
      leave(before);
      break;
    }
    ++best.steps;
    best.iterations += relaxed.iterations;
    if (relaxed.outcome == OUT_UNBOUNDED && !hasNoEnd(relaxed.x)) relaxed.outcome = OUT_FAILED;
    if (relaxed.outcome == OUT_NOVALUE && best.steps < MANY) { // between whole numbers that may have one
      if (relaxed.x.empty()) relaxed.x = program.start;
      if (leaveNumber(node, relaxed)) continue;
    }
    if (relaxed.outcome == OUT_UNBOUNDED || (node == 0 && relaxed.outcome == OUT_NOVALUE)) {
      relaxed.steps = best.steps;
      relaxed.iterations = best.iterations;
      return relaxed;
    }
    if (!search.isFeasible(relaxed)) {
      best.isExact &= relaxed.outcome == OUT_INFEASIBLE;
      continue;
    }
    double value = problem.sense * relaxed.objective;
    learn(nodes[node], value);
    // A search that came to no end may have missed better points.
    if (relaxed.outcome != OUT_SOLVED) value = before;
    if (isHopeless(value)) {
      leave(value);
      continue;
    }
    int column = chooseColumn(relaxed.x);
    bool isTaken = false;
    if (column < 0 || node == 0 || best.steps % 20 == 0) isTaken = tryIntegers(relaxed.x);
    if (column >= 0)
      branch(node, column, relaxed);
    else if (!isTaken)
      leaveNumber(node, relaxed);
    nodes[node].x = {};
  }
  double bound = leastValue();
  if (bestValue - bound <= 2 * accuracy()) bound = bestValue;
  best.bound = problem.sense * bound;
  best.hasBound = isConvex && best.isExact && std::abs(bound) < INFINITE;
  best.outcome = model.stopCode ? OUT_STOPPED : best.x.empty() ? OUT_INFEASIBLE : OUT_SOLVED;
  return std::move(best);
}

// Whether whole numbers have no end either: between them there may be poles that none of them comes near.
bool TREE::hasNoEnd(std::vector<double> x) const {
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.isInteger(j)) x[j] = std::clamp(std::round(x[j]), program.lower[j], program.upper[j]);
  return program.hasNoEnd(x);
}

// The continuous problem of a node, from where its parent's search ended.
SEARCHRESULT TREE::relax(int node) {
  program.lower = whole.lower;
  program.upper = whole.upper;
  for (int i = node; i > 0; i = nodes[i].parent) {
    int j = nodes[i].column;
    program.lower[j] = std::max(program.lower[j], nodes[i].lower);
    program.upper[j] = std::min(program.upper[j], nodes[i].upper);
  }
  program.startFrom(nodes[node].x.empty() ? start : nodes[node].x, false);
  return search.search(true);
}

void TREE::learn(const NODE& node, double value) {
  if (node.column < 0 || node.value <= -INFINITE) return;
  prices.learn(node.column, node.lower > -INFINITE,
               std::max(0.0, value - node.value) / std::max(0.01, node.distance));
}

// The fractional column whose branches cost most, -1 when there is none.
int TREE::chooseColumn(const std::vector<double>& x) const {
  const double tolerance =
      std::max(1e-9, std::min(model.parameters[PAR_INTTOL], model.parameters[PAR_RELINTTOL]));
  int best = -1;
  double bestScore = -1;
  for (int j = 0; j < problem.columns(); ++j) {
    if (!problem.isInteger(j) || !search.isUsed[j]) continue;
    double part = x[j] - std::floor(x[j]);
    if (std::min(part, 1 - part) <= tolerance) continue;
    const double score = prices.of(j) * std::sqrt(part * (1 - part));
    if (score > bestScore) bestScore = score, best = j;
  }
  return best;
}

// Two branches: the nearer one is followed at once, the other waits.
void TREE::branch(int node, int column, const SEARCHRESULT& relaxed) {
  const double x = relaxed.x[column], floor = std::floor(x);
  const double value = std::max(nodes[node].value, problem.sense * relaxed.objective);
  const int wish = model.parameters.whole(PAR_BRANCHING);
  const bool upFirst = wish ? wish == 1 : x - floor > 0.5;
  for (bool isUp : {!upFirst, upFirst}) {
    NODE child;
    child.parent = node;
    child.column = column;
    child.lower = isUp ? floor + 1 : -INFINITE;
    child.upper = isUp ? INFINITE : floor;
    child.value = relaxed.outcome == OUT_SOLVED ? value : nodes[node].value;
    child.distance = isUp ? floor + 1 - x : x - floor;
    child.x = relaxed.x;
    next = int(nodes.size());
    nodes.push_back(std::move(child));
    if (isUp != upFirst) open.push({nodes.back().value, next});
  }
}

// The search ended next to integers that are none of the problem's solutions, as at a pole. Sets one of them
// apart from the numbers below and above it. False: there is none left to choose.
bool TREE::leaveNumber(int node, const SEARCHRESULT& relaxed) {
  for (int j = 0; j < problem.columns(); ++j) {
    if (!problem.isInteger(j) || !search.isUsed[j] || program.lower[j] >= program.upper[j]) continue;
    const double number = std::round(relaxed.x[j]);
    for (auto [low, high] : {std::pair{-INFINITE, number - 1}, {number, number}, {number + 1, INFINITE}}) {
      if (low > program.upper[j] || high < program.lower[j]) continue;
      open.push({nodes[node].value, int(nodes.size())});
      nodes.push_back({node, j, low, high, nodes[node].value});
    }
    return true;
  }
  return false;
}

// The point with the integers rounded, and the rest as good as it can be with them. False: there is none.
bool TREE::tryIntegers(const std::vector<double>& x) {
  const KEPTBOUNDS kept(program);
  program.startFrom(x);
  SEARCHRESULT found = search.search();
  best.iterations += found.iterations;
  // A search that came to no end may have been there from the beginning.
  const bool isSolved = found.outcome == OUT_SOLVED;
  if (!isSolved && (found.outcome != OUT_FAILED || !search.isFeasible(found))) return false;
  if (isHopeless(problem.sense * found.objective)) return isSolved;
  bestValue = problem.sense * found.objective;
  best.x = found.x;
  best.dual = found.dual;
  best.hasDuals = found.hasDuals;
  best.objective = found.objective;
  best.violation = found.violation;
  reportSolution(model, found.objective, found.x.data());
  return isSolved;
}

// No point can be better, if all searches told the truth.
double TREE::leastValue() const {
  return std::min({leftValue, open.empty() ? INFINITE : open.top().first, bestValue});
}

bool TREE::mustEnd(double current) {
  PROGRESS& progress = model.progress;
  progress.steps = best.steps;
  progress.open = int(open.size());
  progress.iterations = program.iterationsBefore + best.iterations;
  if (isConvex) progress.bound = problem.sense * std::min(current, leastValue());
  return mustStopSearch(model);
}

} // namespace

SEARCHRESULT branchAndBound(LOCALSEARCH& search, bool isConvex, double cutoff, int mostSteps) {
  return TREE(search, isConvex, cutoff).run(mostSteps);
}

} // namespace persa
