/*
 * Checks two steps that put equations in order: sorting elements into blocks that need each other,
 * and pairing rows with variables. For the first, lists of needs are packed into DEPENDENCIES,
 * BLOCKORDER makes the blocks and REORDERBLOCKS moves them in place. For the second, rows are
 * written straight into the engine's arrays and TRNREC looks for the largest number of pairs.
 * Elements, rows and variables count from 1.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include <set>
#include <string>

#include "engine/core/model_arrays.h"
#include "engine/generator/block_order.h"
#include "engine/generator/variable_assignment.h"
#include "tests/support/engine.h"

namespace {

using LISTS = std::vector<std::vector<int>>; // of the elements from 1 on

// Packs the lists one behind the other and notes where each begins. The last start closes the
// final list, so a list's length is the next start less its own, and an empty list has two equal
// starts.
DEPENDENCIES dependencies(const LISTS& lists) {
  DEPENDENCIES needs{{0}, {}};
  for (const auto& list : lists) {
    needs.start.push_back(static_cast<int>(needs.list.size()));
    needs.list.insert(needs.list.end(), list.begin(), list.end());
  }
  needs.start.push_back(static_cast<int>(needs.list.size()));
  return needs;
}

// Blocks in their order, the members of each sorted: "2 | 1 3".
std::string text(const BLOCKSEQUENCE& blocks) {
  std::string result;
  for (int b = 1; b <= blocks.blocks(); b++) {
    auto first = blocks.order.begin() + blocks.start[b];
    auto last = b < blocks.blocks() ? blocks.order.begin() + blocks.start[b + 1] : blocks.order.end();
    // The order inside a block is left open, so the members are sorted before they are compared.
    for (int member : std::set<int>(first, last)) result += std::to_string(member) + " ";
    if (b < blocks.blocks()) result += "| ";
  }
  return result;
}

TEST(EquationOrder, PutsEachBlockBehindWhatItNeeds) {
  struct {
    LISTS needs;
    const char *ordered, *regrouped;
  } cases[] = {
      {{}, "", ""},
      {{{1, 2}, {2, 3}, {3}}, "3 | 2 | 1 ", "3 | 2 | 1 "},
      {{{2}, {3}, {1}}, "1 2 3 ", "1 2 3 "},
      // 1 and 2 need each other, 3 needs them, 4 nothing, 5 and 6 each other and 3, 7 needs 5.
      {{{2}, {1}, {1}, {4}, {6, 3}, {5}, {5}}, "1 2 | 3 | 4 | 5 6 | 7 ", "4 | 1 2 | 3 | 5 6 | 7 "},
      // The same, but nothing needs 3 any more.
      {{{2}, {1}, {1}, {4}, {6}, {5}, {5}}, "1 2 | 3 | 4 | 5 6 | 7 ", "4 | 1 2 | 5 6 | 3 | 7 "},
  };
  for (auto& c : cases) {
    DEPENDENCIES needs = dependencies(c.needs);
    BLOCKSEQUENCE blocks = BLOCKORDER(needs);
    EXPECT_EQ(text(blocks), c.ordered);
    // Regrouping needs the result of BLOCKORDER and may move blocks, but not split them or put one
    // ahead of a block it needs. In the last case 3 and 7 come behind the three blocks that need
    // no other.
    REORDERBLOCKS(needs, blocks);
    EXPECT_EQ(text(blocks), c.regrouped);
  }
}

// With rows {1, 2} and {1}, giving variable 1 to the first row would leave the second without one.
// The count of 2 is reached only when the first row takes variable 2.
TEST(VariableAssignment, FindsAsManyPairsAsThereAre) {
  struct {
    int variables;
    LISTS rows; // their variables
    int pairs;
  } cases[] = {
      {2, {}, 0},
      {1, {{1}, {1}}, 1},
      {2, {{1, 2}, {1}}, 2},
      {2, {{1, 2}, {1}, {2}, {1, 2}}, 2},
      {5, {{1, 2}, {2, 3}, {1, 3}, {1, 2, 3}, {3, 4}, {4, 5}}, 5},
      {6, {{1}, {1, 2}, {2, 3}, {3, 4}, {4, 5}, {5, 6}}, 6},
      {4, {{1, 2}, {1, 2}, {1, 2}, {1, 2, 3}, {3, 4}}, 4},
  };
  for (auto& c : cases) {
    Engine engine;
    auto& [work, state] = engine;
    GROWVARARRAYS(work, state, 10);
    GROWROWARRAYS(work, state, 10);
    SIZEBLK(work, state, state.rows.HROWVARS, 100);
    state.vars.NUMVAR = c.variables;
    std::vector<int> rows{0}, assigned;
    int next = 1;
    for (auto& row : c.rows) {
      // Slot 0 of the row list is a filler, so the number pushed is the list's size before the
      // push, and the first row gets 1.
      rows.push_back(static_cast<int>(rows.size()));
      ints(work, state, state.rows.HROWVARSTART)[rows.back()] = next;
      ints(work, state, state.rows.HEQNVARS)[rows.back()] = static_cast<int>(row.size());
      for (int variable : row) ints(work, state, state.rows.HROWVARS)[next++] = variable;
    }
    bool refused;
    EXPECT_EQ(TRNREC(work, state, rows, assigned, refused), c.pairs);
    std::set<int> used;
    for (int variable = 1; variable <= c.variables; variable++) {
      if (assigned[variable] == 0) continue;
      const auto& row = c.rows[assigned[variable] - 1];
      EXPECT_TRUE(std::find(row.begin(), row.end(), variable) != row.end());
      // The insertion fails if a row is assigned to two variables.
      EXPECT_TRUE(used.insert(assigned[variable]).second);
    }
    EXPECT_EQ(static_cast<int>(used.size()), c.pairs);
  }
}

} // namespace
