/*
 * Prints the figures of the generated model on a chosen unit, or gives a message when it has
 * neither rows nor variables.
 */
#include "engine/commands/model_statistics.h"

#include "engine/messages/errmsh.h"
#include "engine/solver/model_statistics.h"

int MODELSTATSENTRY(WORKSPACE& work, ENGINESTATE& state, int unit) {
  if (state.gen.NROWS < 1 && state.gen.NVARS < 1) return 1;
  const int before = state.io.DIVERTFILE;
  // PRINTMODELSTATS takes no unit, so DIVERTFILE is switched for the call and must be put back
  // afterwards.
  state.io.DIVERTFILE = unit;
  PRINTMODELSTATS(work, state);
  state.io.DIVERTFILE = before;
  return 0;
}

void MODELSTATS(WORKSPACE& work, ENGINESTATE& state) {
  constexpr int MSG_EMPTY = 104;
  if (MODELSTATSENTRY(work, state, state.io.DIVERTFILE) != 0) ERRMSH(work, state, MSG_EMPTY);
}
