/*
 * Fetches the status, class and figures of a solve from the library through QSgetInfo, folds them
 * into the engine's own codes and stores them in the state. From there the progress goes to the
 * host in two arrays of fixed size, and the host may answer with a request to stop. For a model
 * without rows and variables the library is not asked for status or figures.
 */
#include "engine/session/model_status.h"

#include <cmath>

#include "engine/core/solution_values.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/numbers.h"
#include "engine/session/persa_adapters.h"

namespace {

// A figure of the finished solve; minus infinity when the library has none.
double result(const ENGINESTATE& state, int item) {
  double value;
  return QSgetInfo(state.gen.QSMODEL, item, &value) == 0 ? value : -ENGINEINF;
}

int count(const ENGINESTATE& state, int item, int missing) {
  int value;
  return QSgetInfo(state.gen.QSMODEL, item, &value) == 0 ? value : missing;
}

// The order counts, as each step works on the result of those before: a status folded into
// QS_OPTIMAL becomes QS_FEASIBLE in the step after it when there is no objective row.
int foldedStatus(const ENGINESTATE& state, int status) {
  bool continuous = state.solution.SOLVERKIND == KIND_MULTI || state.solution.SOLVERKIND == KIND_CONTINUOUS;
  if (status == QS_NONE && state.gen.NNONLIN > 0 && state.gen.NINTVARS == 0 && continuous)
    status = QS_LOCALINFEAS;
  if (status == persa::STATUS_NOTLOADED || status == persa::STATUS_LOADED) status = QS_NONE;
  if (status == 2 || status == 7) status = QS_OPTIMAL;
  if (state.rows.OBJROW == 0 && (status == QS_OPTIMAL || status == QS_LOCALOPT)) status = QS_FEASIBLE;
  return status;
}

void tell(ENGINESTATE& state, const SOLVEFIGURES& progress, int solver, bool ended) {
  int figures[16] = {};
  figures[NOW_STATUS] = progress.PROGSTATUS;
  figures[NOW_ENDED] = ended;
  figures[NOW_SOLVER] = solver;
  figures[NOW_ITERATIONS] = progress.ITERATIONS;
  figures[NOW_STEPS] = progress.EXTSTEPS;
  figures[NOW_STOP] = state.progress.STOPREQUEST;
  figures[NOW_NONZEROS] = state.gen.NNZ;
  figures[NOW_NLNONZEROS] = state.gen.NNLNZ;
  figures[NOW_NLCONSTRAINTS] = state.gen.NNONLIN;
  figures[NOW_NLVARIABLES] = state.gen.NNLVARS;
  figures[NOW_OPEN] = progress.PROGACTIVE;
  figures[NOW_MODELCLASS] = state.gen.MODELCLASS;
  double values[16] = {};
  values[NOW_INFEASIBILITY] = progress.PROGINFEAS;
  values[NOW_OBJECTIVE] = progress.PROGOBJ;
  values[NOW_BOUND] = progress.PROGBOUND;
  values[NOW_BEST] = progress.PROGBEST;
  // Whatever its sign, an infinite figure goes out as plus ENGINEINF.
  for (double& value : values)
    if (std::fabs(value) >= LIBINF) value = ENGINEINF; // the same for every host
  NWATSUPC(state.host.GUICONTEXT, figures, values);
  // The host may change the entry in place; what it leaves there replaces the old request, even if
  // it is 0.
  state.progress.STOPREQUEST = figures[NOW_STOP];
}

} // namespace

int GETMODELSTATUS(ENGINESTATE& state) {
  int status = QS_FEASIBLE;
  // An empty model counts as feasible. When the library reports an error nothing is stored, so the
  // caller must deal with the old SOLSTATUS.
  if (state.gen.NROWS != 0 || state.gen.NVARS != 0) {
    int code = QSgetInfo(state.gen.QSMODEL, persa::ITEM_STATUS, &status);
    if (code != 0) return code;
    status = foldedStatus(state, status);
  }
  state.solution.SOLSTATUS = state.progress.PROGSTATUS = status;
  return 0;
}

int EMPTYMESSAGE(const ENGINESTATE& state) {
  return state.vars.NUMVAR > 0 ? MSG_ALLFIXED : MSG_NOMODEL;
}

int CLASSBYCOUNTS(bool quadratic, bool nonlinear, int integers, int columns) {
  // Three integer columns out of three give base + 1, three out of five base + 2. A model that is
  // both quadratic and nonlinear counts as quadratic.
  const int base = quadratic ? MODEL_QUADRATIC : nonlinear ? MODEL_NONLINEAR : MODEL_LINEAR;
  return base + (integers < 1 ? 0 : integers >= columns ? 1 : 2);
}

