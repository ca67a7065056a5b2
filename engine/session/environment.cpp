#include "engine/session/environment.h"

#include "engine/session/persa_adapters.h"
#include "engine/session/solver_log.h"

int CREATEPERSA(ENGINESTATE& state) {
  if (state.gen.QSENV != 0) QSdeleteEnv(&state.gen.QSENV);
  state.gen.QSMODEL = 0; // went with its environment
  int error = 0;
  state.gen.QSENV = QScreateEnvProdCode(0, &error);
  if (error != 0) state.gen.QSENV = 0;
  return state.gen.QSENV != 0;
}

int NEWSOLVERMODEL(ENGINESTATE& state) {
  int& model = state.gen.QSMODEL;
  if (model != 0) {
    if (int code = QSdeleteModel(&model)) {
      state.errors.ERRARG[1] = code;
      return 3;
    }
    model = 0;
  }
  if (state.gen.QSENV == 0 && CREATEPERSA(state) != 1) return 1;
  int error = 0;
  model = QScreateModel(state.gen.QSENV, &error);
  if (error != 0) {
    state.errors.ERRARG[1] = error;
    return 1;
  }
  int attached = ATTACHSOLVERLOG(state);
  return attached > 0 ? attached + 1 : 0;
}

int SIZEOFTMQTYPE() {
  return sizeof(ENGINESTATE);
}
