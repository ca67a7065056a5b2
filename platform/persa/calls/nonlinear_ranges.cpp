// Ranges of a nonlinear model: those of the linear one that touches it at the solution, whose optimum and
// duals are the same. Where functions bend or end it may have none, and neither has the model then.
#include "platform/persa/lists/evaluator.h"
#include "platform/persa/model/registry.h"

using namespace persa;

int QSgetNLPRanges(int handle, int* available, double* rowIncrease, double* rowDecrease,
                   double* columnIncrease, double* columnDecrease, double*, double*) {
  return changing(handle, [&](MODEL& model) -> int {
    if (available) *available = 0;
    if (!model.result.hasPoint) return ERR_NORESULT;
    if (!model.result.hasDuals) return 0;
    std::optional<PROBLEM> touching = EVALUATOR(model, model.problem).linearised(model.result.x);
    if (!touching || touching->byRow.nonzeros() == 0) return 0; // no constraint holds the point
    auto linear = std::make_unique<MODEL>();
    linear->problem = std::move(*touching);
    for (int j = 0; j < model.problem.columns(); ++j)
      if (model.problem.isInteger(j)) linear->problem.lower[j] = linear->problem.upper[j] = model.result.x[j];
    linear->result.status = STATUS_LOADED;
    int helper = addModel(model.environment, std::move(linear)), status = 0;
    if (!helper) return ERR_MEMORY;
    const bool hasRanges = !QSoptimize(helper, 0, &status) && status == STATUS_OPTIMAL &&
                           !QSgetConstraintRanges(helper, rowIncrease, rowDecrease) &&
                           !QSgetObjectiveRanges(helper, columnIncrease, columnDecrease);
    removeModel(helper);
    if (available) *available = hasRanges;
    return 0;
  });
}
