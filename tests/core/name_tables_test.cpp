/*
 * Checks the tables that number names from 1 in the order of insertion and look the numbers up
 * again. The cases pass a table and its count to INSERTNAME, which raises the count, then ask by
 * name, by number or within a range of numbers. A result below 1 means that a name was not found.
 * The last case fills several tables of one engine and shows which kind wins when a name stands in
 * two of them.
 */
#include <gtest/gtest.h>

#include <string>

#include "engine/core/name_tables.h"
#include "tests/support/engine.h"

namespace {

TEST(NameTables, NumberNamesInTheirOrderAndFindThemAgain) {
  Engine e;
  NAMES names;
  int count = 0;
  auto name = [](int i) { return "X" + std::to_string(i); };
  for (int i = 1; i <= 5000; ++i) ASSERT_TRUE(INSERTNAME(e.state, names, count, name(i)));
  EXPECT_EQ(count, 5000);
  for (int i = 1; i <= 5000; ++i) ASSERT_EQ(LOOKUPNAME(e.state, names, name(i)), i);
  // X is the beginning of every name here and x1 differs from X1 only in its case; neither may
  // count as a match.
  EXPECT_LT(LOOKUPNAME(e.state, names, "X"), 1);
  EXPECT_LT(LOOKUPNAME(e.state, names, "x1"), 1);
  // Blanks behind a name do not matter in a lookup.
  EXPECT_EQ(LOOKUPNAME(e.state, names, "X17  "), 17);
  EXPECT_EQ(GETNAME(e.state, names, 4711), "X4711");
}

TEST(NameTables, TellEqualNamesOfTwoSetsApartByRange) {
  Engine e;
  NAMES names;
  int count = 0;
  for (const char* name : {"A", "B", "C", "B", "A"}) need(INSERTNAME(e.state, names, count, name));
  // A is both number 1 and number 5, so only the range decides which one is meant; C is number 3
  // and lies outside 4 to 5.
  EXPECT_EQ(LOOKUPNAMEINRANGE(e.state, names, "A", 1, 3), 1);
  EXPECT_EQ(LOOKUPNAMEINRANGE(e.state, names, "A", 4, 5), 5);
  EXPECT_LT(LOOKUPNAMEINRANGE(e.state, names, "C", 4, 5), 1);
}

TEST(NameTables, KeepSixtyFourCharactersOfANameAndFindItByTheWholeText) {
  Engine e;
  NAMES names;
  int count = 0;
  std::string text(70, 'Q');
  need(INSERTNAME(e.state, names, count, text));
  EXPECT_EQ(GETNAME(e.state, names, 1), std::string(64, 'Q'));
  EXPECT_EQ(LOOKUPNAME(e.state, names, text), 1);
}

TEST(NameTables, KeepWhatTheyHaveWhenMemoryRunsOut) {
  Engine e(3000); // 64 names take 1024 words, 128 more than are left
  NAMES names;
  int count = 0;
  // The text is built before the call raises count, so N0 becomes number 1 and N127 number 128.
  // The refused insertion ends the loop and must leave count and the earlier names as they were.
  while (count < 1000 && INSERTNAME(e.state, names, count, "N" + std::to_string(count))) {
  }
  EXPECT_EQ(count, 128);
  EXPECT_EQ(LOOKUPNAME(e.state, names, "N127"), 128);
}

TEST(NameTables, SearchTheKindsOfNamesInTheirOrder) {
  Engine e;
  SETSTATE& sets = e.state.sets;
  need(INSERTNAME(e.state, sets.SETNAMES, sets.NSETS, "S"));
  need(INSERTNAME(e.state, sets.ATTRNAMES, sets.NATTRS, "COST"));
  need(INSERTNAME(e.state, sets.ROWNAMES, sets.NROWNAMES, "LIM"));
  need(INSERTNAME(e.state, sets.ROWNAMES, sets.NROWNAMES, "X"));
  need(INSERTNAME(e.state, sets.SCALARNAMES, e.state.vars.NSCALARVARS, "X"));
  sets.INDEXVARS = {{"I", 1, 0}, {"COST", 2, 0}};
  sets.NINDEXVARS = 2;
  int number;
  // Only the word before the blank is looked up.
  EXPECT_EQ(FINDNAMEINDEX(e.state, "S rest", number), NAME_SET);
  EXPECT_EQ(FINDNAMEINDEX(e.state, "COST", number), NAME_INDEX);
  EXPECT_EQ(number, 2);
  // The entry for COST stays in INDEXVARS but now lies behind the count, so the attribute of that
  // name comes to light.
  sets.NINDEXVARS = 1;
  EXPECT_EQ(FINDNAMEINDEX(e.state, "COST", number), NAME_ATTR);
  EXPECT_EQ(FINDNAMEINDEX(e.state, "X", number), NAME_SCALAR);
  EXPECT_EQ(FINDNAMEINDEX(e.state, "LIM", number), NAME_ROW);
  EXPECT_EQ(FINDNAMEINDEX(e.state, "NONE", number), NAME_NONE);
}

} // namespace
