// What callers ask about the last solve.
#include "platform/persa/model/registry.h"

#include <algorithm>

using namespace persa;

namespace {

// A part of the result that only some solves have.
[[nodiscard]] int getPart(int handle, bool RESULT::*present, std::vector<double> RESULT::*part, double* to) {
  // The flag and the vector are chosen by member pointers, so the caller must pair them rightly.
  // Without that part the array is left as it was.
  return reading(handle, [&](MODEL& model) -> int {
    if (!(model.result.*present)) return ERR_NORESULT;
    copyOut(model.result.*part, to);
    return 0;
  });
}

} // namespace

int QSgetSolutionStatus(int handle, int* status) {
  return reading(handle, [&](MODEL& model) {
    // This needs no finished solve: the status itself tells whether there is a result.
    if (status) *status = model.result.status;
    return 0;
  });
}

int QSgetErrorRowIndex(int handle, int* row) {
  return reading(handle, [&](MODEL& model) {
    if (row) *row = model.result.errorRow;
    return 0;
  });
}

int QSgetPrimalSolution(int handle, double* x) {
  return getPart(handle, &RESULT::hasPoint, &RESULT::x, x);
}
int QSgetSlacks(int handle, double* slack) {
  return getPart(handle, &RESULT::hasPoint, &RESULT::slack, slack);
}
int QSgetMIPSlacks(int handle, double* slack) {
  // The slacks belong to the last point found, whichever solver found it, so both calls give the
  // same.
  return QSgetSlacks(handle, slack);
}
int QSgetReducedCosts(int handle, double* reducedCost) {
  return getPart(handle, &RESULT::hasDuals, &RESULT::reducedCost, reducedCost);
}
int QSgetDualSolution(int handle, double* dual) {
  return getPart(handle, &RESULT::hasDuals, &RESULT::dual, dual);
}

int QSgetMIPSolution(int handle, double* objective, double* x) {
  return reading(handle, [&](MODEL& model) -> int {
    // This is checked before anything is written, so the caller gets both the objective and the
    // point or neither.
    if (!model.result.hasPoint) return ERR_NORESULT;
    if (objective) *objective = model.result.objective;
    copyOut(model.result.x, x);
    return 0;
  });
}

int QSgetCurrentMIPSolutionInfo(int handle, int* status, double* objective, double* infeasibility,
                                double* bound, double* simplexIterations, double* barrierIterations,
                                double* nlpIterations, int* branches, int* openNodes, int* r10, int* r11,
                                int* r12, int* r13, int* r14, int* r15, int* r16, int* r17, int* r18,
                                int* r19, int* r20, int* r21, int* r22, int* r23, int* r24, int* r25) {
  // The numbers come mostly from the progress and not from the result, so they also hold while a
  // solve is under way. When it ends, run copies the final ones into the progress, and the same
  // call then describes the finished solve.
  return reading(handle, [&](MODEL& model) {
    const RESULT& result = model.result;
    const PROGRESS& progress = model.progress;
    give(status, progress.status);
    // The best objective and the bound are converted by inOwnUnits before callers see them; the
    // infeasibility is passed on as it is.
    give(objective, progress.inOwnUnits(progress.best));
    give(infeasibility, progress.infeasibility);
    give(bound, progress.inOwnUnits(progress.bound));
    // During a solve the result is still that of the one before, so its counts would mislead. The
    // progress has a single count for all iterations, which is given here, and the other two are 0
    // until the end.
    give(simplexIterations, model.busy ? progress.iterations : result.simplexIterations);
    give(barrierIterations, model.busy ? 0.0 : result.barrierIterations);
    give(nlpIterations, model.busy ? 0.0 : result.nonlinearIterations);
    give(branches, progress.steps);
    give(openNodes, progress.open);
    // These arguments have no meaning here, but get a definite value, so that callers don't read
    // what was in them before.
    for (int* reserved : {r10, r11, r12, r13, r14, r15, r16, r17, r18, r19, r20, r21, r22, r23, r24, r25})
      give(reserved, 0);
    return 0;
  });
}
