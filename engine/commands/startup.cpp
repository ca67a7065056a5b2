#include "engine/commands/startup.h"

#include <omp.h>

#include <algorithm>
#include <new>

#include "engine/commands/command_loop.h"
#include "engine/commands/configuration_file.h"
#include "engine/commands/diversion.h"
#include "engine/commands/options.h"
#include "engine/commands/output.h"
#include "engine/core/clock.h"
#include "engine/core/files.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/core/state.h"
#include "engine/generator/release.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/solver/persa_adapters.h"
#include "engine/solver/solver_log.h"
#include "engine/solver/user_library.h"

namespace {

constexpr const char* VERSION = "15.0.1.9";
constexpr const char* RELEASEDATE = "23 Sep 14";

void writeBanner(ENGINESTATE& state) {
  int unit = state.io.DIVERTFILE;
  WRITELINE(state, unit, std::string("  TALMO/WIN32 ") + VERSION + " (" + RELEASEDATE + ")");
  WRITEBLANKLINES(state, unit, 1);
  char version[64] = "", date[64] = "";
  QSgetVersionInfo(version, date);
  std::string built(date);
  WRITELINE(state, unit,
            std::string("  PERSA API ") + version + " (" + built.substr(0, built.find_first_of("\r\n")) +
                ")");
  WRITEBLANKLINES(state, unit, 1);
}

// The script that opens every session, if there is one.
void READAUTOTM(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  int unit = FOPENC(state, "AUTOTM.DAT", FILE_READ);
  if (unit == 0) return;
  io.TAKEDEPTH = 1;
  io.TAKESTACK[1] = io.INUNIT = unit;
  io.CMDLEN = 0;
}

void endSession(WORKSPACE& work, ENGINESTATE& state) {
  while (state.io.DIVDEPTH > 0) DORVRT(work, state);
  CLOSETAKES(work, state);
  RLSCOMPANDGEN(work, state);
  FREELIBRARY(state);
  DELETEPERSA(state);
}

} // namespace

void INIT(ENGINESTATE& state) {
  // The fields' own initialisers are the starting values.
  state.~ENGINESTATE();
  new (&state) ENGINESTATE();
  DEFAULTOPTIONS(state);
  state.host.SESSIONSTARTSECS = CLOCKSECONDS();
  state.host.SESSIONSTARTDAY = DATETODAY();
  LOADMYUSERDLL(state);
}

int TALMO(ENGINESTATE& state, void* context) {
  state.host.HOSTMODE = HOST_CONSOLE;
  state.host.GUICONTEXT = context;
  bool found, error;
  writeBanner(state);
  GETCONFIG(state, "", "", found, error);
  if (error) ERRMSH(state, 132);

  WORKSPACE work;
  constexpr int64_t MEGABYTE = 1048576 / sizeof(int32_t);
  int64_t words = std::min<int64_t>(state.options.MXMEMB * MEGABYTE, HUGECOUNT);
  if (!CREATEWORKSPACE(work, words)) return 0;
  state.memory.MEMTOTAL = static_cast<int>(words);
  INTMEM(work, state);
  READAUTOTM(state);
  COMMND(work, state, context);
  endSession(work, state);
  state.memory.WORKBASE = nullptr;
  DELETEWORKSPACE(work);
  PRINTB();
  return 1;
}

void WNDPARAM(ENGINESTATE& state) {
  state.host.GUISESSION = true;
}

int TALMHEAPSZ(ENGINESTATE& state, long long bytes) {
  return state.memory.MEMTOTAL = static_cast<int>(std::clamp<long long>(bytes / 8 * 2, 0, HUGECOUNT));
}

int GETSCALARCLASS(WORKSPACE& work, ENGINESTATE& state, std::string_view name) {
  int variable;
  if (FINDNAMEINDEX(work, state, name, variable) != NAME_SCALAR) return -1;
  return ints(work, state, state.vars.VARSTATE)[variable];
}

void FREELIBRARY(ENGINESTATE& state) {
  if (state.host.MYUSERLIB) FREEMYUSERDLL(state);
}

int POLLINTERRUPT(ENGINESTATE& state) {
  std::atomic<int>& latch = state.progress.INTLATCH;
  if (latch > 0 || omp_get_thread_num() != 0) return latch;
  double now = MONOTONICSECONDS();
  if (now - state.progress.LASTPOLL < 0.05) return 0;
  state.progress.LASTPOLL = now;

  int stop = 0;
  USERINTERRUPT(state.host.GUICONTEXT, stop);
  int reason = stop ? STOP_USER : TIMELIMITREACHED(state) ? STOP_TIME : 0;
  int none = 0;
  if (reason > 0) latch.compare_exchange_strong(none, reason);
  return latch;
}

bool ATWARNBOX(ENGINESTATE& state, std::string_view text) {
  if (text.empty())
    return WARN(
        "TALMO has encountered an @WARN function in the model. Please press the OK button to continue, or "
        "press Cancel to halt the solver.");
  return WARN(text.substr(0, state.options.LINLEN - 1));
}
