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
    INTS rows, columns, kinds;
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
      {"a bound at the wrong infinity", {1, "CC", {INF, 0}, {INF, 9}, x, {x + y <= 7}}, {}, {0}, {-1}, 0, 1},
      {"none", {1, "CC", {0, 0}, {9, 9}, x, {x + y <= 7}}, {}, {}, {}, 0, 0},
  };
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

TEST(Conflicts, NameTheColumnsThatGrowWithoutEnd) {
  LOADED model;
  ASSERT_EQ(model.load({-1, "CCC", {0, 0, 0}, {INF, INF, INF}, x + z, {x - y <= 3, z <= 5, y + z >= 1}}), 0);
  ASSERT_EQ(QSfindIUS(model, 15), 0);
  int sufficient, count;
  INTS found(3);
  ASSERT_EQ(QSgetIUS(model, &sufficient, &count, found.data()), 0);
  found.resize(count);
  EXPECT_EQ(found, (INTS{0, 1}));
  EXPECT_EQ(sufficient, 2);
}
