/*
 * Adds tuples to a derived set until it has 3000, and compares indexed lookups with a plain scan
 * over a copy of them. An index has to be built for a choice of positions before it can answer,
 * and it no longer counts once the set gains a member.
 */
#include <gtest/gtest.h>

#include <random>

#include "engine/executors/TALMOF02.h"
#include "engine/executors/member_index.h"
#include "tests/sets/model.h"

namespace {

TEST(MemberIndex, FindsTheMembersThatAFullSearchFinds) {
  Model m("SETS: S/1..40/; D(S, S, S)/1 1 1/; ENDSETS");
  ASSERT_EQ(m.message, 0);
  int d = m.set("D");
  std::mt19937 random(7);
  std::vector<std::array<int, 3>> tuples{{1, 1, 1}};
  while (tuples.size() < 3000) {
    std::array<int, 3> tuple;
    for (int& i : tuple) i = int(random() % 40) + 1;
    // A nonzero result means the tuple was not added. Copying only the added ones keeps tuple t
    // the same as member t + 1.
    if (SET_HASH_ADD_MEMBER(m.state, d, tuple.data()) == 0) tuples.push_back(tuple);
  }
  bool indexed = true;
  MATCHINGMEMBERS(m.state, d, 1, tuples[0].data(), indexed);
  EXPECT_FALSE(indexed);
  // Bits choose the positions that must match: 5 is the first and third, 7 all three.
  for (INDEXPOSITIONS positions : {1, 2, 5, 7}) {
    ASSERT_TRUE(INDEXMEMBERS(m.state, d, positions));
    for (int i = 0; i < 300; ++i) {
      std::array<int, 3> wanted;
      for (int& k : wanted) k = int(random() % 41) + 1; // 41: no member has it
      std::vector<int> expected;
      for (size_t t = 0; t < tuples.size(); ++t) {
        bool match = true;
        for (int k = 0; k < 3; ++k) match = match && (!(positions >> k & 1) || tuples[t][k] == wanted[k]);
        if (match) expected.push_back(int(t) + 1);
      }
      auto found = MATCHINGMEMBERS(m.state, d, positions, wanted.data(), indexed);
      ASSERT_TRUE(indexed);
      ASSERT_EQ(std::vector<int>(found.begin(), found.end()), expected);
    }
  }
  // (40,40,40) may be taken already, so the first index goes down until a tuple is new.
  int more[] = {40, 40, 40};
  while (SET_HASH_ADD_MEMBER(m.state, d, more) != 0) --more[0];
  MATCHINGMEMBERS(m.state, d, 1, more, indexed);
  EXPECT_FALSE(indexed) << "the set has grown";
}

} // namespace
