/*
 * Runs a whole session around either the command loop or the solving of one model. Both go through
 * one frame, which prints the banner, reads the configuration, creates the work area, runs the
 * given step and releases everything. INIT has to set up the state beforehand, since it rebuilds
 * it from nothing. The return value tells only whether there was memory; how the commands or the
 * model fared comes back in a separate flag.
 */
#include "engine/commands/startup.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <new>

#include "engine/commands/command_loop.h"
#include "engine/commands/configuration_file.h"
#include "engine/compiler/model_stages.h"
#include "engine/core/clock.h"
#include "engine/core/files.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/executors/user_library.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/diversion.h"
#include "engine/session/hidden_model.h"
#include "engine/session/model_text.h"
#include "engine/session/options.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/release.h"
#include "engine/session/syntax_mode.h"
#include "engine/solver/SOLVER.h"

namespace {

constexpr const char* RELEASEDATE = "23 Sep 14";

void writeBanner(ENGINESTATE& state) {
  int unit = state.io.DIVERTFILE;
  WRITELINE(state, unit, std::string("  TALMO/WIN32 ") + TALMOVERSION + " (" + RELEASEDATE + ")");
  WRITEBLANKLINES(state, unit, 1);
  char version[64] = "", date[64] = "";
  (void)QSgetVersionInfo(version, date); // there always is one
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
  // The script becomes the first entry of the stack of input files, and commands are read from it.
  // Clearing CMDLEN leaves no rest of an earlier line to be read first.
  io.TAKESTACK[1] = io.INUNIT = unit;
  io.CMDLEN = 0;
}

// Banner, configuration and work area around what is done in between. 0: not enough memory.
template <class WORK>
[[nodiscard]] int session(ENGINESTATE& state, void* context, WORK&& run) {
  state.host.HOSTMODE = HOST_CONSOLE;
  state.host.GUICONTEXT = context;
  bool found, error;
  writeBanner(state);
  // This must come before BEGINSESSION, which sizes the work area by the option MXMEMB. An error
  // in the configuration is reported, and the session goes on.
  GETCONFIG(state, "", "", found, error);
  if (error) ERRMSH(state, MSG_CONFIGURATION);

  WORKSPACE work;
  // Without a work area neither the step nor ENDSESSION runs, so results that the step would set
  // keep the value the caller gave them.
  if (!BEGINSESSION(work, state)) return 0;
  run();
  ENDSESSION(state);
  PRINTB();
  return 1;
}

} // namespace

// Destroys the state and builds it anew in the same storage, so references to it stay usable but
// everything set before is lost. WNDPARAM, for one, has to be called after it, and it must not run
// while a session holds a work area.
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
  bool done;
  return RUNCOMMANDS(state, context, true, done);
}

int RUNCOMMANDS(ENGINESTATE& state, void* context, bool startup, bool& done) {
  return session(state, context, [&] {
    if (startup) READAUTOTM(state);
    done = COMMND(state, context);
  });
}

int SOLVEMODEL(ENGINESTATE& state, void* context, std::string_view text, bool& solved) {
  solved = false;
  return session(state, context, [&] {
    RUNGUARDED(state, [&](ENGINESTATE&) {
      // The text is tried as a hidden model first; only if it is none is it loaded as plain text
      // and its syntax mode chosen. If loading fails, `solved` stays false while the session still
      // ends in order.
      if (!TAKEHIDDENMODEL(state, text)) {
        if (!LOADMODEL(state, text)) return;
        SETSYNTAXMODE(state, ISLPTEXT(state));
      }
      // Cleared so that FAILED tells below only of errors from this run.
      state.errors.FAILED = false;
      const int status = SOLVER(state, {}) ? state.solution.SOLSTATUS : QS_NONE;
      const SOLUTIONSTATE& solution = state.solution;
      const bool whole = !solution.BROKENOFF && !state.errors.FAILED; // of a program that solves by itself
      // If the program did solves of its own, the final status does not count, only that it ran
      // through without a break or an error. Otherwise the status must be one of the three good
      // ones. WITHHELD overrules both.
      solved =
          (solution.OWNSOLVES > 0 ? whole
                                  : status == QS_OPTIMAL || status == QS_FEASIBLE || status == QS_LOCALOPT) &&
          !solution.WITHHELD;
    });
  });
}

// Asks for MXMEMB megabytes and halves the request until it is granted. For 32 that is 32 * 262144
// = 8388608 words; if only the third try succeeds, 2097152 words remain and the user is told 8
// megabytes. Halving stops below 64000 words. The cap HUGECOUNT is applied before the count is
// narrowed to int.
bool BEGINSESSION(WORKSPACE& work, ENGINESTATE& state) {
  constexpr int64_t MEGABYTE = 1048576 / sizeof(int32_t), LEAST = 64000;
  const int64_t wanted = std::min<int64_t>(state.options.MXMEMB * MEGABYTE, HUGECOUNT);
  int64_t words = wanted;
  while (!CREATEWORKSPACE(work, words))
    if ((words /= 2) < LEAST) return false;
  state.memory.MEMTOTAL = int(words);
  INTMEM(work, state);
  if (words < wanted) {
    const std::string& file = state.io.CFGPATH;
    const std::string where = file.empty() ? "" : " in " + file;
    SIGBOXF(state.host.GUICONTEXT,
            "The option MXMEMB" + where + " asks for " + std::to_string(wanted / MEGABYTE) +
                " megabytes, more than there are. Models get " + std::to_string(words / MEGABYTE) + ".");
  }
  return true;
}

// Needs a successful BEGINSESSION before each call, because WORKBASE is dereferenced untested and
// is null afterwards. The work area goes last, after diversions, input files, the model and the
// libraries have been closed or released.
void ENDSESSION(ENGINESTATE& state) {
  while (state.io.DIVDEPTH > 0) DORVRT(state);
  CLOSETAKES(state);
  RLSCOMPANDGEN(state);
  FREELIBRARY(state);
  DELETEPERSA(state);
  DELETEWORKSPACE(*state.memory.WORKBASE);
  state.memory.WORKBASE = nullptr;
}

void ANCHORENVIRONMENT() {
  for (const char* name :
       {"ODBCINI", "ODBCSYSINI", "TALMO_15_CNF_FILE", "TALMO_15_HOME", "TALMO_15_HIDE_KEY_FILE"}) {
    const char* path = std::getenv(name);
    // Relative paths are resolved against the current folder, so this has to run before the
    // program changes it. Started in /work, "my.cnf" becomes "/work/my.cnf". A value that names no
    // existing file is left as it is.
    if (path && FILEEXISTS(path)) setenv(name, std::filesystem::absolute(path).c_str(), 1);
  }
}

void WNDPARAM(ENGINESTATE& state) {
  state.host.GUISESSION = true;
}

int TALMHEAPSZ(ENGINESTATE& state, long long bytes) {
  // Rounds down to whole units of 8 bytes, two words each: 1001 bytes give 125 * 2 = 250 words.
  // Negative sizes give 0.
  return state.memory.MEMTOTAL = int(std::clamp<long long>(bytes / 8 * 2, 0, HUGECOUNT));
}

int GETSCALARCLASS(ENGINESTATE& state, std::string_view name) {
  int variable;
  if (FINDNAMEINDEX(state, name, variable) != NAME_SCALAR) return -1;
  return ints(state, state.vars.VARSTATE)[variable];
}

void FREELIBRARY(ENGINESTATE& state) {
  if (state.host.MYUSERLIB) FREEMYUSERDLL(state);
}
