/*
 * Runs the line editor in a child process behind a pseudo-terminal, while the parent types keys
 * and waits for the line that the child prints back between angle brackets. One child serves all
 * cases, so its history passes from one to the next and their order matters.
 */
#include "console/line_editor.h"

#include <gtest/gtest.h>
#include <pty.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>

#include "tests/support/terminal.h"

namespace {

TEST(LineEditor, CallsBackAndChangesEarlierLines) {
  int file;
  const pid_t child = forkpty(&file, nullptr, nullptr, nullptr);
  if (child == 0) {
    setenv("TERM", "xterm", 1);
    std::string line;
    while (true) {
      // The child leaves by _exit, so that it doesn't run on into the parent's part of the test.
      if (!LINEEDITOR.takes() || !LINEEDITOR.next(": ", line)) _exit(0);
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
  // Ctrl-D ends the input: next() fails and the child leaves with status 0, which waitpid then
  // reports.
  terminal.type("\x04");
  int status = 1;
  EXPECT_EQ(waitpid(child, &status, 0), child);
  EXPECT_EQ(status, 0);
  close(file);
}

} // namespace
