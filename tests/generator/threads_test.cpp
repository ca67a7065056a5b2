// A generation gives the same on any number of threads, and whether loops run by columns or a member after
// the other.
#include <gtest/gtest.h>

#include "engine/compiler/compiler.h"
#include "engine/core/option_state.h"
#include "engine/executors/loop_columns.h"
#include "engine/generator/ZNEWFILE_P.h"
#include "engine/generator/generation.h"
#include "engine/scalarisation/TALMOF05.h"
#include "engine/session/environment.h"
#include "engine/session/model_text.h"
#include "engine/session/persa_adapters.h"
#include "tests/support/engine.h"

namespace {

// What one generation leaves behind, copied out so that it outlives the engine. The comparison is
// exact, also for doubles: a sum whose terms were added in another order could already make a
// difference.
struct ARRAYS {
  std::vector<int> rows, frames, variables;
  LARGELIST<int> starts, words;
  LARGELIST<double> numbers;
  int objective, length;
  std::vector<double> values;
  bool operator==(const ARRAYS&) const = default;
};

// Takes a model text through loading, compiling, generation and scalarisation on a fresh engine,
// so that no run can see what another one left.
ARRAYS generate(const char* text, int threads) {
  Engine engine(8 << 20);
  ENGINESTATE& state = engine.state;
  need(CREATEPERSA(state));
  state.options.NTHRDS = threads;
  need(LOADMODEL(state, text));
  EXPECT_TRUE(COMPILE(state));
  EXPECT_TRUE(GENMODEL(state, 0, nullptr));
  EXPECT_EQ(SCALARIZEMODEL_P(state), 0);
  // The scalar lists are copied before STRUCK_P is called, so they are what the scalarisation
  // gave. The two zeros are filled in below.
  ARRAYS arrays{{}, {}, {}, state.scalar.ROWINSSTART, state.scalar.SCALARINS, state.scalar.SCALARCONST,
                0,  0,  {}};
  arrays.objective = state.scalar.OBJINSSTART;
  arrays.length = state.scalar.OBJINSLEN;
  EXPECT_EQ(STRUCK_P(state, 0, nullptr), 0); // now with the variables of all rows
  auto take = [&](BLOCK<int> block, int count) {
    auto values = ints(state, block);
    // A block may be longer than what is in use, so just the counted words are compared.
    return std::vector<int>(values.begin(), values.begin() + count);
  };
  arrays.rows = take(state.rows.NRTYPE, state.rows.NUMCON);
  arrays.frames = take(state.rows.HROWFRAMES, state.rows.NFRAMEWORDS);
  arrays.variables = take(state.rows.HROWVARS, state.rows.NROWVARWORDS);
  auto values = reals(state, state.vars.VARPOINT);
  arrays.values.assign(values.begin(), values.begin() + state.vars.NUMVAR);
  EXPECT_EQ(QSdeleteEnv(&state.gen.QSENV), 0);
  return arrays;
}

TEST(Threads, MakeNoDifference) {
  // The first model has 150 * 150 = 22500 pairs in R and 11175 in L, which gives the threads
  // something to share. In the second A( I) comes out as I, but this is known only after its rows
  // have been solved one behind the other. The conditions then leave members 6 to 12000 in the
  // objective and 1 to 50 in the last loop.
  const char* models[] = {
      // loops over all combinations, over listed members, over one set; long sums with something around them
      "SETS: P/1..150/: Q; R( P, P): C, X; L( P, P) | &1 #LT# &2: Y; ENDSETS\n"
      "MIN = 3 * Z + @SUM( R( I, J): ( I + J) * X( I, J)) + Z * 2 + @SUM( L( I, J): Y( I, J) + X( J, I)) + "
      "W;\n"
      "@FOR( R( I, J) | I #NE# J: X( I, J) >= I - J);\n"
      "@FOR( L( I, J): [LOW] Y( I, J) + X( I, J) >= 1);\n"
      "@FOR( P( I): @SUM( R( I, J): X( I, J)) = Q( I); @SUM( L( J, I): Y( J, I)) <= 9);\n"
      "Z + W >= @MAX( P: Q); @FOR( P( I): @BND( 0, Q( I), I));",
      // conditions that wait for the first pass
      "SETS: P/1..12000/: Q, A; ENDSETS\n"
      "MIN = @SUM( P( I) | A( I) #GT# 5: Q( I)); A( 1) = 1;\n"
      "@FOR( P( I) | I #GT# 1: A( I) = A( I - 1) + 1);\n"
      "@FOR( P( I) | A( I) #LE# 50: Q( I) >= A( I));",
  };
  for (const char* model : models) {
    ARRAYS one = generate(model, 1);
    // The run on one thread is the measure for the others.
    for (int threads : {2, 8}) EXPECT_TRUE(generate(model, threads) == one) << threads;
  }
}

TEST(Columns, MakeNoDifference) {
  const std::string sets =
      "SETS: P/1..300/: A, B, N, X; F/1..3/: G, H; R( P, F): W, Y; L( P, P) | &1 + 1 #EQ# &2: D, Z; ENDSETS\n"
      "DATA: G = 3 1 2; ENDDATA\n"
      "CALC: @FOR( P( I): A( I) = @SIN( I); N( I) = 301 - I); @FOR( R( I, K): W( I, K) = A( I)/K); ENDCALC\n";
  const char* models[] = {
      // members that need what others, or other statements, have assigned
      "CALC: @FOR( P( I) | I #GT# 1: A( I) = A( I - 1) + I); @FOR( P( I): B( I) = A( I); X( I) = B( I)^2);\n"
      "@FOR( R( I, K): B( I) = W( I, K) + K); T = 0; @FOR( P( I): T = T + B( I)); @FOR( P( I): N( N( I)) = "
      "N( I));\n"
      "ENDCALC",
      "CALC: @FOR( P( I): B( I) = @SUM( F( K): W( I, K)*G( K)) - @PROD( F: G); A( I) = A( I)/2 + 1);\n"
      "@FOR( L( I, J): D( I, J) = @SUM( F( K): W( I, K)*W( J, K)) + @MAX( P( K) | K #LT# I: A( K)));\n"
      "@FOR( P( I) | A( I) #GT# 1: A( I) = @IF( I #EQ# 7, 0, 1/( I - 7))); ENDCALC",
      // data, variables and both side by side
      "DATA: H = 5, , 4; ENDDATA\n"
      "MIN = @SUM( P( I): A( I)*X( I)^2 - ( X( I) - I)*X( N( I)) + 3*V) + @SUM( P: B*X) + @SUM( F: G*H/3) + "
      "@SUM( P: A);\n"
      "@FOR( F( K): @SUM( P( I) | A( I) #GT# 0 #AND# N( I) #NE# K: W( I, K)*Y( I, K)) >= G( K));\n"
      "@FOR( P( I): @SUM( R( I, K): Y( I, K)) <= @SUM( L( I, J): Z( I, J)/( 2 + A( J))) + @PROD( F: G));\n"
      "@FOR( P( I) | I #LT# 9: @SUM( R( J, K) | J #EQ# I: Y( J, K)) + @MAX( F( K): Y( I, K)) <= 5);",
      "MIN = @SUM( P: X); X( 1) = 4; @FOR( P( I) | I #GT# 1: X( I) = @SUM( P( J) | J #LT# I: A( J)) + 1);\n"
      "@SUM( P( I): X( I)*Q) >= 1; @SUM( P( I) | X( I) #GT# 0: Y( I, 1)) >= 1;",
  };
  // The limit is shared by the whole program, so it is kept here and put back at the end. The
  // checks in between use EXPECT, which goes on after a failure and so still reaches that last
  // line.
  const int least = LOOPCOLUMNS::LEASTMEMBERS;
  for (const char* model : models) {
    // With a limit of 1 even the three members of F are enough for columns, and with HUGECOUNT the
    // 300 of P are too few. The two runs use one thread, so that the way loops are run is the one
    // thing that differs.
    LOOPCOLUMNS::LEASTMEMBERS = 1;
    const ARRAYS columns = generate((sets + model).c_str(), 1);
    LOOPCOLUMNS::LEASTMEMBERS = HUGECOUNT;
    EXPECT_TRUE(generate((sets + model).c_str(), 1) == columns) << model;
  }
  LOOPCOLUMNS::LEASTMEMBERS = least;
}

} // namespace
