/*
 * Checks the log that the solver writes to a file named with SETSOLVERLOG: that it describes the
 * latest run, that a run which can't open it says so, and that a failed write leaves the former
 * log in place. The name is set once and then holds for the runs that follow.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "engine/session/solver_log.h"
#include "tests/support/solving_engine.h"

TEST(SolverLog, HoldsTheLastRun) {
  SolvingEngine engine;
  ENGINESTATE& state = engine.state;
  const std::string name =
      std::filesystem::temp_directory_path() / ("solver_log_" + std::to_string(getpid()));
  ASSERT_EQ(SETSOLVERLOG(state, name), 0);
  for (const char* model : {"MAX = X;\nX <= 3;\n", "MIN = X ^ 3 + Y;\nX + Y >= 3;\nX <= 2;\n"}) {
    engine.solve(model);
  }
  std::ifstream log(name);
  std::string first, last;
  std::getline(log, first);
  // This is the second model, so the first one's log is gone. Its rows are the objective and X + Y
  // >= 3, while X <= 2 isn't counted. Y in the objective and both columns in the row make 3 linear
  // coefficients.
  EXPECT_EQ(first, "Solving a nonlinear model: 2 rows, 2 columns, 3 linear coefficients");
  for (std::string line; std::getline(log, line);) last = line;
  EXPECT_EQ(last, "Status 1");
  EXPECT_EQ(SETSOLVERLOG(state, "/no/such/folder/log"), MSG_NOFILE);
  EXPECT_EQ(state.host.SOLVERLOGNAME, name); // a refused name changes nothing
  std::filesystem::remove(name);
}

TEST(SolverLog, IsNamedByEveryRunThatCannotOpenIt) {
  SolvingEngine engine;
  ENGINESTATE& state = engine.state;
  state.options.MREGEN = 0;
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("log_folder_" + std::to_string(getpid()));
  std::filesystem::create_directory(folder);
  // The folder must still exist here, as a name that can't be opened is refused.
  ASSERT_EQ(SETSOLVERLOG(state, (folder / "log").string()), 0);
  engine.solve("MAX = X;\nX <= 1;\nX >= 2;\n");
  // From here on the accepted name can't be opened any more.
  std::filesystem::remove_all(folder);
  testing::internal::CaptureStdout();
  EXPECT_TRUE(SOLVER(state, {.mode = RUN_DEBUG}));
  const std::string told = testing::internal::GetCapturedStdout();
  EXPECT_NE(told.find("Unable to open file:\n    " + (folder / "log").string()), told.npos) << told;
}

TEST(SolverLog, StaysOnAFullDisk) {
  SolvingEngine engine;
  const std::string name = std::filesystem::temp_directory_path() / ("old_log_" + std::to_string(getpid()));
  // The temporary stream closes at the end of the line, so the text is in the file before the
  // solve.
  std::ofstream(name) << "old";
  ASSERT_EQ(SETSOLVERLOG(engine.state, name), 0);
  rlimit limit, whole;
  getrlimit(RLIMIT_FSIZE, &whole);
  // Without this the signal for a file beyond the limit would end the whole test program instead
  // of letting the write fail.
  std::signal(SIGXFSZ, SIG_IGN);
  // Only the soft limit drops to 0. The hard one stays, so the old limit can be set again.
  limit = {0, whole.rlim_max};
  setrlimit(RLIMIT_FSIZE, &limit);
  engine.solve("MAX = X;\nX <= 3;\n");
  setrlimit(RLIMIT_FSIZE, &whole);
  EXPECT_TRUE(engine.state.errors.FAILED); // it has been told
  std::string text;
  std::getline(std::ifstream(name), text);
  EXPECT_EQ(text, "old");
  std::filesystem::remove(name);
}
