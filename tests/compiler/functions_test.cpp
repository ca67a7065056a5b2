/*
 * Follows each function of the language through the tables that must agree on it. The first test
 * goes from the token to its opcode and on to the numeric function, comparing argument counts. The
 * second asks the parser's states whether they admit the function.
 */
#include <gtest/gtest.h>

#include "engine/compiler/state_table.h"
#include "engine/executors/opcodes.h"
#include "platform/numerics/functions.h"

namespace {

// A function of the language has a row in three tables, which find each other by its name.
TEST(Functions, AreTheSameInAllTables) {
  for (const TOKEN& token : TOKENTABLE) {
    if (token.kind != TC_FUNCTION || token.flags & DATEFUNCTION) continue;
    const OPCODEROW* opcode = FINDOPCODE(token.TOKENOPCODE);
    ASSERT_TRUE(opcode) << token.text;
    // These have an opcode but are not looked up among the numeric functions.
    if (opcode->number == OP_USER || opcode->number == OP_STMNOW || opcode->number == OP_INTEGRAL) continue;
    const NUMERICFUNCTION* function = FUNCTIONBYOPCODE(opcode->number);
    ASSERT_TRUE(function) << token.text;
    EXPECT_EQ(function->arguments, token.ARGCOUNT) << token.text;
  }
}

TEST(Functions, StandWhereverAnOperandMay) {
  for (COMPILERSTATE state : {ST_STATEMENT, ST_ENDSETS, ST_ENDDATA, ST_ENDCALC, ST_OBJECTIVE, ST_RELATION,
                              ST_OPERATOR, ST_SIGN, ST_CALL, ST_COMMA, ST_CONDITION}) {
    // Literals are grouped by first character, so the functions are sought in the row for '@'.
    const std::vector<CANDIDATE>& admitted = TOKENSOFSTATE(state).literals['@'];
    for (const TOKEN& token : TOKENTABLE) {
      if (token.kind != TC_FUNCTION) continue;
      EXPECT_TRUE(
          std::any_of(admitted.begin(), admitted.end(), [&](auto& a) { return a.text == token.text; }))
          << token.text << " in state " << state;
    }
  }
}

} // namespace
