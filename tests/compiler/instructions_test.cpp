#include <gtest/gtest.h>

#include "engine/compiler/compiler.h"
#include "engine/generator/release.h"
#include "engine/session/model_text.h"
#include "tests/compiler/words.h"
#include "tests/support/engine.h"

namespace {

// Compiles a text unit by unit; the answer is the first error code.
int compile(Engine& engine, std::string_view text) {
  auto& [work, state] = engine;
  RLSGENMODEL(work, state);
  LOADMODEL(work, state, text);
  RESETREADER(state);
  int next = ST_BEGIN, errpos, proc, code = 0;
  bool section, submodel = false, safe;
  while (next != ST_END && code == 0 && !textEnded(work, state)) {
    code = COMPILER(work, state, next, errpos, section, proc, submodel, 0, safe);
  }
  return code;
}

// What a text compiles to behind sets PROD and STEP and the scalar variable N, all in line 1.
std::string compiled(const std::string& text, int loopop = 0, int unarym = 1) {
  std::string before = "SETS: PROD/ A, B, C/: PRICE, CAP, X; STEP( PROD, PROD) | &2 #EQ# &1 + 1; ENDSETS "
                       "SUBMODEL U: N = 1; ENDSUBMODEL ";
  Engine engine;
  engine.state.options.LOOPOP = loopop;
  engine.state.options.UNARYM = unarym;
  if (int code = compile(engine, before)) return "error " + std::to_string(code) + " in what comes before";
  int start = engine.state.program.NUMINS;
  int code = compile(engine, before + text);
  return code > 0 ? "error " + std::to_string(code) : words(engine, start);
}

TEST(Instructions, WholeModel) {
  Engine engine;
  ASSERT_EQ(compile(engine, R"(SETS:
 PROD/ A, B, C/: PRICE, CAP, X;
 STEP( PROD, PROD) | &2 #EQ# &1 + 1;
ENDSETS
DATA:
 PRICE, CAP = 3 5  2 0  4 6;
ENDDATA
[PROFIT] MAX = @SUM( PROD( I): PRICE( I) * X( I));
N = @SIZE( PROD) - 1; ! that is 2;
@FOR( PROD( I) | CAP( I) #GT# 0: [LIM] X( I) <= CAP( I));
@FOR( STEP( I, J): [BAL] X( I) + 2 >= X( J));
@SUM( PROD( I) | I #LE# N: X( I)) = 3 * N;
@BND( 0, X( 2), 3);
)"),
            0);
  EXPECT_EQ(words(engine),
            "-1 -7 1 -16 8 5 1 6 1 7 21 -16 8 -59 4 1 -58 3 1 1 -59 4 1 -58 3 3 1 33 31 8 -21 10 -15 44 0 2 "
            "-1 -16 9 2 1 161 1 1 {1} 32 32 0 0 "
            "-3 -16 10 6 1 7 42 -16 10 -5 -59 4 1 -58 3 2 1 1 {0} 41 -4 9 -18 -1 -7 2 -16 10 "
            "-59 4 1 -58 3 3 1 -59 4 1 -58 3 2 1 32 0 1 8 -42 10 -2 "
            "-3 -16 11 6 2 7 31 -16 11 -1 -7 3 -16 11 -59 4 1 -58 3 3 1 1 {2} 31 -59 4 2 -58 3 3 1 32 0 -1 "
            "8 -31 10 -2 "
            "-1 -16 12 5 1 6 1 7 22 -16 12 -5 4 1 2 1 38 -4 9 -12 -59 4 1 -58 3 3 1 31 8 -22 10 -15 44 "
            "1 {3} 2 1 33 32 0 0 "
            "-1 -16 13 1 {0} -59 1 {2} -58 3 3 1 1 {3} -8 0 3");
}

struct CASE {
  const char* text;
  const char* words;
};

TEST(Instructions, Expressions) {
  const CASE cases[] = {
      {"A = 2 * 3 + 4;", "-1 2 2 1 {2} 1 {3} 33 1 {4} 31 32 0 0"},
      {"A - B - C <= 0;", "-1 2 2 2 3 32 2 4 32 1 {0} 32 0 1"},
      {"-N ^ 2 >= 0;", "-1 2 1 21 1 {2} 35 1 {0} 32 0 -1"},
      {"MIN = #NOT# N #AND# (N + 1);", "-1 2 1 22 2 1 1 {1} 31 -15 44 42 0 -2"},
  };
  for (auto [text, words] : cases) EXPECT_EQ(compiled(text), words) << text;
}

TEST(Instructions, Loops) {
  const CASE cases[] = {
      {"@FOR( PROD( I): @FOR( PROD( J): X( I) <= 1; X( J) >= 2); X( I) <= 9);",
       "-3 6 1 7 64 -3 6 1 7 37 -1 -59 4 1 -58 3 3 1 1 {1} 32 0 1 -1 -59 4 2 -58 3 3 1 1 {2} 32 0 -1 "
       "8 -37 10 -2 -1 -59 4 1 -58 3 3 1 1 {9} 32 0 1 8 -64 10 -2"},
      {"@FOR( PROD( I): X( I - 1) = 0);",
       "-3 6 1 7 25 -1 -59 4 1 1 {1} 32 -58 3 3 1 1 {0} 32 0 0 8 -25 10 -2"},
      {"N = @MAX( PROD: X);", "-1 2 1 11 21 6 1 7 13 -59 4 1 -58 3 3 1 44 8 -13 10 -15 69 32 0 0"},
      {"@FOR( PROD( I): @SUM( STEP( I, J): X( J)) = 0);",
       "-3 6 1 7 44 -1 5 1 6 2 7 22 -5 4 1 4 2 36 -4 9 -12 -59 4 3 -58 3 3 1 31 8 -22 10 -15 44 1 {0} 32 0 0 "
       "8 -44 10 -2"},
      {"@FOR( PROD( I): @SUM( STEP( I, J) | J #GT# 2: X( J)) = 0);",
       "-3 6 1 7 54 -1 5 1 6 2 7 32 -5 4 1 4 2 36 162 9 8 4 3 1 {2} 41 42 -4 9 -22 -59 4 3 -58 3 3 1 31 "
       "8 -32 10 -15 44 1 {0} 32 0 0 8 -54 10 -2"},
      {"@FOR( PROD: @GIN( X));", "-3 6 1 7 18 -1 -59 4 1 -58 3 3 1 -6 0 3 8 -18 10 -2"},
  };
  for (auto [text, words] : cases) EXPECT_EQ(compiled(text), words) << text;
}

// A head that names an index of an outer loop and a new one runs over the new one's set alone.
TEST(Instructions, Options) {
  EXPECT_EQ(compiled("@FOR( PROD( I): @FOR( STEP( I, J) | J #GT# 2: X( J) = 0));", 1),
            "-3 6 1 7 54 -3 6 1 7 43 -5 -63 4 1 4 2 -62 79 2 162 9 8 4 2 1 {2} 41 42 -4 9 -25 "
            "-1 -59 4 2 -58 3 3 1 1 {0} 32 0 0 8 -43 10 -2 8 -54 10 -2");
  EXPECT_EQ(compiled("N = -N ^ 2;", 0, 0), "-1 2 1 2 1 1 {2} 35 21 32 0 0");
}

TEST(Instructions, CalcSections) {
  const CASE cases[] = {
      {"@WHILE( N #LT# 5: N = N + 1; @SOLVE( U));",
       "-5 2 1 1 {5} 40 -4 9 20 -1 2 1 2 1 1 {1} 31 32 0 0 17 1 1 8 -28"},
      {"@IFC( N #GT# 1: N = 0; @ELSE N = 1);",
       "-5 2 1 1 {1} 41 -4 9 14 -1 2 1 1 {0} 32 0 0 8 12 -1 2 1 1 {1} 32 0 0"},
  };
  for (auto [text, words] : cases)
    EXPECT_EQ(compiled("CALC: " + std::string(text) + " ENDCALC"), words) << text;
}

} // namespace
