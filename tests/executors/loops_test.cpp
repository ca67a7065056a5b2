#include "engine/executors/loops.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "engine/core/evaluator.h"
#include "engine/executors/XECUTES_P.h"
#include "engine/executors/member_index.h"
#include "tests/support/sample_program.h"

namespace {

constexpr int MEMBERS = 300, PAIRS = 5 * MEMBERS - 6;

// The sample's sets with many members: PROD has 300, STEP the pairs of members less than three apart.
struct LongSets : SampleProgram {
  LongSets() {
    state.vars.NTOPVARS = 0;
    need(GROWVARARRAYS(state, 3 * MEMBERS));
    put(state.sets.SETMEMBERCOUNT, {MEMBERS, 2});
    for (int i = 1; i <= MEMBERS; ++i) {
      for (int k = 0; k < 3; ++k) setdata(2 + 3 * (i - 1) + k, (i * (7 + k)) % 11 - 3 + 1.0 / i);
      for (int j = std::max(1, i - 2); j <= std::min(MEMBERS, i + 2); ++j) {
        const int pair[] = {i, j};
        (void)SET_HASH_ADD_MEMBER(state, 2, pair); // some are there
      }
    }
  }
};

// A CALC section runs long loops by columns, the evaluator a member after the other.
TEST(LongLoops, GiveTheSameValueByColumns) {
  LongSets program;
  const char* cases[] = {
      "PUSHZ 1 SETUP 1 top: GETNEXT @end LINEMARK 1 BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 3 1 ADD GOTO @top "
      "end: POPSET",
      "PUSHZ 1 SETUP 1 top: GETNEXT @end BEGCND BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 2 1 PUSHN {0} CMPGT "
      "ENDCND IFGOTO @top BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 2 1 SQRT PUSHX 1 DIV ADD GOTO @top end: "
      "POPSET",
      "PUSHINF NEGATE SETUP 1 top: GETNEXT @end BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 1 1 BEGSUBSCR PUSHX 1 "
      "ENDSUBSCR PUSHS 3 1 SUB MAX GOTO @top end: POPSET",
      "PUSHZ 1 SETUP 2 top: GETNEXT @end BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 1 1 BEGSUBSCR PUSHX 2 "
      "ENDSUBSCR PUSHS 2 1 MUL ADD GOTO @top end: POPSET",
      "PUSHZ 1 SETUP 2 top: GETNEXT @end PUSHX 1 PUSHX 2 CMPLT BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 1 1 "
      "NEGATE PUSHN {2} IF ADD GOTO @top end: POPSET",
      // The value of member 250 has an error, which the choice drops.
      "PUSHZ 1 SETUP 1 top: GETNEXT @end PUSHX 1 PUSHN {250} CMPEQ PUSHN {5} PUSHN {1} PUSHX 1 PUSHN "
      "{250} SUB DIV IF ADD GOTO @top end: POPSET",
      // Pairs whose second index is 7; the rest of the condition is passed over for the others.
      "PUSHZ 1 SETUP 2 top: GETNEXT @end BEGCND PUSHX 2 PUSHN {7} CMPEQ DUPETOS IFGOTO @and PUSHX 1 PUSHN "
      "{6} CMPGE AND and: ENDCND IFGOTO @top PUSHX 1 ADD GOTO @top end: POPSET",
  };
  for (const char* words : cases) {
    program.load({std::string("BEGROW PUSHV 1 ") + words + " SUB ENDROW 0", words});
    auto start = ints(program.state, program.state.program.EXPRSTART);
    const EVALRESULT expected =
        EVALINSTR(program.state, program.state.program.INSTRLIST, start[2], start[3] - 1, nullptr, 0);
    EXPECT_EQ(expected.STATUS, 0) << words;
    EXPECT_EQ(XECUTEPROC(program.state, start[1], start[2] - 1), 0) << words;
    EXPECT_EQ(reals(program.state, program.state.vars.VARPOINT)[1], expected.VALUE) << words;
  }
}

TEST(Loops, VisitTheMembersThatMatchTheOuterIndices) {
  LongSets program;
  ENGINESTATE& state = program.state;
  // @FOR( PROD( I): @SUM( STEP( I, J): ...)): the test of I stands in the head of the inner loop.
  program.load(
      {"SETUP 1 outer: GETNEXT @done SETUP 2 top: GETNEXT @end LINEMARK 1 BEGCND PUSHX 1 PUSHX 2 CMPEQ "
       "ENDCND IFGOTO @top GOTO @top end: POPSET GOTO @outer done: POPSET"});
  auto code = ints(state, state.program.INSTRLIST);
  auto visits = [&](SETLOOPS& loops) {
    int count = 0, pairs = 0;
    EXPECT_TRUE(loops.open(state, code, 1));
    while (loops.next()) {
      EXPECT_TRUE(loops.open(state, code, 5));
      for (; loops.next(); ++count) pairs += loops.INDEXSTACK[1] == loops.INDEXSTACK[2];
      loops.close();
    }
    EXPECT_EQ(pairs, PAIRS);
    return count;
  };
  SETLOOPS all, some;
  EXPECT_EQ(visits(all), MEMBERS * PAIRS);
  INDEXLOOPS(state);
  EXPECT_EQ(visits(some), PAIRS);
}

} // namespace
