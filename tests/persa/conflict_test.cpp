/*
 * Checks the small sets of rows and bounds that a search names when a model is infeasible, and the
 * columns it names when a model is unbounded. Each test loads a small model, runs the search and
 * then fetches the result, in that order, since the getters report on the search before them.
 * Besides the members, the getters count the sufficient ones: in these models, those whose removal
 * alone ends the trouble. The expected sets can be worked out by hand.
 */
#include "tests/persa/small_model.h"

#include <gtest/gtest.h>

using namespace persa;

namespace {

using INTS = std::vector<int>;
constexpr double INF = 1e30;
const FORMULA x = column(0), y = column(1), z = column(2);

} // namespace

TEST(Conflicts, NameTheRowsAndBoundsThatCannotHoldTogether) {
  struct {
    const char* name;
    SMALLMODEL model;
    // Kind -1 stands for a lower bound and 1 for an upper one, in step with columns. A column is
    // listed twice if both its bounds take part, as with the crossed bounds 4 and 2.
    INTS rows, columns, kinds;
    // In the second case x + y <= 3 clashes with x >= 4 and, separately, with y >= 5. Only row 0
    // is part of both conflicts, so one row is sufficient though three are listed.
    int sufficientRows, sufficientBounds;
  } cases[] = {
      {"rows and a bound",
       {1, "CCC", {0, 0, 0}, {3, INF, INF}, x + z, {y + z <= 8, x + y >= 9, y <= 5, z <= 1}},
       {1, 2},
       {0},
       {1},
       2,
       1},
      {"two conflicts that share a row",
       {1, "CC", {0, 0}, {INF, INF}, x, {x + y <= 3, x >= 4, y >= 5}},
       {0, 1, 2},
       {},
       {},
       1,
       0},
      {"crossed bounds", {1, "CC", {0, 4}, {9, 2}, x, {x + y <= 20}}, {}, {1, 1}, {-1, 1}, 0, 2},
      {"integrality", {1, "II", {0, 0}, {9, 9}, x, {x + y <= 7, 2 * x - 2 * y == 1}}, {1}, {}, {}, 1, 0},
      {"integrality that makes a bound unneeded",
       {1, "II", {1, 0}, {4, 9}, x, {4 * x + 0 * y == 19}},
       {0},
       {},
       {},
       1,
       0},
      {"integers that only their bounds keep from the row",
       {1, "II", {0, 0}, {1, 1}, x, {x + y <= 7, 3 * x + 5 * y == 4}},
       {1},
       {1, 1},
       {-1, 1},
       1,
       0},
      {"linear rows of a nonlinear model",
       {1, "CC", {0, 0}, {INF, INF}, x * x, {call(SC_EXP, {x}) - y <= 9, x + y <= 3, x >= 4}},
       {1, 2},
       {1},
       {-1},
       2,
       0}, // without the bound the nonlinear row is in the way
      {"a bound at the wrong infinity", {1, "CC", {INF, 0}, {INF, 9}, x, {x + y <= 7}}, {}, {0}, {-1}, 0, 1},
      {"a row beyond all numbers", {1, "CC", {0, 0}, {5, 5}, x, {x + y >= INF, x <= 4}}, {0}, {}, {}, 1, 0},
      {"none", {1, "CC", {0, 0}, {9, 9}, x, {x + y <= 7}}, {}, {}, {}, 0, 0},
  };
  // With 3 x + 5 y == 4 and both columns 0 or 1, the left side can be 0, 3, 5 or 8. The bounds of
  // y are enough, as 3 x would have to be 4 or -1, but those of x would do as well. So y's two
  // bounds are listed and neither is sufficient.
  for (auto& c : cases) {
    SCOPED_TRACE(c.name);
    LOADED model;
    ASSERT_EQ(model.load(c.model), 0);
    ASSERT_EQ(QSfindIIS(model, 15), 0);
    int sufficientRows, rows, sufficientBounds, bounds;
    INTS row(9), column(9), kind(9);
    ASSERT_EQ(QSgetIIS(model, &sufficientRows, &rows, row.data(), &sufficientBounds, &bounds, column.data(),
                       kind.data()),
              0);
    // The arrays were made larger than needed; cut to the reported counts, they compare as a
    // whole, order included.
    row.resize(rows);
    column.resize(bounds);
    kind.resize(bounds);
    EXPECT_EQ(row, c.rows);
    EXPECT_EQ(column, c.columns);
    EXPECT_EQ(kind, c.kinds);
    EXPECT_EQ(sufficientRows, c.sufficientRows);
    EXPECT_EQ(sufficientBounds, c.sufficientBounds);
  }
}

