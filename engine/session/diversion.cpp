/*
 * Redirects report output and command input by means of two stacks of file units. For output,
 * DIVERTFILE is the current unit and DIVSAVED holds those to return to; for input, the top of
 * TAKESTACK is itself the current unit, repeated in INUNIT. One file may stand on the output stack
 * several times, so it is closed when its last use is popped.
 */
#include "engine/session/diversion.h"

#include <algorithm>
#include <string>

#include "engine/core/files.h"
#include "engine/messages/errmsh.h"
#include "engine/session/arguments.h"
#include "engine/session/input.h"
#include "engine/session/output.h"

namespace {

bool inUse(const IOSTATE& io, int unit) {
  const int* saved = &io.DIVSAVED[1];
  return unit == io.DIVERTFILE || std::find(saved, saved + io.DIVDEPTH, unit) != saved + io.DIVDEPTH;
}

} // namespace

int DIVERTUNIT(const IOSTATE& io, std::string_view name) {
  // Full paths are compared, so two spellings of one file's name count as the same file.
  const std::string path = FULLPATHC(name);
  for (int unit = 1; unit <= int(io.OPENFILELIST.size()); ++unit)
    if (inUse(io, unit) && FULLPATHC(io.OPENFILELIST[unit - 1].path) == path) return unit;
  return 0;
}

FAILURE DODIVE(ENGINESTATE& state, std::string_view name, std::string_view mode) {
  IOSTATE& io = state.io;
  if (io.DIVDEPTH >= io.DIVMAX) return MSG_DIVERTTOODEEP;
  std::string asked;
  if (name.empty()) {
    SKIPCMDTOKEN(state);
    PROMPTREAD(state, "File name?");
    // `asked` owns the characters, as `name` is only a view; it has to live as long as `name` is
    // used.
    name = asked = GETCMDFILE(state);
  }
  const bool append = !mode.empty() && (mode[0] == 'a' || mode[0] == 'A');
  int unit = name.empty() ? 0 : DIVERTUNIT(io, name);
  // A file that is being diverted to already keeps its unit, and `mode` then has no effect.
  if (unit == 0) unit = FOPENC(state, name, append ? FILE_APPEND : FILE_REPLACE);
  if (unit == 0) {
    state.errors.MSGBUF = name;
    return MSG_DIVERTFAILED;
  }
  io.DIVSAVED[++io.DIVDEPTH] = io.DIVERTFILE;
  io.DIVERTFILE = unit;
  return 0;
}

void DORVRT(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  if (io.DIVDEPTH < 1) return;
  int unit = io.DIVERTFILE;
  io.DIVERTFILE = io.DIVSAVED[io.DIVDEPTH--];
  // Tested after the pop. With a file diverted to twice, the first DORVRT still finds it in
  // DIVSAVED and leaves it open; the second closes it.
  if (unit != io.OUTFILE && !inUse(io, unit)) CLOSEOUTPUT(state, unit);
}

SHOWNOUTPUT::SHOWNOUTPUT(IOSTATE& io) : io_(io), depth_(io.DIVDEPTH + 1) {
  io.DIVSAVED[++io.DIVDEPTH] = io.DIVERTFILE; // a model may write to the same file
  io.DIVERTFILE = io.OUTFILE;
}

SHOWNOUTPUT::~SHOWNOUTPUT() {
  if (io_.DIVDEPTH == depth_) io_.DIVERTFILE = io_.DIVSAVED[io_.DIVDEPTH--]; // else the model has ended it
}

void DOTAKE(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  if (io.TAKEDEPTH >= io.TAKEMAX) return ERRMSH(state, MSG_TAKETOODEEP);
  int unit = FILEPROMPT(state, FILE_READ);
  if (unit == 0) return;
  io.TAKESTACK[++io.TAKEDEPTH] = io.INUNIT = unit;
  // Forgets the rest of the line, so that the next command comes from the script.
  io.CMDLEN = 0;
  io.CMDPOS = 1;
}

void CLOSETAKES(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  for (; io.TAKEDEPTH > 0; --io.TAKEDEPTH)
    if (io.TAKESTACK[io.TAKEDEPTH] > 0) CLOSEINPUT(state, io.TAKESTACK[io.TAKEDEPTH]);
  io.INUNIT = io.TERMUNIT;
}

void CLOSEFILES(ENGINESTATE& state) {
  while (state.io.DIVDEPTH > 0) DORVRT(state);
  CLOSETAKES(state);
  RVRTOUT(state);
  for (int i = int(state.io.OPENFILELIST.size()); i > 0; --i) {
    // A copy, which keeps the loop's counter out of the call's reach.
    int unit = i;
    DISCARDFILE(state, unit);
  }
}
