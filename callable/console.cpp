// Text, lines and questions of the embedding build: output goes to standard output, input comes from the
// program's GETCALLINPUT. The program `talmo` has a terminal, and functions of its own in place of the weak
// ones.
#include <unistd.h>

#include <algorithm>
#include <cstdio>

#include "callable/talmo.h"
#include "engine/core/files.h"
#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/input.h"
#include "engine/session/output.h"

namespace {

thread_local std::string question; // that the next line answers

void PUTTEXT(std::string_view text) {
  std::fwrite(text.data(), 1, text.size(), stdout);
}

void PUTLINE(std::string_view text) {
  PUTTEXT(text);
  std::fputc('\n', stdout);
}

// Captions belong to someone who watches commands at the terminal, not into a script's output. A program has
// STATUPD and NWATSUPC, and the terminal is its own.
void showCaption(ENGINESTATE& state, std::string_view text) {
  const bool wanted = state.host.HOSTMODE == HOST_CONSOLE && state.options.TERSEO < 2;
  text = text.substr(0, text.find('\0'));
  if (wanted && isatty(STDOUT_FILENO))
    WRITELINE(state, state.io.TERMUNIT, text.substr(0, state.io.LINEWIDTH));
}

} // namespace

void PRINTB() {
  std::fflush(stdout);
}

void TEXTOUTF(std::string_view text, bool newline, bool direct) {
  if (direct)
    question = text; // the program shows it
  else
    newline ? PUTLINE(text) : PUTTEXT(text);
}

void EVENTLOOP(void* context, std::string& line, bool& quit) {
  constexpr int USUAL = 4096;
  int room, length = USUAL;
  do { // again for a line that is longer than the room for it
    room = length;
    line.assign(question, 0, room - 1);
    line.resize(room);
    length = GETCALLINPUT(context, line.data(), room);
  } while (length > room);
  question.clear();
  line.resize(std::max(length, 0));
  DROPUTF8MARK(line);
  quit = length < 0;
}

std::string READCL() {
  return {};
}

[[gnu::weak]] std::string GETRSPC(void* context, std::string_view prompt, bool) {
  std::string answer;
  bool quit;
  TEXTOUTF(prompt, true, true);
  EVENTLOOP(context, answer, quit);
  return answer;
}

[[gnu::weak]] void MORE(void* context) {
  GETRSPC(context, "...More...", false);
}

void GETRTIC(std::string_view, int, double&, bool&) {}

bool WARN(std::string_view text) {
  PUTLINE(text);
  return false;
}

int PAWS(ENGINESTATE& state, std::string_view text) {
  GETRSPC(state.host.GUICONTEXT, text, false);
  return 0;
}

bool MARKASPERSAMODEL(ENGINESTATE& state) {
  const int unit = state.io.OUTFILE;
  WRITELINE(state, unit, "");
  WRITELINE(state, unit, " The model appears to be using PERSA syntax.");
  const std::string answer =
      GETRSPC(state.host.GUICONTEXT, " Do you wish to process it using the PERSA compiler?", false);
  WRITELINE(state, unit, "");
  return UPCASECHAR(FIRSTNONBLANK(answer)) == 'Y';
}

void RECORD(ENGINESTATE& state, int mode) {
  IOSTATE& io = state.io;
  if (mode == 0)
    SIGERROR(state.host.GUICONTEXT, state.errors.LASTERROR, io.CAPTUREBUF.data(), int(io.CAPTUREBUF.size()));
  io.CAPTUREBUF.clear();
  io.CAPTUREFLAG = mode != 0;
}

void QSBPOST(ENGINESTATE& state, int, std::string_view caption) {
  showCaption(state, caption);
}
void SETPANE0LOCK2(ENGINESTATE& state, std::string_view text) {
  showCaption(state, " " + std::string(text));
}

void SIGBOXF(void* context, std::string_view text) {
  PRINTB();
  SIGBOXF(context, text.data(), int(text.size()));
}

void USERINTERRUPT(void* context, int& flag) {
  USERINTERRUPT(context, &flag);
}

int GETPTRNAMES(void* context, int pointer, std::vector<std::string>& names) {
  int capacity = 100, count = 0;
  std::string buffer;
  for (;;) {
    buffer.assign(std::size_t(capacity) * NAMEWIDTH, ' ');
    if (int refused = GETPTRNAMES(context, pointer, capacity, NAMEWIDTH, buffer.data(), &count))
      return refused;
    if (count <= capacity) break;
    capacity = count;
  }
  names.clear();
  for (int i = 0; i < count; ++i) {
    std::string name = buffer.substr(std::size_t(i) * NAMEWIDTH, NAMEWIDTH);
    names.push_back(name.substr(0, name.find_last_not_of(' ') + 1));
  }
  return 0;
}

int PUTPTRSET(void* context, int pointer, const std::vector<std::string>& members) {
  std::string buffer;
  for (std::string name : members) {
    name.resize(NAMEWIDTH, ' ');
    buffer += name;
  }
  return PUTPTRSET(context, pointer, int(members.size()), NAMEWIDTH, buffer.data());
}
