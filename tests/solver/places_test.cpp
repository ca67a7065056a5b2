// A function or an operator means the same wherever it stands: in CALC, also in a loop long enough for a
// runner of its own, in a constraint, in an equation that is solved beforehand, and in conditions.
#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "engine/compiler/token_table.h"
#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "tests/support/solving_engine.h"

namespace {

// What a model says of R: its value, or the message that comes instead.
struct OUTCOME {
  // 0 when R has a value. Otherwise the number of the message, or -1 where the model ran without a
  // message but R is no scalar.
  int message = 0;
  double value = 0;
};

// An engine that puts the same sets before each model, so that a use can refer to S, A, B, D and T
// wherever it stands. S has 70 members for the long loops, D and T hold only some of the
// combinations.
class SOLVINGPLACES : public SolvingEngine {
public:
  SOLVINGPLACES() {
    state.options.TERSEO = 3;
    state.options.SCALEW = 1e300; // some functions have very large or small values
  }

  OUTCOME run(const std::string& model) {
    // A message of the model before would otherwise be taken for one of this model.
    state.errors.LASTERROR = 0;
    solve(("SETS: ONE/1/; S/1..70/: A; B/X Y Z/; D( B, B)/X Y, Y Z/; T( B, B, B) | &1 #LE# &2 #AND# &2 #NE# "
           "&3; ENDSETS\n" +
           model)
              .c_str());
    int variable;
    if (state.errors.LASTERROR) return {state.errors.LASTERROR};
    if (FINDNAMEINDEX(state, "R", variable) != NAME_SCALAR) return {-1};
    // Read from the values of the variables themselves, so this works the same for a model that
    // only calculates and for one that is optimized.
    return {0, reals(state, state.vars.VARPOINT)[variable]};
  }
};

std::string textOf(double value) {
  // 17 digits bring a double back exactly when the model text is read. The longest such text, with
  // sign, point and exponent, is well below 40 characters.
  char text[40];
  snprintf(text, sizeof text, "%.17g", value);
  return text;
}

// An expression of P1, P2 ... with values for them.
struct USE {
  std::string text;
  std::vector<double> arguments;

