#include "engine/messages/errmsh.h"
#include "engine/core/state.h"
#include "engine/commands/output.h"
void ERRMSH(WORKSPACE&, ENGINESTATE& state, int error) {
  state.errors.LASTERROR = error;
  WRITELINE(state, state.io.OUTFILE, RUNTOGETHER("[Error Code:", error, "]"));
}
void ERRMSH(ENGINESTATE& state, int error) { ERRMSH(*state.memory.WORKBASE, state, error); }
