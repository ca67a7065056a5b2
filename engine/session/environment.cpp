#include "engine/session/environment.h"

#include "engine/session/persa_adapters.h"

int CREATEPERSA(ENGINESTATE& state) {
  if (state.gen.QSENV != 0) QSdeleteEnv(&state.gen.QSENV);
  state.gen.QSMODEL = 0; // went with its environment
  int error = 0;
  state.gen.QSENV = QScreateEnvProdCode(0, &error);
  if (error != 0) state.gen.QSENV = 0;
  return state.gen.QSENV != 0;
}

int SIZEOFTMQTYPE() {
  return sizeof(ENGINESTATE);
}