  // What gives the values: each has its name behind `before`.
  std::string given(const std::string& before) const {
    // With an empty `before` this gives "P1 = 0.5; P2 = 2; " for a DATA section. With "@FREE( " it
    // gives "@FREE( P1); P1 = 0.5; ", an equation for a free column, so that negative arguments
    // are possible too.
    std::string text;
    for (size_t i = 0; i < arguments.size(); ++i) {
      const std::string name = "P" + std::to_string(i + 1);
      text += before.empty() ? name : before + name + "); " + name;
      text += " = " + textOf(arguments[i]) + "; ";
    }
    return text;
  }
};

// Every function takes its arguments from these. Some need others to have a value.
constexpr double VALUES[] = {0.25, 0.5, 2, 3, 1, 0, -1, 7.5, 12, -2.5, 0.1 + 0.2, 0.29 * 100};
constexpr double STAMP = 1234567890;
// Added to the random picks from VALUES for functions that these suit badly, or to reach an end of
// their range: e to the 800 is too large for a double, and e to the -800 becomes 0. A code may
// stand here more than once. 0.29 * 100 is slightly less than 29 in a double, which shows whether
// all places round a day alike.
const std::pair<TOKENCODE, std::vector<double>> MORE[] = {
    {TK_YMD2STM, {2024, 2, 0.29 * 100, 13, 5, 7.5}},
    {TK_YMD2STM, {2024, 2, 30, 13, 5, 7.5}},
    {TK_STM2YR, {STAMP}},
    {TK_ROUNDUP, {100.5, -2}},
    {TK_EXP, {800}},
    {TK_EXP, {-800}},
    {TK_UNIFINV, {0.5, 2, 3}},
    {TK_TRIAINV, {0.5, 2, 2.5, 3}},
    {TK_PTRIAINV, {2, 3, 2.5, 0.5}},
    {TK_PHYPGINV, {10, 4, 3, 0.5}},
};

// The language has a syntax of its own for these.
const USE SINGLE[] = {
    {"#NOT# P1", {0}},
    {"- P1 ^ P2", {3, 2}},
    {"@SIZE( D)", {}},
    {"@IN( D, 'x', P1)", {2}},
    {"@IN( D, P1, P2)", {0.1 + 0.2 + 0.7, 2}},
    {"@IN( D, 'X', 'W') + @IN( B, 'Z')", {}},
    {"@INDEX( D, Y, Z)", {}},
    {"@INDEX( Z)", {}},
    {"@SUM( D( J, L) | L #GE# P1: J * L + P2)", {2, 5}},
    {"@SUM( S( J) | J #LE# P1: 1 / ( J - P2))", {9, 5}},
    {"@SUM( B( J): @MAX( T( J, L, M) | L #GE# P1: J + L * P2 + M))", {2, 5}},
    {"@SUM( B( J): @PROD( T( J, L, M): 1 + @SUM( T( M, L, N): N) * P1))", {2}},
    {"@SUM( S( J) | 1 / ( J - P1): J)", {9}},
    {"@IF( 2 * P1 - 2, 5, A( 71))", {1}},
    {"@PPOISCDF( @MAX( B( J): J * P1), P2 / 2)", {1, 7}},
    {"@IF( P1, A( 71), P2)", {0, 5}},
    {"@IF( P1, A( 71), P2)", {1, 5}},
    {"A( 70.0000001) + A( P1)", {3}},
};

// Writes calls of one token with P1, P2 ... as arguments. A token that is no loop, operator or
// function for models gets none, unless MORE names it.
std::vector<USE> usesOf(int code) {
  const TOKEN& token = TOKENTABLE[code];
  const bool infix = token.kind == TC_OPERATOR;
  std::vector<USE> uses;
  auto add = [&](const std::vector<double>& arguments) {
    // The text of a function brings its own opening parenthesis, an operator needs one: two
    // arguments give "@NAME( P1, P2)" or "( P1 + P2)".
    USE use{infix ? "(" : token.text, arguments};
    for (size_t i = 1; i <= arguments.size(); ++i)
      use.text += (i == 1 ? " P" : infix ? " " + std::string(token.text) + " P" : ", P") + std::to_string(i);
    use.text += ")";
    uses.push_back(use);
  };
  if (token.kind == TC_LOOP) {
    // The condition lets through all 70 members of S, then three, then one. With P2 = 0.5 the
    // terms run from -4.5 through 0 at J = 10 up to 30.
    for (double limit : {70., 3., 1.})
      uses.push_back({token.text + std::string(" S( J) | J #LE# P1: J * P2 - 5)"), {limit, 0.5}});
  } else if ((infix || token.kind == TC_FUNCTION) && token.flags & INMODEL && code != TK_USER) {
    // A fixed seed for each token gives the same arguments in each run, so a failure can be
    // repeated.
    std::mt19937 random(1);
    for (int i = 0; i < 12; ++i) {
      // Where any count is allowed, the twelve calls take 1, 3 and 5 arguments in turn.
      std::vector<double> arguments(token.ARGCOUNT == ANY_COUNT ? 1 + 2 * (i % 3) : token.ARGCOUNT);
      for (double& argument : arguments) argument = VALUES[random() % std::size(VALUES)];
      add(arguments);
    }
  }
  for (auto& [of, arguments] : MORE)
    if (of == code) add(arguments);
  return uses;
}

// Puts the use into each kind of place and expects what the plain assignment gave. If that gave a
// message, the places must give one too, and the value doesn't matter.
void compare(SOLVINGPLACES& solver, const USE& use, const OUTCOME& expected) {
  const std::string data = "DATA: K = 0; A = 7; " + use.given("") + "ENDDATA\n", &text = use.text;
  const std::string value = textOf(expected.value);
  // A condition has no value to read, so it compares the use with the expected number and lets R
  // become 3 only if they agree. The tolerance is relative for large values and absolute near 0.
  const std::string same = "@ABS( " + text + " - " + value + ") #LE# 1E-9 * ( 1 + @ABS( " + value + "))";
  // Here K and the arguments are columns with an equation each, not data, so they have to be
  // solved before the use can be worked out.
  const std::string equations = "DATA: A = 7; ENDDATA @FREE( K); K = 0; " + use.given("@FREE( ");
  // Each model with the value that R must get. 210 is 3 for each of the 70 members of S; the other
  // conditions run over the single member of ONE and give 3.
  const struct {
    std::string model;
    double value;
  } places[] = {
      {data + "CALC: R = @MAX( S: " + text + "); ENDCALC", expected.value},
      {data + "CALC: R = @SUM( ONE | " + same + ": 3); ENDCALC", 3},
      {data + "CALC: R = @SUM( S | " + same + ": 3); ENDCALC", 210},
      {data + "SETS: H( ONE) | " + same + "; ENDSETS CALC: R = 3 * @SIZE( H); ENDCALC", 3},
      {data + "MIN = R; @FREE( R); R >= 1 + " + text + ";", 1 + expected.value},
      {data + "MIN = R; @FREE( R); R >= @SUM( ONE | " + same + ": 3);", 3},
      {data + "@FREE( R); R = " + text + ";", expected.value},
      {equations + "MIN = R; @FREE( R); R >= 1 + " + text + ";", 1 + expected.value},
      {equations + "MIN = R; @FREE( R); R >= @SUM( ONE | " + same + ": 3);", 3},
      {equations + "@FOR( ONE | " + same + ": R = 3);", 3},
      {equations + "@FREE( R); R = " + text + ";", expected.value},
  };
  for (auto& [model, right] : places) {
    if (std::fabs(right) > 1e100) continue; // the end of a distribution, which no constraint takes
    const OUTCOME found = solver.run(model);
    // Others name the row in which the arithmetic failed.
    EXPECT_EQ(found.message != 0, expected.message != 0) << model << " message " << found.message;
    // A value is only there to compare if neither side has a message.
    if (found.message || expected.message) continue;
    EXPECT_NEAR(found.value, right, 1e-8 * (1 + std::fabs(right))) << model;
  }
  // What an @IF doesn't choose has no error.
  for (std::string model : {data + "CALC: R = @IF( K, " + text + ", 5); ENDCALC",
                            data + "CALC: R = @MAX( S: @IF( K, " + text + ", 5)); ENDCALC",
                            data + "MIN = R; R >= @IF( K, " + text + ", 5);",
                            equations + "MIN = R; R >= @IF( K, " + text + ", 5);",
                            equations + "MIN = R; R >= @SUM( ONE | @IF( K, " + text + ", 1): 5);"}) {
    // K is 0, so R is 5 each time, even for a use that fails when it stands alone.
    const OUTCOME found = solver.run(model);
    EXPECT_EQ(found.message, 0) << model;
    EXPECT_NEAR(found.value, 5, 1e-9) << model;
  }
}

TEST(Places, GiveTheSameValueOrMessage) {
  SOLVINGPLACES solver;
  auto compareAll = [&](const std::vector<USE>& uses, const char* of) {
    // Counts the uses that have a value. If all of them ended in messages, the places would agree
    // without a single number having been compared.
    int values = 0;
    for (const USE& use : uses) {
      const std::string data = "DATA: A = 7; " + use.given("") + "ENDDATA\n";
      // A plain assignment in CALC is the measure for all other places.
      const OUTCOME expected = solver.run(data + "CALC: R = " + use.text + "; ENDCALC");
      values += !expected.message;
      compare(solver, use, expected);
    }
    EXPECT_TRUE(uses.empty() || values > 0) << "no arguments in this test that suit " << of;
  };
  for (int code = 1; code <= NTOKENS; ++code) compareAll(usesOf(code), TOKENTABLE[code].text);
  // The uses with a syntax of their own run under both settings of LOOPOP, which must not change a
  // result.
  for (int loopop : {0, 1}) {
    solver.state.options.LOOPOP = loopop;
    compareAll(std::vector(std::begin(SINGLE), std::end(SINGLE)), "them");
  }
}

} // namespace
