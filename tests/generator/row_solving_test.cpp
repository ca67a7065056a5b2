#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "engine/executors/opcodes.h"
#include "engine/executors/tuple_positions.h"
#include "engine/generator/row_solving.h"

namespace {

std::vector<int> constant(double value) {
  std::vector<int> words = {OP_PUSHN, 0, 0};
  PACKDBL(value, &words[1]);
  return words;
}
const std::vector<int> X = {OP_PUSHV, 1}, Y = {OP_PUSHV, 2}, SEVEN = {OP_PUSHV, 3}; // the last one is fixed
std::vector<int> op(int opcode) {
  return {opcode};
}

} // namespace

// How x stands in a row.
TEST(RowSolving, ClassifiesTheDependenceOnAVariable) {
  struct {
    const char* row;
    std::vector<std::vector<int>> code;
    int result;
  } cases[] = {
      {"2 x - 3", {X, constant(2), op(OP_MUL), constant(3), op(OP_SUB)}, SOLVABLE},
      {"x * 7 / 4", {X, SEVEN, op(OP_MUL), constant(4), op(OP_DIV)}, SOLVABLE},
      {"x - x", {X, X, op(OP_SUB)}, INDEPENDENT},
      {"y", {Y}, INDEPENDENT},
      {"x y", {X, Y, op(OP_MUL)}, SOLVABLEMIXED},
      {"x + y", {X, Y, op(OP_ADD)}, SOLVABLEMIXED},
      {"x x", {X, X, op(OP_MUL)}, NOTLINEAR},
      {"x ^ 1", {X, constant(1), op(OP_POW)}, SOLVABLE},
      {"exp x", {X, op(OP_EXP)}, NOTLINEAR},
      {"x + exp 800", {X, constant(800), op(OP_EXP), op(OP_ADD)}, UNCLEAR},
      {"two values", {X, Y}, UNCLASSIFIED},
  };
  WORKSPACE work;
  ENGINESTATE state;
  CREATEWORKSPACE(work, 10000);
  INTMEM(work, state);
  SIZEBLK(work, state, state.program.INSTRLIST, 100);
  SIZEBLK(work, state, state.vars.VARSTATE, 3);
  SIZEBLK(work, state, state.vars.VARVALUE, 3);
  for (auto* block : {&state.rows.HROWCODE, &state.rows.HROWFRAMESTART, &state.rows.ROWNAMENO})
    SIZEBLK(work, state, *block, 2);
  for (int i = 1; i <= 3; i++) ints(work, state, state.vars.VARSTATE)[i] = i == 3 ? VS_FIXED : VS_OPEN;
  reals(work, state, state.vars.VARVALUE)[3] = 7;
  ints(work, state, state.rows.HROWCODE)[1] = 1;
  ints(work, state, state.rows.HROWFRAMESTART)[1] = ints(work, state, state.rows.HROWFRAMESTART)[2] = 1;
  ints(work, state, state.rows.ROWNAMENO)[1] = 0;
  for (auto& c : cases) {
    std::vector<int> words;
    for (auto& part : c.code) words.insert(words.end(), part.begin(), part.end());
    words.insert(words.end(), {OP_ENDROW, 0});
    std::copy(words.begin(), words.end(), ints(work, state, state.program.INSTRLIST).begin());
    EXPECT_EQ(SYMXEC(work, state, 1, 1), c.result) << c.row;
  }
  DELETEWORKSPACE(work);
}
