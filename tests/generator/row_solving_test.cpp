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
std::vector<int> x() {
  return {OP_PUSHV, 1};
}
std::vector<int> y() {
  return {OP_PUSHV, 2};
} // free as well
std::vector<int> fixed() {
  return {OP_PUSHV, 3};
} // 7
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
      {"2 x - 3", {x(), constant(2), op(OP_MUL), constant(3), op(OP_SUB)}, 0},
      {"x * fixed / 4", {x(), fixed(), op(OP_MUL), constant(4), op(OP_DIV)}, 0},
      {"x - x", {x(), x(), op(OP_SUB)}, 4},
      {"y", {y()}, 4},
      {"x y", {x(), y(), op(OP_MUL)}, 1},
      {"x + y", {x(), y(), op(OP_ADD)}, 1},
      {"x x", {x(), x(), op(OP_MUL)}, 3},
      {"x ^ 1", {x(), constant(1), op(OP_POW)}, 0},
      {"exp x", {x(), op(OP_EXP)}, 3},
      {"x + exp 800", {x(), constant(800), op(OP_EXP), op(OP_ADD)}, 5},
      {"two values", {x(), y()}, 2},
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
