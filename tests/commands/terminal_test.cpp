// The whole program with somebody at its terminal.
#include <pty.h>
#include <sys/wait.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "tests/support/terminal.h"

namespace {

// Starts the program in a folder of its own.
struct PROGRAM {
  explicit PROGRAM(const char* argument = nullptr) {
    process = forkpty(&file, nullptr, nullptr, nullptr);
    if (process != 0) return;
    setenv("TERM", "xterm", 1);
    execl(TALMO, "talmo", argument, nullptr);
    _exit(127);
  }
  // From here on Ctrl-C doesn't throw away what the program has written and nobody read yet. Each prompt ends
  // it.
  void keepOutput() {
    termios modes;
    tcgetattr(file, &modes);
    modes.c_lflag |= NOFLSH;
    tcsetattr(file, TCSANOW, &modes);
  }
  int end() {
    int status = -1;
    waitpid(process, &status, 0);
    close(file);
    return status;
  }
  int file;
  pid_t process;
};

struct Terminal : testing::Test {
  Terminal() : folder(testing::TempDir() + "talmo_terminal_" + std::to_string(getpid())) {
    std::filesystem::create_directory(folder);
  }
  ~Terminal() override { std::filesystem::remove_all(folder); }
  std::string folder;
};

TEST_F(Terminal, PauseOfAScriptWaits) {
  const std::string script = folder + "/script.tms";
  std::ofstream(script) << "PAUSE Look at this\nTIME\n";
  PROGRAM program(script.c_str());
  TERMINAL terminal(program.file);
  terminal.wait("Look at this");
  pollfd more{program.file, POLLIN, 0};
  char rest[8];
  while (poll(&more, 1, 300) == 1) // the end of that line
    ASSERT_LT(read(program.file, rest, sizeof rest), 3);
  terminal.type("\r");
  terminal.wait("Session time");
  EXPECT_EQ(program.end(), 0);
}

TEST_F(Terminal, InterruptEndsAListingAndKeepsTheModel) {
  const std::string model = folder + "/model.tmt";
  std::ofstream text(model);
  text << "MODEL:\nMAX = X;\nX <= 4;\n";
  for (int i = 0; i < 200000; ++i) text << "! line " << i << ";\n";
  text << "END\n";
  text.close();
  PROGRAM program;
  TERMINAL terminal(program.file);
  terminal.waitForEditor();
  terminal.type(("TAKE " + model + "\r").c_str());
  terminal.waitForEditor();
  terminal.type("LOOK ALL\r");
  terminal.wait("! line 100;");
  program.keepOutput();
  terminal.type("\x03\x03");
  terminal.wait("<...truncated...>");
  terminal.wait("A user interrupt occurred.");
  terminal.waitForEditor();
  kill(program.process, SIGINT); // at the prompt there is nothing to stop
  terminal.type("GO\r");
  terminal.wait("optimal solution found");
  terminal.waitForEditor();
  terminal.type("LOOK 1\r");
  terminal.wait("MAX = X;");
  terminal.waitForEditor();
  terminal.type("QUIT\r");
  EXPECT_EQ(program.end(), 0);
}

} // namespace
