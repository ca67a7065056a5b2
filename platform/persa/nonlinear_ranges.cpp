// Ranges of a nonlinear model: those of the linear one that touches it at the solution, whose optimum and
// duals are the same.
#include "platform/persa/evaluator.h"
#include "platform/persa/registry.h"

using namespace persa;

namespace {

// Needs a point in model.result.x: every function is replaced by its tangent there.
PROBLEM linearised(MODEL& model) {
  const PROBLEM& problem = model.problem;
  const std::vector<double>& x = model.result.x;
  EVALUATOR evaluator(model, problem);
  PROBLEM linear;
  linear.sense = problem.sense;
  linear.columnType.assign(problem.columns(), 'C');
  linear.lower = problem.lower;
  linear.upper = problem.upper;
  // Integer columns are pinned at their solution values, so that all columns can be typed
  // continuous and the helper stays a purely linear problem.
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.isInteger(j)) linear.lower[j] = linear.upper[j] = x[j];
  linear.rowType = problem.rowType;
  linear.rowKind.assign(problem.rows(), LINEAR);
  linear.cost.assign(problem.columns(), 0);
  std::vector<double> slope(problem.columns());
  // Row -1 is the objective.
  for (int i = -1; i < problem.rows(); ++i) {
    double constant = evaluator.value(i, x.data());
    evaluator.gradient(i, x.data(), slope.data());
    auto columns = evaluator.columns(i);
    for (size_t k = 0; k < columns.size(); ++k) {
      // Leaves the tangent's value at zero: for x*x - 4 at x = 2 the value is 0 and the slope 4,
      // so the constant becomes -8 and the row reads 4x against 8.
      constant -= slope[k] * x[columns[k]];
      if (i < 0) {
        linear.cost[columns[k]] = slope[k];
      } else if (slope[k] != 0) {
        linear.byRow.index.push_back(columns[k]);
        linear.byRow.value.push_back(slope[k]);
      }
    }
    if (i < 0) {
      linear.constant = constant;
    } else {
      // Subtracting from 0.0 keeps a zero constant from becoming -0.0.
      linear.rhs.push_back(0.0 - constant);
      linear.byRow.closeLine();
    }
  }
  linear.byColumn = transposed(linear.byRow, problem.columns());
  return linear;
}

} // namespace

int QSgetNLPRanges(int handle, int* available, double* rowIncrease, double* rowDecrease,
                   double* columnIncrease, double* columnDecrease, double*, double*) {
  return changing(handle, [&](MODEL& model) -> int {
    // Stays 0 on every failure, even when the row ranges have already been written.
    if (available) *available = 0;
    if (!model.result.hasPoint || !model.result.hasDuals) return ERR_NORESULT;
    auto linear = std::make_unique<MODEL>();
    linear->problem = linearised(model);
    linear->result.status = STATUS_LOADED;
    // The solving and range functions take handles, so the helper has to be registered; handle 0
    // means that this failed.
    int helper = addModel(model.environment, std::move(linear)), status = 0;
    if (!helper) return ERR_MEMORY;
    int error = QSoptimize(helper, 0, &status);
    // A run without error may still end short of an optimum, which leaves no ranges to read.
    if (!error && status != STATUS_OPTIMAL) error = ERR_NORESULT;
    if (!error) error = QSgetConstraintRanges(helper, rowIncrease, rowDecrease);
    if (!error) error = QSgetObjectiveRanges(helper, columnIncrease, columnDecrease);
    // Reached after success and error alike, so no helper stays registered.
    removeModel(helper);
    if (!error && available) *available = 1;
    return error;
  });
}
