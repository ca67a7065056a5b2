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
    GROWVARARRAYS(work, state, 3 * MEMBERS);
    put(state.sets.SETMEMBERCOUNT, {MEMBERS, 2});
    for (int i = 1; i <= MEMBERS; i++) {
      for (int k = 0; k < 3; k++) setdata(2 + 3 * (i - 1) + k, (i * (7 + k)) % 11 - 3 + 1.0 / i);
      for (int j = std::max(1, i - 2); j <= std::min(MEMBERS, i + 2); j++) {
        const int pair[] = {i, j};
        SET_HASH_ADD_MEMBER(work, state, 2, pair);
      }
    }
  }
};

// A CALC section runs long loops by columns, the evaluator a member after the other.
TEST(LongLoops, GiveTheSameValueByColumns) {
  LongSets program;
  const char* cases[] = {
      "5 1 6 1 top: 7 @end -16 1 -59 4 1 -58 3 3 1 31 8 @top end: 10",
      "5 1 6 1 top: 7 @end -5 -59 4 1 -58 3 2 1 1 {0} 41 -4 9 @top -59 4 1 -58 3 2 1 81 4 1 34 31 8 @top "
      "end: 10",
      "11 21 6 1 top: 7 @end -59 4 1 -58 3 1 1 -59 4 1 -58 3 3 1 32 44 8 @top end: 10",
      "5 1 6 2 top: 7 @end -59 4 1 -58 3 1 1 -59 4 2 -58 3 2 1 33 31 8 @top end: 10",
      "5 1 6 2 top: 7 @end 4 1 4 2 40 -59 4 1 -58 3 1 1 21 1 {2} 80 31 8 @top end: 10",
      // The value of member 250 has an error, which the choice drops.
      "5 1 6 1 top: 7 @end 4 1 1 {250} 36 1 {5} 1 {1} 4 1 1 {250} 32 34 80 31 8 @top end: 10",
      // Pairs whose second index is 7; the rest of the condition is passed over for the others.
      "5 1 6 2 top: 7 @end -5 4 2 1 {7} 36 162 9 @and 4 1 1 {6} 39 42 and: -4 9 @top 4 1 31 8 @top end: 10",
  };
  for (const char* words : cases) {
    program.load({std::string("-1 2 1 ") + words + " 32 0 0", words});
    auto start = ints(program.work, program.state, program.state.program.EXPRSTART);
    const EVALRESULT expected = EVALINSTR(program.work, program.state, program.state.program.INSTRLIST,
                                          start[2], start[3] - 1, nullptr, 0);
    EXPECT_EQ(expected.STATUS, 0) << words;
    EXPECT_EQ(XECUTEPROC(program.work, program.state, start[1], start[2] - 1), 0) << words;
    EXPECT_EQ(reals(program.work, program.state, program.state.vars.VARVALUE)[1], expected.VALUE) << words;
  }
}

TEST(Loops, VisitTheMembersThatMatchTheOuterIndices) {
  LongSets program;
  WORKSPACE& work = program.work;
  ENGINESTATE& state = program.state;
  // @FOR( PROD( I): @SUM( STEP( I, J): ...)): the test of I stands in the head of the inner loop.
  program.load(
      {"6 1 outer: 7 @done 6 2 top: 7 @end -16 1 -5 4 1 4 2 36 -4 9 @top 8 @top end: 10 8 @outer done: 10"});
  auto code = ints(work, state, state.program.INSTRLIST);
  auto visits = [&](SETLOOPS& loops) {
    int count = 0, pairs = 0;
    EXPECT_TRUE(loops.open(work, state, code, 1));
    while (loops.next()) {
      EXPECT_TRUE(loops.open(work, state, code, 5));
      for (; loops.next(); count++) pairs += loops.INDEXSTACK[1] == loops.INDEXSTACK[2];
      loops.close();
    }
    EXPECT_EQ(pairs, PAIRS);
    return count;
  };
  SETLOOPS all, some;
  EXPECT_EQ(visits(all), MEMBERS * PAIRS);
  INDEXLOOPS(work, state);
  EXPECT_EQ(visits(some), PAIRS);
}

} // namespace
