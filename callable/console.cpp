// Text, lines and questions of the embedding build: output goes to standard output, input comes from the
// program's GETCALLINPUT.
#include <termios.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <utility>

#include "callable/talmo.h"
#include "engine/core/files.h"
#include "engine/core/name_tables.h"
#include "engine/core/state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/input.h"
#include "engine/session/output.h"

namespace {

std::string lastLine; // of the terminal, when it is a prompt

void PUTTEXT(std::string_view text) {
  std::fwrite(text.data(), 1, text.size(), stdout);
}

void PUTLINE(std::string_view text) {
  PUTTEXT(text);
  std::fputc('\n', stdout);
}

// One line of the program's; false when there is none any more.
bool readLine(void* context, std::string& line) {
  // Longer than any line that the engine takes, so that it can tell that something is missing.
  constexpr int CAPACITY = 4096;
  line.resize(CAPACITY);
  int length = GETCALLINPUT(context, line.data(), CAPACITY);
  lastLine.clear();
  line.resize(std::clamp(length, 0, CAPACITY));
  DROPUTF8MARK(line);
  return length >= 0;
}

// While it lives, the terminal does not show what is typed.
class HIDDENTYPING {
public:
  HIDDENTYPING() {
    hidden_ = isatty(STDIN_FILENO) && tcgetattr(STDIN_FILENO, &before_) == 0;
    if (!hidden_) return;
    termios silent = before_;
    silent.c_lflag &= ~static_cast<tcflag_t>(ECHO);
    tcsetattr(STDIN_FILENO, TCSAFLUSH, &silent);
  }
  ~HIDDENTYPING() {
    if (!hidden_) return;
    tcsetattr(STDIN_FILENO, TCSAFLUSH, &before_);
    PUTLINE("");
  }

private:
  termios before_{};
  bool hidden_;
};

// Captions belong to someone who watches the terminal, not into a script's output.
void showCaption(ENGINESTATE& state, std::string_view text) {
  bool wanted = showsProgress(state.host.HOSTMODE) || state.options.TERSEO < 2;
  text = text.substr(0, text.find('\0'));
  if (wanted && isatty(STDOUT_FILENO))
    WRITELINE(state, state.io.TERMUNIT, text.substr(0, state.io.LINEWIDTH));
}

// Asks whoever sits at the terminal, also while a script is read; without a terminal there is no answer.
void askUser(ENGINESTATE& state, std::string_view question) {
  IOSTATE& io = state.io;
  io.CMDLEN = 0;
  if (!isatty(STDIN_FILENO)) return TEXTOUTF(question, true, true);
  const int script = std::exchange(io.INUNIT, io.TERMUNIT);
  PROMPTREAD(state, question);
  io.INUNIT = script;
}

} // namespace

void PRINTB() {
  std::fflush(stdout);
}

void TEXTOUTF(std::string_view text, bool newline, bool direct) {
  bool prompt = direct && !newline;
  if (prompt && !isatty(STDIN_FILENO)) return;
  newline ? PUTLINE(text) : PUTTEXT(text);
  lastLine = prompt ? text : "";
  if (direct) std::fflush(stdout);
}

void EVENTLOOP(void* context, std::string& line, bool& quit) {
  quit = !readLine(context, line);
}

std::string READCL() {
  return lastLine;
}

void MORE(void* context) {
  if (!isatty(STDIN_FILENO)) return;
  std::string line;
  TEXTOUTF("...More...", true, true);
  readLine(context, line);
}

std::string GETRSPC(void* context, std::string_view prompt, bool secret) {
  std::string answer;
  TEXTOUTF(prompt, true, true);
  if (secret) {
    HIDDENTYPING hidden;
    readLine(context, answer);
  } else {
    readLine(context, answer);
  }
  return answer;
}

void GETRTIC(std::string_view, int, double&, bool&) {}

bool WARN(std::string_view text) {
  PUTLINE(text);
  return false;
}

int PAWS(ENGINESTATE& state, std::string_view text) {
  askUser(state, text);
  return 0;
}

bool MARKASPERSAMODEL(ENGINESTATE& state) {
  IOSTATE& io = state.io;
  WRITELINE(state, io.OUTFILE, "");
  WRITELINE(state, io.OUTFILE, " The model appears to be using PERSA syntax.");
  WRITELINE(state, io.OUTFILE, " Do you wish to process it using the PERSA compiler?");
  askUser(state, "  ");
  WRITELINE(state, io.OUTFILE, "");
  return io.CMDLEN > 0 && io.CMDLINE[io.CMDPOS - 1] == 'Y';
}

void RECORD(ENGINESTATE& state, int mode) {
  IOSTATE& io = state.io;
  if (mode == 0)
    SIGERROR(state.host.GUICONTEXT, state.errors.LASTERROR, io.CAPTUREBUF.data(),
             static_cast<int>(io.CAPTUREBUF.size()));
  io.CAPTUREBUF.clear();
  io.CAPTUREFLAG = mode != 0;
}

void QSBPOST(ENGINESTATE& state, int, std::string_view caption) {
  showCaption(state, caption);
}
void SETPANE0LOCK2(ENGINESTATE& state, std::string_view text) {
  showCaption(state, " " + std::string(text));
}

void SIGBOXF(std::string_view text) {
  PRINTB();
  SIGBOXF(text.data(), static_cast<int>(text.size()));
}

void USERINTERRUPT(void* context, int& flag) {
  USERINTERRUPT(context, &flag);
}

int GETPTRNAMES(void* context, int pointer, std::vector<std::string>& names) {
  int capacity = 100, count = 0;
  std::string buffer;
  for (;;) {
    buffer.assign(static_cast<std::size_t>(capacity) * NAMEWIDTH, ' ');
    if (int refused = GETPTRNAMES(context, pointer, capacity, NAMEWIDTH, buffer.data(), &count))
      return refused;
    if (count <= capacity) break;
    capacity = count;
  }
  names.clear();
  for (int i = 0; i < count; i++) {
    std::string name = buffer.substr(static_cast<std::size_t>(i) * NAMEWIDTH, NAMEWIDTH);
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
  return PUTPTRSET(context, pointer, static_cast<int>(members.size()), NAMEWIDTH, buffer.data());
}
