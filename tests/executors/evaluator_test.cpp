#include "engine/core/evaluator.h"

#include <gtest/gtest.h>

#include <array>

#include "engine/executors/machine.h"
#include "tests/support/sample_program.h"

// A row's value is left less right, whatever the variables are at; a condition sees the member's indices.
TEST(Evaluator, ComputesRowsAndConditions) {
  SampleProgram sample;
  ENGINESTATE& state = sample.state;
  auto value = reals(state, state.vars.VARPOINT);
  value[1] = 5;
  EVALRESULT row = EVALINSTR(state, state.program.INSTRLIST, 37, HUGECOUNT, nullptr, 0);
  EXPECT_EQ(row.VALUE, 3); // N = @SIZE( PROD) - 1
  EXPECT_EQ(row.STATUS, 0);
  EXPECT_TRUE(row.UNKNOWN);
  EXPECT_EQ(value[1], 5);

  value[4] = 7;
  value[7] = 4;
  const int members[] = {1, 2};
  EXPECT_EQ(EVALINSTR(state, state.program.INSTRLIST, 113, HUGECOUNT, members, 2).VALUE,
            5); // BAL( A, B)

  sample.put(state.sets.SETCONDCODE, codewords("PUSHATX 2 PUSHATX 1 PUSHN {1} ADD CMPEQ")); // &2 #EQ# &1 + 1
  MACHINE condition(state, state.sets.SETCONDCODE, EVALUATION);
  for (auto [tuple, holds] : {std::pair{std::array{1, 2}, 1}, {std::array{1, 3}, 0}}) {
    condition.tuple = tuple.data();
    condition.run(1, 9);
    EXPECT_EQ(condition.record.RESULT, holds);
  }
}
