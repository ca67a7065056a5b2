// A generation gives the same on any number of threads.
#include <gtest/gtest.h>

#include "engine/compiler/compiler.h"
#include "engine/generator/ZNEWFILE_P.h"
#include "engine/generator/generation.h"
#include "engine/scalarisation/TALMOF05.h"
#include "engine/session/environment.h"
#include "engine/session/model_text.h"
#include "engine/session/persa_adapters.h"
#include "tests/support/engine.h"

namespace {

struct ARRAYS {
  std::vector<int> rows, frames, variables;
  LARGELIST<int> starts, words;
  LARGELIST<double> numbers;
  int objective, length;
  bool operator==(const ARRAYS&) const = default;
};

ARRAYS generate(const char* text, int threads) {
  Engine engine(8 << 20);
  auto& [work, state] = engine;
  CREATEPERSA(state);
  state.options.NTHRDS = threads;
  LOADMODEL(work, state, text);
  EXPECT_TRUE(COMPILE(work, state));
  EXPECT_TRUE(GENMODEL(work, state, 0, nullptr));
  EXPECT_EQ(SCALARIZEMODEL_P(work, state), 0);
  ARRAYS arrays{{}, {}, {}, state.scalar.ROWINSSTART, state.scalar.SCALARINS, state.scalar.SCALARCONST, 0, 0};
  arrays.objective = state.scalar.OBJINSSTART;
  arrays.length = state.scalar.OBJINSLEN;
  EXPECT_EQ(STRUCK_P(work, state, 0, nullptr), 0); // now with the variables of all rows
  auto take = [&](BLOCK<int> block, int count) {
    auto values = ints(work, state, block);
    return std::vector<int>(values.begin(), values.begin() + count);
  };
  arrays.rows = take(state.rows.NRTYPE, state.rows.NUMCON);
  arrays.frames = take(state.rows.HROWFRAMES, state.rows.NFRAMEWORDS);
  arrays.variables = take(state.rows.HROWVARS, state.rows.NROWVARWORDS);
  QSdeleteEnv(&state.gen.QSENV);
  return arrays;
}

TEST(Threads, MakeNoDifference) {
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
    for (int threads : {2, 8}) EXPECT_TRUE(generate(model, threads) == one) << threads;
  }
}

} // namespace
