/*
 * Reads command lines, looks up their words in CMDTABLE and runs what is found, until QUIT or a
 * failure in an unattended batch session. COMMND() answers HELP and QUIT itself and checks the
 * flags of the entry; other commands go through RUNGUARDED(), which turns exceptions into
 * messages. A failure is noted in FAILED and dealt with when the next round begins.
 */
#include "engine/commands/command_loop.h"

#include <algorithm>
#include <new>
#include <utility>

#include "engine/commands/command_table.h"
#include "engine/commands/help.h"
#include "engine/core/fault.h"
#include "engine/core/files.h"
#include "engine/core/kept.h"
#include "engine/core/model_arrays.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/api_parameters.h"
#include "engine/session/arguments.h"
#include "engine/session/diversion.h"
#include "engine/session/input.h"
#include "engine/session/output.h"
#include "engine/session/syntax_mode.h"

namespace {

// HELP goes to the screen and into the file that output is diverted to.
void help(ENGINESTATE& state, int topic) {
  PRINTHELP(state, topic, state.io.OUTFILE);
  if (state.io.DIVERTFILE != state.io.OUTFILE) PRINTHELP(state, topic, state.io.DIVERTFILE);
}

void refuseWord(ENGINESTATE& state, int found) {
  constexpr int SHOWN = 64;
  const IOSTATE& io = state.io;
  state.errors.MSGBUF = io.CMDLINE.substr(io.CMDPOS - 1, std::min(SHOWN, io.CMDLEN - io.CMDPOS + 1));
  ERRMSH(state, found == CMD_AMBIGUOUS ? MSG_AMBIGUOUSCOMMAND : MSG_UNKNOWNCOMMAND);
}

} // namespace

void RUNGUARDED(ENGINESTATE& state, const std::function<void(ENGINESTATE&)>& command) {
  const KEPT working(state.host.WORKING, true);
  int message;
  try {
    command(state);
    return;
  } catch (const COMMANDDROPPED&) {
    return; // it was still asking
  } catch (const std::bad_alloc&) {
    message = MSG_NOMEMORY;
  } catch (...) { // a callback of a program may throw anything
    message = MSG_SERIOUS;
  }
  // An exception may leave a solve before its depth is counted down again, and the next command
  // has to start from 0.
  state.solution.SOLVEDEPTH = 0;
  ERRMSH(state, message);
  RLSCOMPANDGEN(state);
}

bool COMMND(ENGINESTATE& state, void* context) {
  constexpr int MOSTERRORS = 5;
  IOSTATE& io = state.io;
  SETSYNTAXMODE(state, false);
  state.host.GUICONTEXT = context;
  state.errors.FAILED = false;
  for (int errors = 0;;) {
    // The exchange clears the flag even outside batch mode, so an old failure can't end a batch
    // that is switched on later.
    if (std::exchange(state.errors.FAILED, false) && io.BATCHMODE) {
      if (!state.host.ATTENDED && !state.host.GUISESSION) return false;
      CLOSETAKES(state); // whoever typed them goes on
    }
    state.errors.ONCEMSGCOUNT = io.LISTED = 0;
    io.CMDLEN = io.CMDPOS = io.LINECOUNT = 0;
    PRINTB();
    SETSTABILITYFLAG(state, false);
    STSMEM(-state.memory.MEMFREE, state.memory.MEMTOTAL);
    io.CURPROMPT = io.CMDPROMPT;
    io.DLGPROMPT = 0;
    NEXTCMDLINE(state);
    if (io.CMDLEN == 0) continue;
    io.CURPROMPT = io.ASKPROMPT;

    bool whole;
    int found = FINDCOMMAND(state, whole);
    const bool helping = found > 0 && CMDTABLE[found].word == std::string_view("HELP");
    if (helping) {
      SKIPCMDTOKEN(state);
      char next = NEXTNONBLANK(state);
      if (next == ' ' || next == io.COMMENTCHAR) {
        help(state, 0);
        continue;
      }
      found = FINDCOMMAND(state, whole);
    }
    // A word typed in full ends a run of errors; an abbreviation that is understood leaves the
    // count as it is.
    if (whole) errors = 0;
    if (found < 1) {
      refuseWord(state, found);
      // Five wrong words are just refused. The sixth also closes the files that commands are taken
      // from, unless the lines come from the terminal.
      if (++errors <= MOSTERRORS) continue;
      errors = 0;
      if (io.INUNIT == io.TERMUNIT) continue;
      ERRMSH(state, MSG_TOOMANYERRORS);
      CLOSETAKES(state);
      continue;
    }
    if (helping) {
      help(state, found);
      continue;
    }

    const COMMAND& command = CMDTABLE[found];
    if (!(command.flags & BEGINSTEXT)) LIMITCMDLINE(state);
    if (state.text.MODELHIDDEN > 0 && !(command.flags & WHENHIDDEN)) {
      ERRMSH(state, MSG_HIDDEN);
      continue;
    }
    io.LINECOUNT = 0;
    PRINTB();
    // QUIT has no function in the table, so it must be caught before RUNGUARDED(). HELP QUIT has
    // been answered above.
    if (CMDTABLE[found].word == std::string_view("QUIT")) return true;
    if ((command.flags & NEEDSMODEL) && state.text.NLINES < 1) {
      ERRMSH(state, MSG_NOMODEL);
      continue;
    }
    SETSTABILITYFLAG(state, true);
    RUNGUARDED(state, command.run);
    (void)FLUSHC(state, io.DIVERTFILE); // what is lost is told when the file is closed
  }
}

void DBUSER(ENGINESTATE& state, int mode, std::string& user, std::string& password) {
  constexpr int LONGEST = 127;
  if (mode == 1) {
    // A caller that changes one of the two passes the stored string itself for the other: substr()
    // copies it first, so it is kept.
    state.io.DBUID = user.substr(0, LONGEST);
    state.io.DBPWD = password.substr(0, LONGEST);
  } else {
    user = state.io.DBUID;
    password = state.io.DBPWD;
  }
}
