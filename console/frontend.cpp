// What the command-line program answers when the engine asks it: lines of standard input, and Ctrl-C.
#include "callable/frontend.h"

#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <cstring>

#include "console/interrupts.h"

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
    return true;
  }

  char buffer_[65536];
  std::size_t position_ = 0, size_ = 0;
  bool ended_ = false;
};

INPUT input;

} // namespace

void LISTENTOINTERRUPTS() {
  struct sigaction action {};
  action.sa_handler = onInterrupt;
  sigaction(SIGINT, &action, nullptr);
}

bool GETCALLINPUT(void*, std::string& line) {
  // Pressed while a script ran, but not while something could be stopped: the script ends.
  if (interrupted.exchange(false) && !isatty(STDIN_FILENO)) return false;
  return input.next(line);
}

void USERINTERRUPT(void*, int& flag) {
  flag = interrupted.exchange(false);
}

void SIGBOXF(std::string_view text) {
  std::printf("%.*s\n", static_cast<int>(text.size()), text.data());
}

void SIGERROR(void*, int, std::string_view) {}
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
int GETPTRNAMES(void*, int, std::vector<std::string>&) {
  return 1;
}
int PUTPTRSET(void*, int, const std::vector<std::string>&) {
  return 1;
}
