#include "console/line_editor.h"

#include <gtest/gtest.h>
#include <poll.h>
#include <pty.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>

#include "engine/hostcalls/hostcalls.h"

namespace {

// What the terminal shows until `text` has come.
std::string readUntil(int terminal, const std::string& text) {
  std::string shown;
  pollfd ready{terminal, POLLIN, 0};
  while (shown.find(text) == shown.npos && poll(&ready, 1, 10000) == 1) {
    char part[1000];
    const ssize_t got = read(terminal, part, sizeof part);
    if (got <= 0) break;
    shown.append(part, got);
  }
  return shown;
}

TEST(LineEditor, CallsBackAndChangesEarlierLines) {
  int terminal;
  const pid_t child = forkpty(&terminal, nullptr, nullptr, nullptr);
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
      {"HIDE secret\r", "<HIDE secret>"},
      {"\x1b[A\r", "<HIDE>"}, // passwords are not remembered
  };
  std::string shown = readUntil(terminal, ": ");
  for (const auto& c : cases) {
    ASSERT_GT(write(terminal, c.keys, strlen(c.keys)), 0);
    shown = readUntil(terminal, c.line);
    EXPECT_NE(shown.find(c.line), shown.npos) << shown;
  }
  EXPECT_EQ(write(terminal, "\x04", 1), 1);
  int status = 1;
  EXPECT_EQ(waitpid(child, &status, 0), child);
  EXPECT_EQ(status, 0);
  close(terminal);
}

} // namespace
