// Linear programs, solved by Clp.
#include "platform/persa/linear/clp_model.h"
#include "platform/persa/linear/stoppable_presolve.h"
#include "platform/persa/linear/survival.h"

#include <algorithm>
#include <numeric>

namespace persa {

namespace {

// Where amounts go into billions, arithmetic leaves a millionth of what is 0: a plan in which nothing is
// worth doing would seem to earn it. Basic columns are 0 if they hang together only with others, in rows that
// hold, beside nothing that isn't 0.
void settleRest(const PROBLEM& problem, RESULT& result) {
  constexpr double SMALL = 1e-6;
  constexpr unsigned char BASIC = ClpSimplex::basic, STATUS = 7;
  auto isBasic = [&](int place) { return (result.basis[place] & STATUS) == BASIC; };
  auto isSmall = [&](int j) { return isBasic(j) && result.x[j] != 0 && std::abs(result.x[j]) <= SMALL; };
  const auto columns = std::views::iota(0, problem.columns());
  if (std::ranges::none_of(columns, isSmall)) return;
  std::vector<int> group(problem.columns());
  std::iota(group.begin(), group.end(), 0);
  auto groupOf = [&](int j) {
    while (group[j] != j) j = group[j] = group[group[j]];
    return j;
  };
  std::vector<char> isAtWork(problem.columns());
  for (int i = 0; i < problem.rows(); ++i) {
    if (isBasic(problem.columns() + i)) continue; // it has room
    bool works = problem.rhs[i] != 0;
    int first = -1;
    for (auto [j, value] : problem.byRow.line(i)) {
      if (!isBasic(j)) {
        works |= result.x[j] != 0;
        continue;
      }
      const int other = groupOf(j);
      if (first < 0) first = other;
      isAtWork[first] |= isAtWork[other];
      group[other] = first;
    }
    if (first >= 0) isAtWork[first] |= works;
  }
  for (int j : columns)
    if (isSmall(j) && !isAtWork[groupOf(j)] && problem.lower[j] <= 0 && problem.upper[j] >= 0)
      result.x[j] = 0;
  measurePoint(problem, result);
}

} // namespace

static void solve(MODEL& model, const PROBLEM& problem, int method, RESULT& result) {
  constexpr double START = 5e-5 * SECOND; // what a solve takes before its first step
  model.effort += START;
  ClpSimplex clp;
  loadClp(clp, problem);
  prepareClp(clp, model);
  const bool isNear = result.basis.size() == size_t(problem.rows()) + problem.columns();
  if (isNear) {
    clp.createStatus();
    std::copy(result.basis.begin(), result.basis.end(), clp.statusArray());
  }
  result.status = isNear && runNearby(clp) ? int(STATUS_OPTIMAL) : runClp(clp, model, method);
  result.method = method ? method : clp.algorithm() > 0 ? 1 : 2;
  (method == 3 ? result.barrierIterations : result.simplexIterations) = clp.numberIterations();
  readClp(clp, problem, result);
  // Stopped while it worked on a presolved copy, Clp says nothing about the point that it leaves.
  const double leeway = std::max(1e-6, model.parameters[PAR_FEASTOL]) * (problem.rows() + problem.columns());
  if (result.status == STATUS_FEASIBLE && !(result.infeasibility <= leeway)) result.status = STATUS_UNKNOWN;
  result.hasPoint = result.status == STATUS_OPTIMAL || result.status == STATUS_FEASIBLE;
  result.hasDuals = result.status == STATUS_OPTIMAL;
  if (result.status == STATUS_OPTIMAL) {
    settleRest(problem, result);
    result.bound = result.objective;
    result.hasBound = true;
  }
}

int solveLinear(MODEL& model, const PROBLEM& problem, int method, RESULT& result) {
  if (isAnswered(problem, result)) return 0;
  const STOPPABLEPRESOLVE stoppable(model); // out here its end comes in any case
  if (survives(model, [&] { solve(model, problem, method, result); })) return model.stopCode;
  // Most assertions are those of the presolve. Without it a point can still be judged, but nothing else.
  const double asked = model.parameters[PAR_PRESOLVE];
  model.parameters.put(PAR_PRESOLVE, 0);
  result = RESULT();
  const bool isDone = survives(model, [&] { solve(model, problem, 0, result); });
  if (!model.stopCode && !(isDone && result.hasPoint)) giveUp(problem, result);
  model.parameters.put(PAR_PRESOLVE, asked);
  return model.stopCode;
}

} // namespace persa
