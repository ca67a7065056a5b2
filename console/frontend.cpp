// What the command-line program answers when the engine asks it: lines of standard input or a script, what
// somebody types at the terminal, and Ctrl-C.
#include "console/frontend.h"

#include <poll.h>
#include <termios.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <utility>

#include "callable/talmo.h"
#include "engine/hostcalls/hostcalls.h"

namespace {

std::atomic<bool> interrupted = false;
bool mayEnd = true;

void onInterrupt(int signal) {
  if (!interrupted.exchange(true) || !mayEnd) return;
  // The engine has not asked since the last one: do as if nobody listened.
  std::signal(signal, SIG_DFL);
  std::raise(signal);
}

class INPUT {
public:
  bool next(std::string& line) {
    line.clear();
    while (!takeLine(line)) {
      if (ended_) return !line.empty();
      if (!refill()) {
        line.clear();
        return true;
      }
    }
    if (!line.empty() && line.back() == '\r') line.pop_back();
    return true;
  }

  bool isTerminal() const { return isatty(file); }
  int file = STDIN_FILENO;
  bool asksCommands = true; // else Ctrl-C is meant for what asks

private:
  // Appends what the buffer holds of the line; true when that is the end of it.
  bool takeLine(std::string& line) {
    const char* from = buffer_ + position_;
    const char* end = static_cast<const char*>(std::memchr(from, '\n', size_ - position_));
    line.append(from, end ? end : buffer_ + size_);
    position_ = end ? end + 1 - buffer_ : size_;
    return end != nullptr;
  }

  // false: Ctrl-C at the prompt, which drops the line.
  bool refill() {
    std::fflush(stdout);
    position_ = size_ = 0;
    pollfd ready{file, POLLIN, 0};
    if (poll(&ready, 1, -1) < 0 && errno == EINTR) {
      if (!(asksCommands ? interrupted.exchange(false) : interrupted.load())) return true;
      std::fputc('\n', stdout);
      return false;
    }
    const ssize_t got = read(file, buffer_, sizeof buffer_);
    size_ = got > 0 ? got : 0;
    ended_ = got <= 0;
    if (ended_ && isTerminal()) std::fputc('\n', stdout); // behind the prompt
    return true;
  }

  char buffer_[65536];
  std::size_t position_ = 0, size_ = 0;
  bool ended_ = false;
};

INPUT input;   // commands
INPUT answers; // from the terminal, while a script is read

// While it lives, the terminal does not show what is typed.
class HIDDENTYPING {
public:
  HIDDENTYPING() {
    hidden_ = tcgetattr(STDIN_FILENO, &before_) == 0;
    if (!hidden_) return;
    termios silent = before_;
    silent.c_lflag &= ~static_cast<tcflag_t>(ECHO);
    tcsetattr(STDIN_FILENO, TCSAFLUSH, &silent);
  }
  ~HIDDENTYPING() {
    if (!hidden_) return;
    tcsetattr(STDIN_FILENO, TCSAFLUSH, &before_);
    TEXTOUTF("", true, false);
  }

private:
  termios before_{};
  bool hidden_;
};

// The prompts of commands and model lines are for a terminal only, so that a script's output is the reports
// alone.
bool readLine(std::string prompt, std::string& line) {
  constexpr std::size_t PROMPTLENGTH = 2;
  if (prompt.size() > PROMPTLENGTH) {
    std::puts(prompt.c_str());
    prompt.clear();
  }
  if (EDITOR && EDITOR->takes()) {
    const bool read = EDITOR->next(prompt, line);
    interrupted = false; // Ctrl-C just before the editor took the keys was not meant for this line
    return read;
  }
  if (input.isTerminal()) std::fputs(prompt.c_str(), stdout);
  return input.next(line);
}

} // namespace

const LINESOURCE* EDITOR = nullptr;

void LISTENTOINTERRUPTS(bool mayend) {
  mayEnd = mayend;
  struct sigaction action {};
  action.sa_handler = onInterrupt;
  action.sa_flags = SA_RESTART; // or what is being written would be lost
  sigaction(SIGINT, &action, nullptr);
}

bool READSCRIPT(const std::string& path) {
  answers.file = dup(STDIN_FILENO);
  return std::freopen(path.c_str(), "r", stdin) != nullptr;
}

int GETCALLINPUT(void*, char* line, int capacity) {
  static std::string text;
  static bool waits = false; // for more room
  if (!std::exchange(waits, false)) {
    // Pressed while a script ran, but not while something could be stopped: the script ends.
    if (interrupted.exchange(false) && !input.isTerminal()) return -1;
    if (!readLine(line, text)) return -1;
  }
  const int length = int(text.size());
  waits = length > capacity;
  if (!waits) std::memcpy(line, text.data(), length);
  return length;
}

void USERINTERRUPT(void*, int* flag) {
  *flag = interrupted.exchange(false);
}

// Passwords stand in a script where they are asked for. Other questions are for whoever sits at the terminal,
// also while a script is read; without a terminal there is no answer.
std::string GETRSPC(void* context, std::string_view question, bool secret) {
  std::string answer;
  if (secret) {
    HIDDENTYPING hidden;
    bool quit;
    TEXTOUTF(question, true, true);
    EVENTLOOP(context, answer, quit);
    return answer;
  }
  std::puts(std::string(question).c_str());
  INPUT& terminal = input.isTerminal() ? input : answers;
  terminal.asksCommands = false;
  if (terminal.isTerminal()) terminal.next(answer);
  terminal.asksCommands = true;
  return answer;
}

void MORE(void* context) {
  if (input.isTerminal() || answers.isTerminal()) GETRSPC(context, "...More...", false);
}
