/*
 * Solves a choice among three yes-or-no columns for its three best answers, reads the objective
 * and the values of C across them, then makes one of them the current solution.
 */
#include <gtest/gtest.h>

#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/core/solution_values.h"
#include "engine/solver/multiple_solutions.h"
#include "tests/support/solving_engine.h"

TEST(MultipleSolutions, StayToBeComparedAndRestored) {
  SolvingEngine engine;
  ENGINESTATE& state = engine.state;
  state.options.KBESTS = 3;
  // SIZE is fixed, so the solver does not know it.
  engine.solve("MAX = 5 * A + 4 * B + 3 * C;\n2 * A + 3 * B + C <= SIZE;\nSIZE = 5;\n"
               "@BIN( A); @BIN( B); @BIN( C);\n");
  // A and B use 5 of SIZE and give 9, A and C give 8, B and C give 7. All three would use 6.
  EXPECT_EQ(GETMULTIMIPOBJVALS(state), (std::vector<double>{9, 8, 7}));
  std::vector<double> values;
  EXPECT_TRUE(GETMULTIMIPTRADEOFFS(state, "C", values));
  EXPECT_EQ(values, (std::vector<double>{0, 1, 1}));
  EXPECT_FALSE(GETMULTIMIPTRADEOFFS(state, "D", values));

  EXPECT_EQ(state.solution.OBJVALUE, 9);
  EXPECT_EQ(RESTOREMULTISOL(state, 3), 0);
  EXPECT_EQ(state.solution.OBJVALUE, 7);
  int variable;
  double value, redcost;
  EXPECT_EQ(FINDNAMEINDEX(state, "A", variable), NAME_SCALAR);
  GETVARBOUNDS(state, variable, 1, value, redcost);
  EXPECT_EQ(value, 0);
  // Answers count from 1 to 3, so 4 and 0 are refused and the third stays in place.
  EXPECT_EQ(RESTOREMULTISOL(state, 4), 2);
  EXPECT_EQ(RESTOREMULTISOL(state, 0), 2);
  EXPECT_EQ(state.solution.OBJVALUE, 7);
}
