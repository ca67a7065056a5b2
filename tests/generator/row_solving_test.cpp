/*
 * Compiles and generates one small model per case and looks at whether X has been fixed and at
 * what value. Nothing is solved, so a fixed X comes from the generation itself. LEFT marks the
 * cases where X must stay open.
 */
#include <cmath>

#include "engine/compiler/compiler.h"
#include "engine/generator/generation.h"
#include "tests/support/solving_engine.h"

// An equation gives its variable a value before the solve only when no other value would do.
TEST(RowSolving, FixesWhatIsProven) {
  constexpr double LEFT = NAN; // to the solver
  struct {
    const char* rows;
    double value;
  } cases[] = {
      {"4 * X - 2 * X = 12.5;", 6.25},
      {"X + 0 / X = 2.5;", 2.5},
      {"X^2 = 2;", std::sqrt(2.0)},
      {"X^2 = 2; @FREE( X);", LEFT},
      {"X^2 = 2; @BND( -1.414213562, X, 2);", LEFT},
      {"X^3 = -27; @FREE( X);", -3},
      {"5 / X = 2;", 2.5},
      {"X / ( 1 + X) = 0.8;", 4},
      {"X / ( 1 - X) = 4;", LEFT},
      {"X / ( 1 - X) = 4; @BND( 0, X, 0.99);", 0.8},
      {"@SQRT( X - 20) = 1;", 21},
      {"@LOG( X - 100) = 1;", 100 + std::exp(1.0)},
      {"2^X = 1024;", 10},
      {"X - @SIN( X) / 2 = 1;", 1.498701133517848},
      {"( X - 1) * ( X - 100) * ( X - 104) = 0;", LEFT},
      {"@SMIN( X, 2) = 2;", LEFT},
      {"@SMAX( X, 2)^3 = 27;", 3},
      {"@TANH( X) = 1;", LEFT},
      {"X - 10 * ( X #GE# 12) = 5;", LEFT},
      {"0.33333333 * X = 1; @GIN( X);", 3},
      {"X = 10000 * 19.99; @GIN( X);", 199900},
      {"X = 3000000000; @GIN( X);", 3e9},
      {"X = -3; @BND( -5, X, CAP); CAP = 5;", -3},
  };
  for (auto& c : cases) {
    SolvingEngine engine;
    EXPECT_TRUE(LOADMODEL(engine.state, c.rows));
    ASSERT_TRUE(COMPILE(engine.state) && GENMODEL(engine.state, 0, nullptr)) << c.rows;
    const bool fixed = ints(engine.state, engine.state.vars.VARSTATE)[1] == VS_FIXED;
    // NaN differs even from itself, so LEFT has to be found with isnan.
    EXPECT_EQ(fixed, !std::isnan(c.value)) << c.rows;
    if (fixed) {
      EXPECT_NEAR(reals(engine.state, engine.state.vars.VARPOINT)[1], c.value, 1e-13 * std::fabs(c.value))
          << c.rows;
    }
  }
}
