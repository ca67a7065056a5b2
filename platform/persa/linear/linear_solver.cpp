// Linear programs, solved by Clp.
#include "platform/persa/linear/clp_answers.h"
#include "platform/persa/linear/clp_model.h"
#include "platform/persa/linear/spread_costs.h"
#include "platform/persa/linear/stoppable_presolve.h"
#include "platform/persa/linear/survival.h"

#include <algorithm>
#include <cmath>

namespace persa {

// Whether the primal simplex has a point to begin with, and the dual one no prices: with all columns at a
// bound no row is missed, and some could gain without a limit of their own.
static bool suitsPrimal(const ClpSimplex& clp) {
  std::vector<double> sum(clp.numberRows());
  bool gains = false;
  auto start = [&](int j) {
    const double lower = clp.columnLower()[j], upper = clp.columnUpper()[j];
    return lower > -COIN_DBL_MAX ? lower : upper < COIN_DBL_MAX ? upper : 0;
  };
  for (int j = 0; j < clp.numberColumns(); ++j)
    gains |= clp.columnLower()[j] > -COIN_DBL_MAX && clp.columnUpper()[j] >= COIN_DBL_MAX &&
             clp.objective()[j] < 0;
  if (!gains) return false;
  eachEntry(clp, [&](int i, int j, double value) { sum[i] += value * start(j); });
  for (int i = 0; i < clp.numberRows(); ++i)
    if (sum[i] < clp.rowLower()[i] || sum[i] > clp.rowUpper()[i]) return false;
  return true;
}

static void solve(MODEL& model, const PROBLEM& whole, int method, RESULT& result) {
  constexpr double START = 5e-5 * SECOND; // what a solve takes before its first step
  model.effort += START;
  std::vector<double> missingPrices;
  const std::optional<PROBLEM> spread = withSpreadCosts(whole, missingPrices);
  const PROBLEM& problem = spread ? *spread : whole;
  ClpSimplex clp;
  loadClp(clp, problem);
  prepareClp(clp, model, costFactor(problem));
  const bool isNear = result.basis.size() == size_t(problem.rows()) + problem.columns();
  if (isNear) {
    clp.createStatus();
    std::copy(result.basis.begin(), result.basis.end(), clp.statusArray());
  }
  const int way = method == 0 && suitsPrimal(clp) ? 1 : method;
  result.status = isNear && runNearby(clp) ? int(STATUS_OPTIMAL) : runClp(clp, model, way);
  result.method = method ? method : clp.algorithm() > 0 ? 1 : 2;
  (method == 3 ? result.barrierIterations : result.simplexIterations) = clp.numberIterations();
  readClp(clp, problem, result);
  for (size_t i = 0; i < missingPrices.size(); ++i) {
    result.dual[i] += missingPrices[i];
    if (std::abs(result.dual[i]) <= PRICENOISE * std::abs(missingPrices[i])) result.dual[i] = 0;
  }
  // Stopped while it worked on a presolved copy, Clp says nothing about the point that it leaves.
  const double leeway = std::max(1e-6, model.parameters[PAR_FEASTOL]) * (problem.rows() + problem.columns());
  if (result.status == STATUS_FEASIBLE && !(result.infeasibility <= leeway)) result.status = STATUS_UNKNOWN;
  result.hasPoint = result.status == STATUS_OPTIMAL || result.status == STATUS_FEASIBLE;
  result.hasDuals = result.status == STATUS_OPTIMAL;
  if (result.status == STATUS_OPTIMAL) {
    settleRest(whole, result.basis.data(), result.x);
    measurePoint(whole, result);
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
