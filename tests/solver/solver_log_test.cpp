#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/commands/model_text.h"
#include "engine/commands/startup.h"
#include "engine/solver/SOLVER.h"
#include "engine/solver/solver_log.h"

TEST(SolverLog, HoldsTheLastRun) {
  ENGINESTATE state;
  WORKSPACE work;
  INIT(state);
  state.host.HOSTMODE = HOST_CONSOLE;
  state.options.TERSEO = 2;
  ASSERT_TRUE(CREATEWORKSPACE(work, 1'000'000));
  INTMEM(work, state);
  const std::string name =
      std::filesystem::temp_directory_path() / ("solver_log_" + std::to_string(getpid()));
  ASSERT_EQ(SETSOLVERLOG(state, name), 0);
  for (const char* model : {"MAX = X;\nX <= 3;\n", "MIN = X ^ 3 + Y;\nX + Y >= 3;\nX <= 2;\n"}) {
    LOADMODEL(work, state, model);
    SOLVER(work, state, RUN_SOLVE, 0, nullptr, 0, 0, "", 1);
  }
  std::ifstream log(name);
  std::string first, last;
  std::getline(log, first);
  EXPECT_EQ(first, "Solving a nonlinear model: 2 rows, 2 columns, 3 linear coefficients");
  for (std::string line; std::getline(log, line);) last = line;
  EXPECT_EQ(last, "Status 8");
  std::filesystem::remove(name);
  EXPECT_EQ(SETSOLVERLOG(state, "/no/such/folder/log"), 1);
  DELETEWORKSPACE(work);
}
