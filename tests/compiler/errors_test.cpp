/*
 * Compiles short texts behind common declarations and compares the code that compile returns with
 * the expected message number. The texts stand in one table, which a single test walks through.
 * Accepted texts stand among the refused ones to mark where a rule ends: over PLAN, Y * F passes
 * because Y belongs to DAY, its last set, while X * F brings 26 because X belongs to PROD.
 */
#include <gtest/gtest.h>

#include "tests/compiler/words.h"

namespace {

// Builds nestings too deep to write out; a count of zero or less gives an empty text.
std::string repeated(int count, const std::string& text) {
  std::string all;
  while (count-- > 0) all += text;
  return all;
}

// A message of 0 means that the text must compile. Several texts may share a number when a rule
// can be broken in different ways. Limits are told apart by the shape of the nesting: 25 loops
// over STEP need 50 indices and bring 17, whereas 32 loops over PROD need just 32 indices but lie
// deeper, and bring 18.
struct CASE {
  int message;
  std::string text;
};

// Every message of the compiler outside the values of DATA sections, with a text that brings it about, and
// next to some a text that must pass. The sets PROD and DAY, STEP over PROD twice and PLAN over both, the
// attributes X, Y, Z and F, one each, and the submodel U are declared before it.
const CASE CASES[] = {
    {11, "N = * 3;"},
    {11, "N( 1) = 3;"},
    {11, "SETS PRODUCTS;"},
    {11, "TITLE >= 4;"},
    {11, "CALC: N = @SYSTEM( 'ls'); ENDCALC"},
    {11, "CALC: N, K = @ABS( 1); ENDCALC"},
    {11, "CALC: @OLE( 'F.xlsx') = @WRITEFOR( PROD: X, @WRITEFOR( PROD: X)); ENDCALC"},
    {11, "CALC: N = @ABS( @WRITEFOR( PROD: X)); ENDCALC"},
    {12, "N = ( 3 + 1;"},
    {12, "@FOR( PROD: X = 1;"},
    {12, "( N <= 4);"},
    {12, "CALC: @FOR( PROD: X = 1; ENDCALC"},
    {14, "N = " + repeated(200, "( ") + "1;"},
    {15, "N + 3;"},
    {15, "@FOR( PROD: X);"},
    {16, "CALC: X = @RANK( Z); ENDCALC"},
    {17, "N = " + repeated(25, "@SUM( STEP: ") + "1;"},
    {18, "N = " + repeated(32, "@SUM( PROD: ") + "1;"},
    {19, "N = @INDEX( STEP, A);"},
    {19, "N = @INDEX( PROD, A, B);"},
    {21, "X = 3;"},
    {22, "N <= 5 >= 3;"},
    {22, "@GIN( N) <= 3;"},
    {23, "N = @ABS( 1, 2);"},
    {23, "N = @POW( 1);"},
    {23, "N = @ABS();"},
    {23, "N = @PI( 1);"},
    {24, "N = @SUM( X: 1);"},
    {24, "N = @SIZE( X);"},
    {26, "@FOR( PROD( I, J): X( I) = 1);"},
    {26, "@FOR( STEP( I): X( I) = 1);"},
    {26, "@FOR( PROD: Z = 1);"},
    {26, "N = @SUM( PLAN: X * F);"},
    {26, "@FOR( DAY: @SUM( PROD: F) = 1);"},
    {26, "CALC: @WRITEFOR( PLAN: PROD); ENDCALC"},
    {26, "@FOR( PROD: [R] X = 1); DATA: @TEXT() = @WRITEFOR( PLAN: @DUAL( R)); ENDDATA"},
    {0, "N = @SUM( PLAN: Y * F) + @SUM( STEP: X);"},
    {0, "@FOR( DAY: X = Y);"}, // lists of the same length side by side
    {28, "[R] N = 1; N = R;"},
    {37, "[PROD] N = 1;"},
    {44, "CALC: @WHILE( N); ENDCALC"},
    {48, "@FILE( 'no/such/file')"},
    {50, "N = @SUM( PROD: @FOR( PROD: 1));"},
    {52, "N = @IN( X, 1);"},
    {83, "N = @STATUS();"},
    {246, "@SOLVE();"},
    {246, "INIT: @GEN(); ENDINIT"},
    {253, "@SET( 'TERSEO', 1);"},
    {253, "SETS: @CHARTBAR( X); ENDSETS"},
    {84, "CALC: @POINTER( 1) = @WRITEFOR( PROD: X); ENDCALC"},
    {161, "@FOR( PROD( X): N = 1);"},
    {161, "@FOR( DAY( I): @SUM( PROD( I): X( I)) = 1);"},
    {161, "@FOR( DAY( I): @SUM( PLAN( I, J): F( I, J)) = 1);"},
    {0, "@FOR( DAY( I): @SUM( PLAN( J, I): F( J, I)) = 1);"},
    {207, "N = 3);"},
    {208, "@WRITEFOR( PROD: X);"},
    {209, "CALC: @WRITE( N) = 3; ENDCALC"},
    {225, "CALC: N <= 3; ENDCALC"},
    {225, "CALC: N + 1 = 3; ENDCALC"},
    {225, "CALC: MAX = N; ENDCALC"},
    {240, "DATA: @TEXT() = @TABLE( X, STEP); ENDDATA"},
    {241, "CALC: " + repeated(64, "@IFC( N: ") + "N = 1;"},
    {242, "CALC: @ELSE N = 1; ENDCALC"},
    {242, "CALC: @IFC( N); ENDCALC"},
    {245, "CALC: @IFC( N: N = 1; ENDCALC"},
    {247, "N = U;"},
    {248, "SUBMODEL PROD: ENDSUBMODEL"},
    {248, "PROCEDURE PROD: ENDPROCEDURE"},
    {249, "SUBMODEL V: SUBMODEL W: ENDSUBMODEL"},
    {250, "CALC: @SOLVE( X); ENDCALC"},
    {255, "CALC: @SET( 'A', 1, 2); ENDCALC"},
    {260, "CALC: @BREAK; ENDCALC"},

    {282, "CALC: PROD = 3; ENDCALC"},
    {285, "CALC: N = @RANK( X); ENDCALC"},
    {286, "CALC: @SOLU( 1, 2, 3, 4); ENDCALC"},
    {335, "@SPCHANCE( 'S');"},
    {352, "CALC: CALC: ENDCALC"},
    {360, "PROCEDURE Q: N = 1; ENDPROCEDURE N = Q;"},
    {362, "@POSD( X);"},
};

TEST(CompilerErrors, EachTextBringsItsMessage) {
  // PROD and DAY have two members each, which is why X = Y can pass in a loop over DAY. N and K
  // are not declared here, so a text that uses them introduces them itself. The beginning must
  // compile: an error in it would hide the one that a text is meant to bring.
  const std::string before =
      "SETS: PROD/ A, B/: X; DAY/ 1, 2/: Y; STEP( PROD, PROD): Z; PLAN( PROD, DAY): F; "
      "ENDSETS SUBMODEL U: ENDSUBMODEL ";
  for (const auto& [message, text] : CASES) {
    Engine engine;
    // Each text has an engine of its own, so nothing that a failed compilation leaves behind can
    // affect the next. Just the first 80 characters are shown on failure, as the repeated texts
    // are long: the one with 200 parentheses has 406.
    EXPECT_EQ(compile(engine, before + text), message) << text.substr(0, 80);
  }
}

} // namespace
