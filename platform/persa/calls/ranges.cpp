// How far a cost or a right-hand side may move before the optimal basis of a linear program changes.
#include "platform/persa/linear/clp_model.h"
#include "platform/persa/linear/spread_costs.h"
#include "platform/persa/linear/survival.h"
#include "platform/persa/model/registry.h"

#include <ClpSimplexOther.hpp>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <numeric>

using namespace persa;

namespace {

// Clp with the optimal basis of the last solve, and its factor for the costs. These are spread as they were
// there, which changes no range: else rounding errors could lead to another basis.
double restoreClp(ClpSimplexOther& clp, const MODEL& model) {
  constexpr int KEEPBASIS = 1, NOCHANGES = 100;
  constexpr double NEXTTONOTHING = 1e-100;
  std::vector<double> missingPrices;
  const std::optional<PROBLEM> spread = withSpreadCosts(model.problem, missingPrices);
  const PROBLEM& problem = spread ? *spread : model.problem;
  loadClp(clp, problem, true);
  clp.setLogLevel(0);
  clp.createStatus();
  std::memcpy(clp.statusArray(), model.result.basis.data(), model.result.basis.size());
  if (clp.getNumElements() == 0 && clp.numberColumns() > 0) { // Clp has no ranges then
    const int first = 0;
    const double one = 1;
    clp.addRow(1, &first, &one);
  }
  clp.setPerturbation(NOCHANGES);
  clp.primal(0, KEEPBASIS);
  clp.setDualTolerance(NEXTTONOTHING); // it is added to the ranges of the costs
  return costFactor(problem);
}

double allowed(double change) {
  return std::min(std::max(change, 0.0), INFINITE);
}

template <class BODY>
int readingOptimum(int handle, BODY body) {
  return reading(handle, [&](const MODEL& model) -> int {
    if (model.result.status != STATUS_OPTIMAL || model.result.basis.empty()) return ERR_NORESULT;
    int error = 0;
    return survives([&] { error = body(model); }) ? error : int(ERR_SOLVER);
  });
}

} // namespace

int QSgetObjectiveRanges(int handle, double* increase, double* decrease) {
  return readingOptimum(handle, [&](const MODEL& model) -> int {
    int columns = model.problem.columns();
    if (!columns) return 0;
    ClpSimplexOther clp;
    const double factor = restoreClp(clp, model);
    std::vector<int> which(columns), entering(columns), leaving(columns);
    std::iota(which.begin(), which.end(), 0);
    std::vector<double> up(columns), down(columns);
    if (clp.status() != 0) return ERR_SOLVER;
    clp.dualRanging(columns, which.data(), up.data(), entering.data(), down.data(), leaving.data());
    if (factor < 0) up.swap(down);
    constexpr double ROUNDING = 1e-12;
    auto allowedCost = [&](double change) {
      return change <= ROUNDING ? 0 : allowed(change / std::abs(factor));
    };
    for (int j = 0; j < columns; ++j) {
      if (increase) increase[j] = allowedCost(up[j]);
      if (decrease) decrease[j] = allowedCost(down[j]);
    }
    return 0;
  });
}

int QSgetConstraintRanges(int handle, double* increase, double* decrease) {
  return readingOptimum(handle, [&](const MODEL& model) -> int {
    const PROBLEM& problem = model.problem;
    int columns = problem.columns(), rows = problem.rows();
    if (!rows) return 0;
    ClpSimplexOther clp;
    restoreClp(clp, model);
    std::vector<int> which, entering(rows), leaving(rows);
    for (int i = 0; i < rows; ++i)
      if (clp.getRowStatus(i) != ClpSimplex::basic) which.push_back(columns + i);
    std::vector<double> up(rows), down(rows);
    if (clp.status() != 0) return ERR_SOLVER;
    clp.primalRanging(int(which.size()), which.data(), up.data(), entering.data(), down.data(),
                      leaving.data());
    size_t tight = 0;
    for (int i = 0; i < rows; ++i) {
      double more, less;
      if (tight < which.size() && which[tight] == columns + i) {
        more = up[tight];
        less = down[tight++];
      } else {
        // The right-hand side may come as near as the activity, and go away for ever.
        double slack = std::abs(model.result.slack[i]);
        char type = problem.rowType[i];
        more = type == 'G' ? slack : type == 'E' ? 0 : INFINITE;
        less = type == 'L' ? slack : type == 'E' ? 0 : INFINITE;
      }
      if (increase) increase[i] = allowed(more);
      if (decrease) decrease[i] = allowed(less);
    }
    return 0;
  });
}
