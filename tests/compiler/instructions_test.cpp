/*
 * Compiles model texts and compares the instructions, written out as words, with expected ones.
 * The first test takes a whole model. The others use a helper that cuts off the instructions of
 * the common declarations, so that a case shows what its own text adds. An expected string fixes
 * operand numbers and jump distances too, so a change to the instruction layout shows up in many
 * cases.
 */
#include <gtest/gtest.h>

#include "engine/core/option_state.h"
#include "tests/compiler/words.h"

namespace {

// What a text compiles to behind sets PROD and STEP and the scalar variable N, all in line 1.
std::string compiled(const std::string& text, int loopop = 0, int unarym = 1) {
  // N first appears here and so is variable 1. New names in a text go on from there: A is PUSHV 2,
  // B is 3 and C is 4.
  std::string before = "SETS: PROD/ A, B, C/: PRICE, CAP, X; STEP( PROD, PROD) | &2 #EQ# &1 + 1; ENDSETS "
                       "SUBMODEL U: N = 1; ENDSUBMODEL ";
  Engine engine;
  // Both options change the instructions made, so they must be set before compiling.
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
  // A row is its left side minus its right, and ENDROW tells the kind: 0 for =, 1 for <=, -1 for
  // >=, 2 for MAX, and 3 for @BND. A jump counts from the cell that holds its distance. In the
  // first loop GETNEXT 21 leads to POPSET when the set is used up, and GOTO -21 leads back to
  // GETNEXT. A number in braces takes two cells.
  EXPECT_EQ(words(engine),
            "BEGROW ROWNAME 1 LINEMARK 8 PUSHZ 1 SETUP 1 GETNEXT 21 LINEMARK 8 BEGSUBSCR PUSHX 1 "
            "ENDSUBSCR PUSHS 1 1 BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 3 1 MUL ADD GOTO -21 POPSET CLOSE 44 "
            "ENDROW 2 BEGROW LINEMARK 9 PUSHV 1 SIZE 1 PUSHN {1} SUB SUB ENDROW 0 BEGFOR LINEMARK 10 "
            "SETUP 1 GETNEXT 42 LINEMARK 10 BEGCND BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 2 1 PUSHN {0} CMPGT "
            "ENDCND IFGOTO -18 BEGROW ROWNAME 2 LINEMARK 10 BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 3 1 "
            "BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 2 1 SUB ENDROW 1 GOTO -42 POPSET ENDFOR BEGFOR LINEMARK 11 "
            "SETUP 2 GETNEXT 31 LINEMARK 11 BEGROW ROWNAME 3 LINEMARK 11 BEGSUBSCR PUSHX 1 ENDSUBSCR "
            "PUSHS 3 1 PUSHN {2} ADD BEGSUBSCR PUSHX 2 ENDSUBSCR PUSHS 3 1 SUB ENDROW -1 GOTO -31 POPSET "
            "ENDFOR BEGROW LINEMARK 12 PUSHZ 1 SETUP 1 GETNEXT 22 LINEMARK 12 BEGCND PUSHX 1 PUSHV 1 "
            "CMPLE ENDCND IFGOTO -12 BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 3 1 ADD GOTO -22 POPSET CLOSE 44 "
            "PUSHN {3} PUSHV 1 MUL SUB ENDROW 0 BEGROW LINEMARK 13 PUSHN {0} BEGSUBSCR PUSHN {2} "
            "ENDSUBSCR PUSHS 3 1 PUSHN {3} BND ENDROW 3");
}

// The expected words show no line marks, but the jumps count them. In the @MAX loop GETNEXT 13
// spans eleven cells shown and two for the mark.
struct CASE {
  const char* text;
  const char* words;
};

// With UNARYM at 1 the minus binds before the power, so -N ^ 2 has NEGATE ahead of POW. MIN ends
// its row with -2.
TEST(Instructions, Expressions) {
  const CASE cases[] = {
      {"A = 2 * 3 + 4;", "BEGROW PUSHV 2 PUSHN {2} PUSHN {3} MUL PUSHN {4} ADD SUB ENDROW 0"},
      {"A - B - C <= 0;", "BEGROW PUSHV 2 PUSHV 3 SUB PUSHV 4 SUB PUSHN {0} SUB ENDROW 1"},
      {"-N ^ 2 >= 0;", "BEGROW PUSHV 1 NEGATE PUSHN {2} POW PUSHN {0} SUB ENDROW -1"},
      {"MIN = #NOT# N #AND# (N + 1);", "BEGROW PUSHV 1 NOT PUSHV 1 PUSHN {1} ADD CLOSE 44 AND ENDROW -2"},
  };
  for (auto [text, words] : cases) EXPECT_EQ(compiled(text), words) << text;
}

// @MAX starts from minus infinity, so the first value replaces it. When STEP( I, J) reuses the
// outer I, the loop runs over all of STEP and compares its own first index, number 2, with index
// 1; J is therefore number 3. A further condition is skipped when this one fails: DUPETOS keeps a
// copy of the result, and IFGOTO 8 leads to ENDCND.
TEST(Instructions, Loops) {
  const CASE cases[] = {
      {"@FOR( PROD( I): @FOR( PROD( J): X( I) <= 1; X( J) >= 2); X( I) <= 9);",
       "BEGFOR SETUP 1 GETNEXT 64 BEGFOR SETUP 1 GETNEXT 37 BEGROW BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 3 1 "
       "PUSHN {1} SUB ENDROW 1 BEGROW BEGSUBSCR PUSHX 2 ENDSUBSCR PUSHS 3 1 PUSHN {2} SUB ENDROW -1 GOTO "
       "-37 POPSET ENDFOR BEGROW BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 3 1 PUSHN {9} SUB ENDROW 1 GOTO -64 "
       "POPSET ENDFOR"},
      {"@FOR( PROD( I): X( I - 1) = 0);",
       "BEGFOR SETUP 1 GETNEXT 25 BEGROW BEGSUBSCR PUSHX 1 PUSHN {1} SUB ENDSUBSCR PUSHS 3 1 PUSHN {0} "
       "SUB ENDROW 0 GOTO -25 POPSET ENDFOR"},
      {"N = @MAX( PROD: X);", "BEGROW PUSHV 1 PUSHINF NEGATE SETUP 1 GETNEXT 13 BEGSUBSCR PUSHX 1 "
                              "ENDSUBSCR PUSHS 3 1 MAX GOTO -13 POPSET CLOSE 69 SUB ENDROW 0"},
      {"@FOR( PROD( I): @SUM( STEP( I, J): X( J)) = 0);",
       "BEGFOR SETUP 1 GETNEXT 44 BEGROW PUSHZ 1 SETUP 2 GETNEXT 22 BEGCND PUSHX 1 PUSHX 2 CMPEQ ENDCND "
       "IFGOTO -12 BEGSUBSCR PUSHX 3 ENDSUBSCR PUSHS 3 1 ADD GOTO -22 POPSET CLOSE 44 PUSHN {0} SUB "
       "ENDROW 0 GOTO -44 POPSET ENDFOR"},
      {"@FOR( PROD( I): @SUM( STEP( I, J) | J #GT# 2: X( J)) = 0);",
       "BEGFOR SETUP 1 GETNEXT 54 BEGROW PUSHZ 1 SETUP 2 GETNEXT 32 BEGCND PUSHX 1 PUSHX 2 CMPEQ DUPETOS "
       "IFGOTO 8 PUSHX 3 PUSHN {2} CMPGT AND ENDCND IFGOTO -22 BEGSUBSCR PUSHX 3 ENDSUBSCR PUSHS 3 1 ADD "
       "GOTO -32 POPSET CLOSE 44 PUSHN {0} SUB ENDROW 0 GOTO -54 POPSET ENDFOR"},
      {"@FOR( PROD: @GIN( X));", "BEGFOR SETUP 1 GETNEXT 18 BEGROW BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 3 1 "
                                 "GIN ENDROW 3 GOTO -18 POPSET ENDFOR"},
  };
  for (auto [text, words] : cases) EXPECT_EQ(compiled(text), words) << text;
}

// A head that names an index of an outer loop and a new one runs over the new one's set alone, unless its set
// has a list of members.
TEST(Instructions, Options) {
  const std::string loops = "@FOR( PROD( I): @FOR( STEP( I, J) | J #GT# 2: X( J) = 0));";
  // STEP has a list of members, so the option must change nothing. PAIR has none: there the inner
  // loop runs over PROD, J becomes index 2 instead of 3, and IN 3 tests whether the pair belongs
  // to the set.
  EXPECT_EQ(compiled(loops, 1), compiled(loops, 0));
  EXPECT_EQ(compiled("SETS: PAIR( PROD, PROD); ENDSETS "
                     "@FOR( PROD( I): @FOR( PAIR( I, J) | J #GT# 2: X( J) = 0));",
                     1),
            "BEGFOR SETUP 1 GETNEXT 54 BEGFOR SETUP 1 GETNEXT 43 BEGCND STOPGEN PUSHX 1 PUSHX 2 BEGINGEN "
            "IN 3 DUPETOS IFGOTO 8 PUSHX 2 PUSHN {2} CMPGT AND ENDCND IFGOTO -25 BEGROW BEGSUBSCR PUSHX 2 "
            "ENDSUBSCR PUSHS 3 1 PUSHN {0} SUB ENDROW 0 GOTO -43 POPSET ENDFOR GOTO -54 POPSET ENDFOR");
  // With UNARYM at 0 the power comes first and NEGATE follows it, but the minus still binds before
  // a division: 10 / -N negates N alone.
  EXPECT_EQ(compiled("N = -N ^ 2;", 0, 0), "BEGROW PUSHV 1 PUSHV 1 PUSHN {2} POW NEGATE SUB ENDROW 0");
  EXPECT_EQ(compiled("N = 10 / -N * 5;", 0, 0),
            "BEGROW PUSHV 1 PUSHN {10} PUSHV 1 NEGATE DIV PUSHN {5} MUL SUB ENDROW 0");
}

// IFGOTO jumps when the condition is false. In the @WHILE it passes over the body to what follows,
// and GOTO -28 returns to BEGCND to test again. In the @IFC, IFGOTO 14 leads to the @ELSE part,
// and the first part ends with GOTO 12 to pass over it.
TEST(Instructions, CalcSections) {
  const CASE cases[] = {
      {"@WHILE( N #LT# 5: N = N + 1; @SOLVE( U));",
       "BEGCND PUSHV 1 PUSHN {5} CMPLT ENDCND IFGOTO 20 BEGROW PUSHV 1 PUSHV 1 PUSHN {1} ADD SUB ENDROW 0 "
       "SOLVE 1 1 GOTO -28"},
      {"@IFC( N #GT# 1: N = 0; @ELSE N = 1);",
       "BEGCND PUSHV 1 PUSHN {1} CMPGT ENDCND IFGOTO 14 BEGROW PUSHV 1 PUSHN {0} SUB ENDROW 0 GOTO 12 "
       "BEGROW PUSHV 1 PUSHN {1} SUB ENDROW 0"},
  };
  for (auto [text, words] : cases)
    EXPECT_EQ(compiled("CALC: " + std::string(text) + " ENDCALC"), words) << text;
}

} // namespace
