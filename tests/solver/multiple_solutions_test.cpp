#include <gtest/gtest.h>

#include "engine/commands/model_text.h"
#include "engine/commands/startup.h"
#include "engine/core/name_tables.h"
#include "engine/core/solution_values.h"
#include "engine/solver/SOLVER.h"
#include "engine/solver/multiple_solutions.h"

TEST(MultipleSolutions, StayToBeComparedAndRestored) {
  ENGINESTATE state;
  WORKSPACE work;
  INIT(state);
  state.host.HOSTMODE = HOST_CONSOLE;
  state.options.TERSEO = 2;
  state.options.KBESTS = 3;
  ASSERT_TRUE(CREATEWORKSPACE(work, 1'000'000));
  INTMEM(work, state);
  // SIZE is fixed, so the solver does not know it.
  LOADMODEL(work, state,
            "MAX = 5 * A + 4 * B + 3 * C;\n2 * A + 3 * B + C <= SIZE;\nSIZE = 5;\n"
            "@BIN( A); @BIN( B); @BIN( C);\n");
  SOLVER(work, state, RUN_SOLVE, 0, nullptr, 0, 0, "", 1);
  EXPECT_EQ(GETMULTIMIPOBJVALS(state), (std::vector<double>{9, 8, 7}));
  std::vector<double> values;
  EXPECT_TRUE(GETMULTIMIPTRADEOFFS(work, state, "C", values));
  EXPECT_EQ(values, (std::vector<double>{0, 1, 1}));
  EXPECT_FALSE(GETMULTIMIPTRADEOFFS(work, state, "D", values));

  EXPECT_EQ(state.solution.OBJVALUE, 9);
  EXPECT_EQ(RESTOREMULTISOL(work, state, 3), 0);
  EXPECT_EQ(state.solution.OBJVALUE, 7);
  int variable;
  double value, redcost;
  FINDNAMEINDEX(work, state, "A", variable);
  GETVARBOUNDS(work, state, variable, 1, value, redcost);
  EXPECT_EQ(value, 0);
  EXPECT_EQ(RESTOREMULTISOL(work, state, 4), 2);
  EXPECT_EQ(RESTOREMULTISOL(work, state, 0), 2);
  EXPECT_EQ(state.solution.OBJVALUE, 7);
  DELETEWORKSPACE(work);
}
