// A linear program tells the ends of linear expressions; those of others follow from the ranges of what they
// consist of.
#include "platform/persa/stochastic/reach.h"

#include "platform/persa/global/narrowing.h"
#include "platform/persa/stochastic/scenarios.h"

#include <algorithm>

namespace persa {

namespace {

constexpr int ROUNDS = 20;

// Curved rows are nothing to a linear program, but they may draw the bounds closer. False: no point is left.
bool drawCloser(PROBLEM& problem) {
  const std::optional<SIMPLEPROBLEM> simple = withSimpleTerms(problem, SHAREDPOWERS);
  if (!simple) return true;
  BOUNDS bounds = simple->bounds;
  if (simple->isEmpty || !narrow(*simple, bounds, ENDLESS, ROUNDS)) return false;
  for (int j = 0; j < problem.columns(); ++j) {
    problem.lower[j] = std::max(problem.lower[j], bounds.lower[j]);
    problem.upper[j] = std::min(problem.upper[j], bounds.upper[j]);
  }
  return true;
}

} // namespace

REACH::REACH(MODEL& model, PROBLEM certain) {
  isEmpty = certain.kind() != LINEAR && !drawCloser(certain);
  for (int i = 0; i < certain.rows(); ++i)
    if (certain.rowKind[i] != LINEAR) certain.rowType[i] = 'N';
  box = columnsOf(certain);
  loadClp(clp, certain);
  prepareClp(clp, model);
  std::fill_n(clp.objective(), clp.numberColumns(), 0.0);
  clp.primal();
  isEmpty |= clp.status() == 1;
}

void REACH::limit(const LARGELIST<double>& coefficient, double sign, double most) {
  std::vector<int> index;
  std::vector<double> value;
  for (size_t j = 0; j < coefficient.size(); ++j)
    if (coefficient[j] != 0) {
      index.push_back(int(j));
      value.push_back(sign * coefficient[j]);
    }
  clp.addRow(int(index.size()), index.data(), value.data(), -COIN_DBL_MAX, most);
  std::fill_n(clp.objective(), clp.numberColumns(), 0.0);
  clp.primal();
}

double REACH::least(const MATRIX& rows, int row, double factor) {
  if (isEmpty) return INFINITE;
  double* cost = clp.objective();
  std::fill_n(cost, clp.numberColumns(), 0.0);
  for (int k = rows.begin[row]; k < rows.begin[row + 1]; ++k) cost[rows.index[k]] = factor * rows.value[k];
  clp.primal(1);
  return clp.status() == 0 ? clp.rawObjectiveValue() : -INFINITE;
}

double REACH::least(const PROBLEM& objective) const {
  if (isEmpty) return INFINITE;
  const std::optional<SIMPLEPROBLEM> simple = withSimpleTerms(objective, SHAREDPOWERS);
  if (!simple) return -INFINITE;
  BOUNDS bounds = simple->bounds;
  if (simple->isEmpty || !narrow(*simple, bounds, ENDLESS, ROUNDS)) return -INFINITE; // it has no value
  return std::max(simple->leastIn(bounds), -INFINITE);
}

} // namespace persa
