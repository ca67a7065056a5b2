#include "console/line_editor.h"

#include <gtest/gtest.h>
#include <poll.h>
#include <pty.h>
#include <sys/wait.h>
#include <termios.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>

#include "engine/hostcalls/hostcalls.h"

namespace {

class TERMINAL {
public:
  explicit TERMINAL(int file) : file_(file) {}
  void type(const char* keys) { EXPECT_GT(write(file_, keys, strlen(keys)), 0); }
  void wait(const std::string& text) {
    pollfd ready{file_, POLLIN, 0};
    size_t place;
    while ((place = shown_.find(text)) == shown_.npos && poll(&ready, 1, 30000) == 1) {
      char part[1000];
      const ssize_t got = read(file_, part, sizeof part);
      if (got <= 0) break;
      shown_.append(part, got);
    }
    EXPECT_NE(place, shown_.npos) << text << " is missing in " << shown_;
    shown_.erase(0, place == shown_.npos ? place : place + text.size());
  }

  // Until the editor reads keys one by one; before that, the terminal itself acts on some.
  void waitForEditor() {
    wait("\r: ");
    termios now;
    for (int i = 0; i < 30000 && tcgetattr(file_, &now) == 0 && (now.c_lflag & ICANON); i++) usleep(1000);
  }

private:
  int file_;
  std::string shown_;
};

TEST(LineEditor, CallsBackAndChangesEarlierLines) {
  int file;
  const pid_t child = forkpty(&file, nullptr, nullptr, nullptr);
  if (child == 0) {
    setenv("TERM", "xterm", 1);
    std::string line;
    while (true) {
      TEXTOUTF(": ", false, true);
      if (!LINEEDITOR.takes() || !LINEEDITOR.next(line)) _exit(0);
      std::printf("<%s>\n", line.c_str());
    }
  }
  const struct {
    const char *keys, *line;
  } cases[] = {
      {"SET TERSEO 1\r", "<SET TERSEO 1>"},
      {"\x1b[A\x7f\x32\r", "<SET TERSEO 2>"}, // up, backspace
      {"GO\x1b[DN\r", "<GNO>"},               // left
      {"MODEL\x03", "<>"},                    // Ctrl-C drops it
      {"\x03", "<>"},                         // also an empty one
      {"HIDE secret\r", "<HIDE secret>"},
      {"\x1b[A\r", "<HIDE>"}, // passwords are not remembered
  };
  TERMINAL terminal(file);
  terminal.waitForEditor();
  for (const auto& c : cases) {
    terminal.type(c.keys);
    terminal.wait(c.line);
    terminal.waitForEditor();
  }
  terminal.type("\x04");
  int status = 1;
  EXPECT_EQ(waitpid(child, &status, 0), child);
  EXPECT_EQ(status, 0);
  close(file);
}

} // namespace
