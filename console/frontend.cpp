// What the command-line program answers when the engine asks it: lines of standard input, and Ctrl-C.

#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <string>

#include "callable/talmo.h"
#include "console/frontend.h"

namespace {

std::atomic<bool> interrupted = false;

void onInterrupt(int signal) {
  if (!interrupted.exchange(true)) return;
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
    ssize_t got = read(STDIN_FILENO, buffer_, sizeof buffer_);
    position_ = 0;
    size_ = got > 0 ? got : 0;
    if (got < 0 && errno == EINTR) {
      if (!interrupted.exchange(false)) return true;
      std::fputc('\n', stdout);
      return false;
    }
    ended_ = got <= 0;
    if (ended_ && isatty(STDIN_FILENO)) std::fputc('\n', stdout); // behind the prompt
    return true;
  }

  char buffer_[65536];
  std::size_t position_ = 0, size_ = 0;
  bool ended_ = false;
};

INPUT input;

} // namespace

const LINESOURCE* EDITOR = nullptr;

void LISTENTOINTERRUPTS() {
  struct sigaction action {};
  action.sa_handler = onInterrupt;
  sigaction(SIGINT, &action, nullptr);
}

int GETCALLINPUT(void*, char* line, int capacity) {
  // Pressed while a script ran, but not while something could be stopped: the script ends.
  if (interrupted.exchange(false) && !isatty(STDIN_FILENO)) return -1;
  std::string text;
  if (!(EDITOR && EDITOR->takes() ? EDITOR->next(text) : input.next(text))) return -1;
  int length = std::min(capacity, static_cast<int>(text.size()));
  std::memcpy(line, text.data(), length);
  return length;
}

void USERINTERRUPT(void*, int* flag) {
  *flag = interrupted.exchange(false);
}

void SIGBOXF(const char* text, int length) {
  std::printf("%.*s\n", length, text);
}

void SIGERROR(void*, int, const char*, int) {}
void STATUPD(void*, int, int) {}
void NWATSUPC(void*, int[16], double[16]) {}
void WINDOZ() {}

// There is no memory of this program that a model could mean.
int GETPTRVALS(void*, int, int, double*) {
  return 1;
}
int PUTPTRVALS(void*, int, int, const double*) {
  return 1;
}
int GETPTRNAMES(void*, int, int, int, char*, int*) {
  return 1;
}
int PUTPTRSET(void*, int, int, int, const char*) {
  return 1;
}