int GETMODELCLASS(ENGINESTATE& state) {
  if (state.gen.NQNZ == 0 && state.vars.NPOSD == 0) return 0;
  int libclass, integers, binaries, columns;
  int code = QSgetInfo(state.gen.QSMODEL, persa::ITEM_CLASS, &libclass);
  if (!code) code = QSgetInfo(state.gen.QSMODEL, persa::ITEM_INTEGERS, &integers);
  if (!code) code = QSgetInfo(state.gen.QSMODEL, persa::ITEM_BINARIES, &binaries);
  if (!code) code = QSgetInfo(state.gen.QSMODEL, persa::ITEM_COLUMNS, &columns);
  if (LIBFAILED(state, "QSgetInfo", code)) return code;

  bool quadratic = false;
  switch (libclass) {
  case persa::CLASS_QP:
  case persa::CLASS_CONVEXQP:
  case persa::CLASS_MIQP:
  case persa::CLASS_CONVEXMIQP: quadratic = true; break;
  case persa::CLASS_NLP:
  case persa::CLASS_MINLP: break;
  default: return 0;
  }
  // Binary columns are added to the integer ones: 2 and 3 of them in 5 columns make a model whose
  // columns are all integer.
  state.gen.MODELCLASS = CLASSBYCOUNTS(quadratic, !quadratic, integers + binaries, columns);
  state.solution.CONVEXFLAG = libclass == persa::CLASS_CONVEXQP || libclass == persa::CLASS_CONVEXMIQP;
  return 0;
}

void GETSOLVERRESULTS(ENGINESTATE& state) {
  // The status comes first, since PROGBEST below depends on it.
  if (GETMODELSTATUS(state) != 0) state.solution.SOLSTATUS = QS_NONE;
  SOLUTIONSTATE& solution = state.solution;
  PROGRESSSTATE& progress = state.progress;
  if (state.gen.NROWS != 0 || state.gen.NVARS != 0) {
    solution.OBJVALUE = result(state, persa::ITEM_OBJECTIVE);
    solution.INFEASVALUE = result(state, persa::ITEM_INFEASIBILITY);
    solution.OBJBOUND = result(state, persa::ITEM_NOWBOUND);
    // The sign is lost here: plus and minus infinity both become -ENGINEINF, the mark for a
    // missing figure. OBJVALUE stays as the library gave it.
    for (double* figure : {&solution.INFEASVALUE, &solution.OBJBOUND})
      if (std::fabs(*figure) >= LIBINF) *figure = -ENGINEINF;
    progress.ITERATIONS = count(state, persa::ITEM_NOWITERATIONS, 0);
    // -1 stands for no steps, both for a continuous solve and for a figure that the library lacks.
    progress.EXTSTEPS = solution.SOLVERKIND == KIND_CONTINUOUS ? -1 : count(state, persa::ITEM_NOWSTEPS, -1);
    // The library's start 0 becomes 1; a missing figure, -1, becomes 0, the value that
    // RESETSOLVERSTATUS sets.
    if (solution.SOLVERKIND == KIND_MULTI) solution.MSBESTSTEP = count(state, persa::ITEM_BESTSTART, -1) + 1;
  }
  progress.PROGINFEAS = solution.INFEASVALUE;
  progress.PROGOBJ = solution.OBJVALUE;
  progress.PROGBOUND = solution.OBJBOUND;
  progress.PROGBEST = ISSOLVED(solution.SOLSTATUS) ? solution.OBJVALUE : -ENGINEINF;
}

void RESETSOLVERSTATUS(ENGINESTATE& state) {
  state.solution.OBJVALUE = state.solution.INFEASVALUE = state.solution.OBJBOUND = -ENGINEINF;
  state.solution.MSBESTSTEP = 0;
  state.solution.CONVEXFLAG = false;
  // Only the SOLVEFIGURES part is cleared; what else PROGRESSSTATE holds is not touched.
  static_cast<SOLVEFIGURES&>(state.progress) = {};
}

void UPDATESTATUSWINDOW(ENGINESTATE& state, bool ended) {
  tell(state, state.progress, state.solution.SOLVERKIND, ended);
}

void SHOWGENERATION(ENGINESTATE& state) {
  // Fresh figures take the place of the last solve's, but the counts of the model still go out,
  // and the host can still ask for a stop.
  tell(state, {}, 0, false);
}