TEST(Conflicts, LeaveOutWhatIsNotNeeded) {
  // Goods flow from one store to the next; the last one asks for more than the first one gets.
  constexpr int STORES = 400, PARTIAL = 5;
  SMALLMODEL chain{1,
                   std::string(STORES, 'C'),
                   std::vector<double>(STORES, 0),
                   std::vector<double>(STORES, INF),
                   column(0),
                   {}};
  for (int j = 1; j < STORES; ++j) {
    chain.rows.push_back(column(j) <= column(j - 1));
    chain.rows.push_back(column(j) + column(j / 2) <= 1000 + j);
  }
  // Store 3 has at most 10 and store 8 wants 11. Only the rows that link stores 3 to 8 matter; the
  // hundreds of others must drop out.
  chain.rows.push_back(column(3) <= 10);
  chain.rows.push_back(column(3 + PARTIAL) >= 11);
  LOADED model;
  ASSERT_EQ(model.load(chain), 0);
  ASSERT_EQ(QSfindIIS(model, 15), 0);
  int sufficientRows, rows, bounds;
  ASSERT_EQ(QSgetIIS(model, &sufficientRows, &rows, nullptr, nullptr, &bounds, nullptr, nullptr), 0);
  // Five links and the two limits make seven. Without any one of them the model is feasible, so
  // all seven are sufficient.
  EXPECT_EQ(rows, PARTIAL + 2);
  EXPECT_EQ(sufficientRows, rows);
  EXPECT_EQ(bounds, 0);
  // A search cut short says so, and has no wrong answer.
  ASSERT_EQ(QSsetModelDouParameter(model, PAR_IISITERLIMIT, 1), 0);
  EXPECT_EQ(QSfindIIS(model, 15), ERR_ITERLIMIT);
  ASSERT_EQ(QSgetIIS(model, &sufficientRows, &rows, nullptr, nullptr, &bounds, nullptr, nullptr), 0);
  EXPECT_EQ(sufficientRows, 0);
}

TEST(Conflicts, SeeSemicontinuousColumns) {
  LOADED model;
  ASSERT_EQ(model.load({1, "CC", {0, 0}, {10, 9}, x, {x >= 1, x <= 4, x + y <= 30}}), 0);
  // x may now be 0 or lie from 5 to 10. Row 0 rules out the zero and row 1 the rest, while a plain
  // column could be 2.
  const int semi = 0;
  const double lower = 5, upper = 10;
  ASSERT_EQ(QSloadSemiContData(model, 1, &semi, &lower, &upper), 0);
  ASSERT_EQ(QSfindIIS(model, 15), 0);
  int sufficient, count;
  INTS row(3);
  ASSERT_EQ(QSgetIIS(model, &sufficient, &count, row.data(), nullptr, nullptr, nullptr, nullptr), 0);
  row.resize(count);
  EXPECT_EQ(row, (INTS{0, 1}));
  EXPECT_EQ(sufficient, 2);
}

TEST(Conflicts, NameTheColumnsThatGrowWithoutEnd) {
  LOADED model;
  // x can only get 3 ahead of y, so endless gain needs both to grow; z stops at 5.
  ASSERT_EQ(model.load({-1, "CCC", {0, 0, 0}, {INF, INF, INF}, x + z, {x - y <= 3, z <= 5, y + z >= 1}}), 0);
  ASSERT_EQ(QSfindIUS(model, 15), 0);
  int sufficient, count;
  INTS found(3);
  ASSERT_EQ(QSgetIUS(model, &sufficient, &count, found.data()), 0);
  found.resize(count);
  EXPECT_EQ(found, (INTS{0, 1}));
  EXPECT_EQ(sufficient, 2);
}

TEST(Conflicts, TellColumnsThatGrowAloneFromNeededOnes) {
  LOADED model; // x and y grow by themselves: without one of them the other still does
  ASSERT_EQ(model.load({-1, "CCC", {0, 0, 0}, {INF, INF, 5}, x + y + z, {x + z >= 1}}), 0);
  ASSERT_EQ(QSfindIUS(model, 15), 0);
  int sufficient, count;
  ASSERT_EQ(QSgetIUS(model, &sufficient, &count, nullptr), 0);
  EXPECT_EQ(count, 1);
  EXPECT_EQ(sufficient, 0);
}
