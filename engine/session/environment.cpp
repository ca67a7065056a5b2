/*
 * Makes the solver library's environment on first need and keeps it, while each call of
 * NEWSOLVERMODEL deletes the model held and creates another in it.
 */
#include "engine/session/environment.h"

#include "engine/session/persa_adapters.h"
#include "engine/session/solver_log.h"

bool CREATEPERSA(ENGINESTATE& state) {
  if (state.gen.QSENV != 0) (void)QSdeleteEnv(&state.gen.QSENV);
  state.gen.QSMODEL = 0; // went with its environment
  int error = 0;
  state.gen.QSENV = QScreateEnvProdCode(0, &error);
  // A failed start leaves 0, so the next NEWSOLVERMODEL tries again.
  if (error != 0) state.gen.QSENV = 0;
  return state.gen.QSENV != 0;
}

FAILURE NEWSOLVERMODEL(ENGINESTATE& state) {
  int& model = state.gen.QSMODEL;
  if (model != 0) {
    // If deletion fails, the handle is kept and no new model is made.
    if (LIBFAILED(state, "QSdeleteModel", QSdeleteModel(&model))) return MSG_LIBRARY;
    model = 0;
  }
  if (state.gen.QSENV == 0 && !CREATEPERSA(state)) return MSG_NOLIBRARYMODEL;
  int error = 0;
  model = QScreateModel(state.gen.QSENV, &error);
  if (error != 0) return MSG_NOLIBRARYMODEL;
  return ATTACHSOLVERLOG(state);
}

int SIZEOFTMQTYPE() {
  return sizeof(ENGINESTATE);
}
