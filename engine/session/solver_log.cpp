/*
 * Holds the names of the parameter file and the solver log, and writes the log. SETSOLVERLOG
 * stores a name and lets ATTACHSOLVERLOG hook SOLVERLOGLINE to the loaded model; that callback
 * passes its lines to ADDTOSOLVERLOG. BEGINSOLVERLOG and ENDSOLVERLOG enclose a run and its open
 * unit; while SOLVERLOGUNIT is 0, lines are appended to the file by name.
 */
#include "engine/session/solver_log.h"

#include <string>

#include "engine/core/clock.h"
#include "engine/core/files.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/arguments.h"
#include "engine/session/input.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/solver_callbacks.h"

namespace {

// The rest of the command line, or an answer.
std::string fileName(ENGINESTATE& state) {
  PROMPTREAD(state, "File name?");
  return GETCMDFILE(state);
}

// An empty name stands for no file.
[[nodiscard]] bool canWrite(ENGINESTATE& state, std::string_view name) {
  if (name.empty() || CANWRITEFILE(name)) return true;
  state.errors.MSGBUF = name;
  return false;
}

} // namespace

void DOPARAMFILE(ENGINESTATE& state) {
  if (!SETPARAMFILE(state, fileName(state))) ERRMSH(state, MSG_NOFILE);
}

void DOSOLVERLOG(ENGINESTATE& state) {
  if (const FAILURE failure = SETSOLVERLOG(state, fileName(state))) ERRMSH(state, failure);
}

bool SETPARAMFILE(ENGINESTATE& state, std::string_view name) {
  // The check comes before any change, so a refused name leaves the old setting in force.
  if (!canWrite(state, name)) return false;
  state.host.PARAMFILEON = !name.empty();
  state.host.PARAMFILENAME = name;
  return true;
}

FAILURE SETSOLVERLOG(ENGINESTATE& state, std::string_view name) {
  if (!canWrite(state, name)) return MSG_NOFILE;
  // ADDTOSOLVERLOG prefers an open unit to the name, so the old file has to be closed before the
  // new name can count.
  ENDSOLVERLOG(state);
  state.host.SOLVERLOGON = !name.empty();
  state.host.SOLVERLOGNAME = name;
  return ATTACHSOLVERLOG(state);
}

FAILURE ATTACHSOLVERLOG(ENGINESTATE& state) {
  if (!state.host.SOLVERLOGON) return 0;
  if (!canWrite(state, state.host.SOLVERLOGNAME)) return MSG_NOFILE;
  // Without a loaded model there is nothing to hook yet, which is no failure: the name is kept for
  // a later call.
  if (state.gen.QSMODEL == 0) return 0;
  int code = QSsetModelLogfunc(state.gen.QSMODEL, SOLVERLOGLINE, &state);
  return LIBFAILED(state, "QSsetModelLogfunc", code) ? MSG_LIBRARY : 0;
}

void BEGINSOLVERLOG(ENGINESTATE& state) {
  HOSTSTATE& host = state.host;
  if (host.SOLVERLOGON) host.SOLVERLOGUNIT = FOPENC(state, host.SOLVERLOGNAME, FILE_REPLACE);
}

void ADDTOSOLVERLOG(ENGINESTATE& state, std::string_view line) {
  const int unit = state.host.SOLVERLOGUNIT;
  if (unit == 0) return APPENDLINETOFILE(state.host.SOLVERLOGNAME, line);
  // Only one line break is taken off, so a line that ends in two keeps the first.
  if (line.ends_with('\n')) line.remove_suffix(1);
  FPUTLINE(state, unit, line);
  if (FLUSHC(state, unit)) (void)SETTLEFILE(state, unit); // ENDSOLVERLOG tells what was lost
}

void ENDSOLVERLOG(ENGINESTATE& state) {
  if (state.host.SOLVERLOGUNIT != 0) CLOSEOUTPUT(state, state.host.SOLVERLOGUNIT);
}
