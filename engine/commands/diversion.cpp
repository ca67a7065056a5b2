/*
 * Redirects the engine's output to files and its command input from files, each with a stack of
 * units in state.io. DODIVE saves the current DIVERTFILE before it puts the new unit in its place,
 * and DORVRT takes the saved one back, so diversions nest and end in reverse order. DOTAKE stacks
 * the new input unit itself, and CLOSETAKES drops all of them at once and returns to the terminal.
 * The slots of both stacks count from 1, and a depth of 0 means that nothing is stacked.
 */
#include "engine/commands/diversion.h"

#include <string>

#include "engine/commands/arguments.h"
#include "engine/commands/input.h"
#include "engine/commands/output.h"
#include "engine/core/files.h"
#include "engine/messages/errmsh.h"

int DODIVE(WORKSPACE&, ENGINESTATE& state, std::string_view name, std::string_view mode) {
  IOSTATE& io = state.io;
  // Tested before the prompt and the opening, so that a full stack neither asks for a name nor
  // leaves a file open.
  if (io.DIVDEPTH >= io.DIVMAX) return DIVERT_TOODEEP;
  // Declared outside the block because `name` is only a view and points into this string until the
  // end.
  std::string asked;
  if (name.empty()) {
    SKIPCMDTOKEN(state);
    PROMPTREAD(state, "File name?");
    // CMDPOS counts from 1 and CMDLEN is the last position: with 3 and 8 this takes 6 characters
    // from index 2. An empty answer leaves the name empty, which ends as DIVERT_NOFILE.
    if (io.CMDLEN > 0) asked = io.ORIGLINE.substr(io.CMDPOS - 1, io.CMDLEN - io.CMDPOS + 1);
    name = asked;
  }
  const bool append = !mode.empty() && (mode[0] == 'a' || mode[0] == 'A');
  const int unit = name.empty() ? 0 : FOPENC(state, name, append ? FILE_APPEND : FILE_WRITE);
  if (unit == 0) {
    state.errors.MSGBUF = name;
    return DIVERT_NOFILE;
  }
  // Reached only with an open unit, so a failure leaves the stack and the present output as they
  // were.
  io.DIVSAVED[++io.DIVDEPTH] = io.DIVERTFILE;
  io.DIVERTFILE = unit;
  return DIVERT_DONE;
}

void DORVRT(WORKSPACE&, ENGINESTATE& state) {
  IOSTATE& io = state.io;
  if (io.DIVDEPTH < 1) return;
  int unit = io.DIVERTFILE;
  io.DIVERTFILE = io.DIVSAVED[io.DIVDEPTH--];
  // OUTFILE must stay open, as output may return to it; only other units are closed.
  if (unit != io.OUTFILE) CLOSEOUTPUT(state, unit);
}

// Without a file the current input simply goes on. With one, the unit becomes both the top of the
// stack and the current input.
void DOTAKE(WORKSPACE& work, ENGINESTATE& state) {
  constexpr int MSG_TOODEEP = 6;
  IOSTATE& io = state.io;
  if (io.TAKEDEPTH >= io.TAKEMAX) return ERRMSH(work, state, MSG_TOODEEP);
  int unit = FILEPROMPT(work, state, FILE_READ);
  if (unit == 0) return;
  io.TAKESTACK[++io.TAKEDEPTH] = io.INUNIT = unit;
  // Marks the present line as used up, so that nothing left on it is taken for a command.
  io.CMDLEN = 0;
  io.CMDPOS = 1;
}

// Closes from the innermost file outwards. Slots without a positive unit are skipped, and input
// returns to the terminal even when nothing was stacked.
void CLOSETAKES(WORKSPACE&, ENGINESTATE& state) {
  IOSTATE& io = state.io;
  for (; io.TAKEDEPTH > 0; io.TAKEDEPTH--)
    if (io.TAKESTACK[io.TAKEDEPTH] > 0) FCLOSEC(state, io.TAKESTACK[io.TAKEDEPTH]);
  io.INUNIT = io.TERMUNIT;
}
