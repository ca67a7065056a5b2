/*
 * Checks the random sequence, the stratified samples and the ranking; the state of the sequence
 * lives in the seed that the caller passes.
 */
#include "platform/numerics/random_numbers.h"
#include "platform/numerics/ranking.h"
#include <gtest/gtest.h>
#include <set>
#include <vector>

namespace {

TEST(RandomNumbers, SequenceOfASeed) {
  int seed = 1;
  EXPECT_DOUBLE_EQ(UNIFRAND(seed), 742938285 * 4.656612875e-10);
  EXPECT_EQ(seed, 742938285);
  seed = 0;
  EXPECT_EQ(UNIFRAND(seed), 0);
  EXPECT_EQ(RANDNEXT(-0.3), RANDNEXT(0.3));
}

// Along each dimension every stratum of a pass holds its share of the points.
TEST(RandomNumbers, SampleFillsTheStrata) {
  struct CASE {
    int points, dimensions;
    std::vector<int> strata;
  };
  for (auto& c : std::vector<CASE>{{10, 1, {10}}, {10, 2, {5, 2}}, {12, 2, {4, 3}}}) {
    std::vector<double> sample(c.points * c.dimensions);
    int seed = 123;
    STRATIFIEDSAMPLE(c.points, c.dimensions, sample, seed);
    std::set<std::vector<int>> cells;
    for (int row = 0; row < c.points; ++row) {
      std::vector<int> cell;
      for (int k = 0; k < c.dimensions; ++k)
        cell.push_back(int(sample[row * c.dimensions + k] * c.strata[k]));
      // The strata of a case multiply to its number of points, as 4 * 3 = 12, so as many different
      // cells as points means one point in each. With strata {5, 2}, a point at 0.3 and 0.7 falls
      // in cell 1, 1.
      cells.insert(cell);
    }
    EXPECT_EQ(cells.size(), std::size_t(c.points)) << c.points << " points";
  }
}

TEST(RandomNumbers, SampleOfSeveralPassesStaysInTheCube) {
  // A value left unwritten keeps its -1 and fails.
  std::vector<double> sample(7 * 3, -1);
  int seed = 99;
  STRATIFIEDSAMPLE(7, 3, sample, seed);
  for (double x : sample) EXPECT_TRUE(x > 0 && x < 1) << x;
}

TEST(Ranking, TiesAreBrokenByFurtherKeys) {
  std::vector<double> keys{5, 1, 5, 3}, ties{2, 0, 1, 0}, ranks(4);
  RANKVALUES(keys, 0, {}, ranks);
  EXPECT_EQ(ranks[1], 1);
  EXPECT_EQ(ranks[3], 2);
  // Without further keys the two fives share the ranks 3 and 4 in either order.
  EXPECT_EQ(ranks[0] + ranks[2], 7);
  RANKVALUES(keys, 1, ties, ranks);
  EXPECT_EQ(ranks, (std::vector<double>{4, 1, 3, 2}));
}

} // namespace
