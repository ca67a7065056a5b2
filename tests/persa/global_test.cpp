/*
 * Hands small nonlinear programs with known optima to the global solver and checks what it claims
 * about them: status, objective, proven bound and, in some tests, the number of steps. A problem
 * is written as FORMULAs over columns, gathered in a SMALLMODEL and loaded through a LOADED, which
 * then stands for the model in calls of the library. The return code tells whether a call worked,
 * the status what became of the problem, so the two are checked apart. Parameters have to be set
 * before the solve that they are meant for.
 */
#include "tests/persa/small_model.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace persa;

namespace {

// Stands for no bound: the tests that expect an unbounded problem rely on it.
constexpr double INF = 1e30;

// The letters are fixed positions, so a is the fourth column in whatever model it appears; later
// columns are written as column(6) and so on. CASES is initialised from these at start-up and must
// stay below them in this file.
const FORMULA x = column(0), y = column(1), z = column(2), a = column(3), b = column(4), c = column(5);

// Takes a constant exponent only; where the exponent is itself a formula, the cases call SC_POWER
// directly.
FORMULA power(const FORMULA& base, double exponent) {
  return call(SC_POWER, {base, exponent});
}
FORMULA log(const FORMULA& of) {
  return call(SC_LN, {of});
}

// The name serves only to tell in a failure message which case was running.
struct CASE {
  const char* name;
  SMALLMODEL model;
  double objective; // not-a-number: there is no feasible point
};

// Each model gives its sense (1 minimises, -1 maximises), one type letter per column, lower and
// upper bounds, the objective and the rows. Some optima can be checked by hand. Products of
// integers: x = 2, y = 0 gives 0.25 + 0.0625 + 0.390625 = 0.703125. Costs that come with any
// amount: x = 30 alone costs 100 + 90 = 190. Full dozens: x = 36, y = 10 gives 15 - 10.8 + 10 =
// 14.2, while x = 48 leaves room for y = 2 only and gives 7.6.
const std::vector<CASE> CASES{
    {"rows of the fourth degree",
     {1,
      "CC",
      {0, 0},
      {3, 4},
      -x - y,
      {8 * power(x, 3) - 2 * power(x, 4) - 8 * power(x, 2) + y <= 2,
       32 * power(x, 3) - 4 * power(x, 4) - 88 * power(x, 2) + 96 * x + y <= 36}},
     -5.508013},
    {"waves and a quotient",
     {1, "CC", {-1, -1}, {2, 1}, call(SC_COS, {x}) * call(SC_SIN, {y}) - x / (1 + y * y), {}},
     -2.021807},
    {"a convex quotient",
     {1, "CC", {0, 1e-5}, {115.8, 30}, 29.4 * x + 18 * y, {x - 0.2458 * power(x, 2) / y >= 6}},
     376.2919},
    {"products of integers",
     {1,
      "II",
      {0, 0},
      {200, 200},
      power(1.5 - x * (1 - y), 2) + power(2.25 - x * (1 - y * y), 2) +
          power(2.625 - x * (1 - power(y, 3)), 2),
      {}},
     0.703125},
    {"concave quadratic",
     {1,
      "CCCCC",
      {0, 0, 0, 0, 0},
      {1, 1, 1, 1, 1},
      42 * x + 44 * y + 45 * z + 47 * a + 47.5 * b - 50 * (x * x + y * y + z * z + a * a + b * b),
      {20 * x + 12 * y + 11 * z + 7 * a + 4 * b <= 40}},
     -17},
    {"blending through one pool", // columns: products, pool to each, the third source to each, quality,
                                  // sources
     {-1,
      "CCCCCCCCC",
      {0, 0, 0, 0, 0, 0, 0, 0, 0},
      {100, 200, INF, INF, INF, INF, INF, INF, INF},
      9 * x + 15 * y - 6 * column(7) - 16 * column(8) - 10 * (b + c),
      {x == z + b, y == a + c, column(7) + column(8) == z + a,
       column(6) * (z + a) == 3 * column(7) + column(8), column(6) * z + 2 * b <= 2.5 * x,
       column(6) * a + 2 * c <= 1.5 * y}},
     400},
    {"blending through two pools in a row", // columns: products, sources, into the second pool, from the
                                            // first and the second to the products, qualities
     {-1,
      "CCCCCCCCCCC",
      {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0},
      {100, 80, 70, INF, 40, INF, INF, INF, INF, INF, INF},
      14 * x + 17 * y - 4 * z - 9 * a - 6 * b,
      {z + a == c + column(6), b + c == column(7) + column(8), column(9) * (c + column(6)) == 4 * z + a,
       column(10) * (column(7) + column(8)) == 2 * b + column(9) * c, x == column(6) + column(7),
       y == column(8), column(9) * column(6) + column(10) * column(7) <= 2.5 * x,
       column(10) * column(8) <= 1.8 * y}},
     1433.333333},
    {"a share that is the root of a column, where nothing flows",
     {1,
      "CCCCC",
      {0, 0, 0, 0, 0},
      {INF, INF, INF, INF, INF},
      x + 2 * y,
      {z + a == b, power(x, 0.5) * b == a, x + y >= 4}},
     4},
    {"a whole quality that no mixture has, so that nothing flows",
     {-1, "CCCI", {0, 0, 0, 0}, {9, 9, 18, 3}, z, {x + y == z, a* z == 0.4 * x + 0.6 * y}},
     0},
    {"convex, two assets of four", // columns: parts, whether there is any
     {1,
      "CCCCIIII",
      {0, 0, 0, 0, 0, 0, 0, 0},
      {1, 1, 1, 1, 1, 1, 1, 1},
      192 * x* x + 100 * y* y + 235 * z* z + 31 * a* a - 96 * x* y + 168 * x* z - 34 * x* a + 46 * y* z +
          94 * y* a + 42 * z* a,
      {x + y + z + a == 1, 12 * x + 3 * y + 12 * z + 13 * a >= 12, x <= b, y <= c, z <= column(6),
       a <= column(7), b + c + column(6) + column(7) <= 2}},
     22.035019},
    {"convex with integers",
     {1,
      "CCCIII",
      {0, 0, 0, 0, 0, 0},
      {2, 2, 1, 1, 1, 1},
      10 + 10 * x - 7 * z + 5 * a + 6 * b + 8 * c - 18 * log(1 + y) - 19.2 * log(1 + x - y),
      {0.8 * log(1 + y) + 0.96 * log(1 + x - y) >= 0.8 * z,
       log(1 + y) + 1.2 * log(1 + x - y) >= z + 2 * c - 2, y <= x, y <= 2 * a, x - y <= 2 * b, a + b <= 1}},
     6.009759},
    {"integers with an equation, best in a corner",
     {1,
      "IIC",
      {-3, -3, -INF},
      {5, 1, INF},
      call(SC_SIN, {x}) - 3 * z,
      {z == (0.75 * x - 2) * x * power(y, 4), 3.5 * x <= 16.3}},
     -3098.391120},
    {"a column that no row holds beside integers that equations settle",
     {1,
      "IIBBB",
      {0, 0, 0, 0, 0},
      {6, 6, 1, 1, 1},
      -x - 2 * y + 2 * z + a + 2 * b,
      {3 * power(x, 2) + x <= 44 + 70 * z, 4 * power(x, 2) + x <= 24 + 126 * a,
       6 * power(x, 2) + x <= 55 + 167 * b, 3 * power(x, 2) + x >= 44.01 * z,
       4 * power(x, 2) + x >= 24.01 * a, 6 * power(x, 2) + x >= 55.01 * b, 2 * z + a + 2 * b == 3}},
     -12},
    {"costs that come with any amount",
     {1,
      "CC",
      {0, 0},
      {40, 20},
      call(SC_IF, {call(SC_GTHAN, {x, 0}), 100 + 3 * x, 0}) +
          call(SC_IF, {call(SC_EQUAL, {y, 0}), 0, 50 + 5 * y}),
      {x + y >= 30}},
     190},
    {"conditions met just beyond their border",
     {1,
      "CC",
      {0, 0},
      {5, 9},
      call(SC_IF,
           {call(SC_AND, {call(SC_GTHAN, {x, 1}), call(SC_NOT, {call(SC_LTOREQ, {x + y, 2})})}), 0, 5}) +
          x* x + y,
      {}},
     2},
    {"a price that follows the quantity, and a switch that hardly holds it",
     {-1, "CCB", {0, 0, 0}, {INF, INF, 1}, x* y - 3 * y - 10 * z, {x == 25 - 0.5 * y, y <= 1e5 * z}},
     232},
    {"a power of what may be 0, whose exponent varies",
     {-1, "CC", {0, 1}, {2, 3}, 3 * y - 4 * call(SC_POWER, {x, y}) + x, {x + y <= 3.2}},
     9.168},
    {"the same equation twice",
     {-1,
      "CCCC",
      {-1.5, -INF, -1.5, -1.5},
      {4.5, INF, 4.5, 0.5},
      -x - 3 * y - 3 * a - 0.5 * y* y - a* a,
      {2 * x + 2 * y + 3 * a == -6.5, 6 * x + 6 * y + 9 * a == -19.5}},
     5.8125},
    {"rectangles of given areas side by side",
     {1, "CCCC", {0, 0, 0, 0}, {INF, INF, INF, INF}, 2 * (x + y + z), {x * z >= 32, y* a >= 18, z >= a}},
     28.2842712},
    {"whole parts of negative numbers, towards zero and below",
     {1, "CC", {-5, -5}, {5, 5}, call(SC_FLOOR, {x}) + 0.5 * x* x + call(SC_INT, {y}) + 0.5 * y* y, {}},
     -2},
    {"full dozens",
     {-1, "CC", {0, 0}, {50, 10}, 5 * call(SC_FLOOR, {x / 12}) - 0.3 * x + y, {x + y <= 50}},
     14.2},
    {"remainders on both sides of zero",
     {1,
      "CC",
      {0, -8},
      {20, -1},
      call(SC_MOD, {x, 3}) + 0.1 * power(x - 4, 2) + call(SC_MOD, {y, 3}) + 0.01 * power(y + 5, 2),
      {}},
     -2.89},
    {"a logarithm where there is one",
     {-1, "C", {-5}, {50}, call(SC_IF, {call(SC_GTHAN, {x, 0}), log(x), 0}) - 0.1 * x, {}},
     1.302585},
    {"a quotient beside its pole",
     {1, "C", {0}, {INF}, call(SC_IF, {call(SC_GTHAN, {x, 0}), 20 / x, 30}) + 3 * x, {}},
     15.491933},
    {"a root of what may be negative",
     {-1,
      "CC",
      {0, 0},
      {90, 9},
      call(SC_IF, {call(SC_GTHAN, {x, y}), call(SC_SQRT, {x - y}), 0}) - 0.1 * x + 0.05 * y,
      {}},
     2.5},
    {"the least of a line and the greatest of two curves",
     {1, "C", {1}, {4}, call(SC_MIN, {10 - 2 * x, call(SC_MAX, {x * x, 2 * x})}), {}},
     2},
    {"convex, with whole numbers and little else",
     {1,
      "IC",
      {0, 0},
      {4, INF},
      9.7 * x* x + 2.36 * x* y + 4.58 * y* y - 3.3 * x - 3.2 * y,
      {2 * x + y <= 8}},
     -0.558952},
    {"a whole number that misses a row in the tenth digit",
     {-1,
      "CI",
      {0.2, 0},
      {2.41, 3},
      x - y,
      {power(y, 2) <= 2.711259723, 1.5 * log(1 + y * y) >= 1.039720771}},
     1.41},
    {"convex, a logarithm of powers far apart",
     {1,
      "CC",
      {-100, -100},
      {100, 100},
      2 * log(call(SC_EXP, {2.9 - x - 1.8 * y}) + call(SC_EXP, {2.7 * x + 0.8 * y + 1.7})) +
          0.05 * (x * x + y * y),
      {}},
     -9.949107},
    {"a form that bends the wrong way in two of five directions",
     {1,
      "CCCCC",
      {0, 0, 0, 0, 0},
      {10, 10, 10, 10, 10},
      2.6 * x* x + 4.46 * x* y - 0.85 * x* z + 0.59 * x* a - 0.11 * x* b + 11.08 * y* y + 7.08 * y* z -
          3.42 * y* a - 3.68 * y* b + 6.61 * z* z + 2.29 * z* a - 5.96 * z* b + 0.44 * a* a - 1.06 * a* b +
          0.58 * b* b + 3.73 * x - 0.76 * y - 0.29 * z - 0.78 * a + 0.85 * b,
      {0.7 * x - 0.5 * y - 1.4 * z - 1.2 * a + 1.7 * b <= 1.4,
       0.1 * x + 1.5 * y - z + 0.6 * a + 0.9 * b <= 4.94,
       -0.1 * x + 2 * y - 0.8 * z + 0.4 * a - 0.1 * b <= 0.48,
       -1.6 * y - 1.9 * z + 1.5 * a - 1.4 * b <= -3.72}},
     -19.982664},
    {"a curved valley down to 0, where terms cancel out",
     {1,
      "CCCC",
      {-10, -10, -10, -10},
      {10, 10, 10, 10},
      100 * power(y - power(x, 2), 2) + power(1 - x, 2) + 90 * power(a - power(z, 2), 2) + power(1 - z, 2) +
          10.1 * (power(y - 1, 2) + power(a - 1, 2)) + 19.8 * (y - 1) * (a - 1),
      {}},
     0},
    {"0 at the best, and hardly less beside it",
     {-1,
      "CC",
      {-1, -10},
      {19, -5},
      power(x + x, 2) * (6.5 * call(SC_EXP, {0.5 * y - 2}) + 2 * call(SC_TANH, {y})),
      {}},
     0},
    {"free columns, one of them in thousandths",
     {1,
      "CC",
      {-INF, -INF},
      {INF, INF},
      4 * power(x, 2) - 2.1 * power(x, 4) + power(x, 6) / 3 + x*(0.001 * y) - 4 * power(0.001 * y, 2) +
          4 * power(0.001 * y, 4),
      {}},
     -1.031628},
    {"upkeep that grows with the years beyond all numbers",
     {1, "C", {1}, {INF}, (50 + 3 * call(SC_EXP, {0.3 * x})) / x, {}},
     10.379336},
    {"a discount that a condition needn't guard",
     {1,
      "C",
      {1},
      {20},
      call(SC_IF, {call(SC_GTOREQ, {x, 3}), 8 * call(SC_POWER, {1.04, 0 - x}), 20}) + x,
      {}},
     10.1119709},
    {"two curves that don't meet",
     {1, "CC", {0, 0}, {INF, INF}, 0, {power(x, 2) + power(y, 2) <= 1, x* y >= 0.6}},
     NAN},
};

} // namespace

TEST(Global, OptimaAreProven) {
  for (const CASE& c : CASES) {
    SCOPED_TRACE(c.name);
    LOADED model;
    // A failed ASSERT leaves the whole test, so later cases are not run; a failed EXPECT lets the
    // loop go on.
    ASSERT_EQ(model.load(c.model), 0);
    int status;
    // An infeasible problem is a result like others: the call still returns 0 and only the status
    // tells.
    EXPECT_EQ(QSsolveGOP(model, &status), 0);
    // Without a feasible point there is neither objective nor bound to compare.
    if (std::isnan(c.objective)) {
      EXPECT_EQ(status, STATUS_INFEASIBLE);
      continue;
    }
    double objective, bound;
    EXPECT_EQ(status, STATUS_OPTIMAL);
    ASSERT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &objective), 0);
    ASSERT_EQ(QSgetInfo(model, ITEM_NOWBOUND, &bound), 0);
    // Makes the tolerances relative for large optima and absolute for small ones: an optimum of
    // -3098.39 may be missed by 0.0031, one of 0 by 1e-6.
    const double size = std::max(1.0, std::abs(c.objective));
    EXPECT_NEAR(objective, c.objective, 1e-6 * size);
    // The bound has to lie on the far side of the objective: below it when minimising, above it
    // when maximising. For sense -1 and an objective of 400 this reads -bound <= -400, so the
    // bound must be at least 400, without any tolerance.
    EXPECT_LE(c.model.sense * bound, c.model.sense * objective);
    // The gap may be about ten times as wide as the error allowed for the objective itself.
    EXPECT_NEAR(objective, bound, 1.01e-5 * size);
  }
}

// Each pool has sources of its own and serves all products. Two qualities count.
TEST(Global, PoolsAreProvenSoon) {
  constexpr int PRODUCTS = 4, QUALITIES = 2, SOURCES = 5, POOLS = 2;
  constexpr double COST[] = {7, 3, 2, 10, 5}, PRICE[] = {16, 25, 15, 10}, DEMAND[] = {10, 25, 30, 10};
  // What one unit of each source holds of each quality; MOST limits the same qualities in the
  // products.
  constexpr double HAS[SOURCES][QUALITIES] = {{1, 0.5}, {4, 2}, {4, 0.9}, {3, 1}, {1, 1.6}};
  constexpr double MOST[PRODUCTS][QUALITIES] = {{3, 0.75}, {4, 1.5}, {1.5, 0.8}, {3, 1.8}};
  // Pool p draws on the sources from FIRSTSOURCE[p] up to, but not including, FIRSTSOURCE[p + 1]:
  // 0 and 1 for the first pool, 2 to 4 for the second. The last entry must equal SOURCES.
  constexpr int FIRSTSOURCE[] = {0, 2, 5};
  auto source = [](int i) { return column(i); };
  auto flow = [](int pool, int product) { return column(SOURCES + pool * PRODUCTS + product); };
  // Columns are laid out as sources, flows, qualities: flow(1, 2) is column 5 + 4 + 2 = 11 and
  // quality(1, 1) is column 5 + 8 + 2 + 1 = 16, the last of 17.
  auto quality = [](int pool, int k) { return column(SOURCES + POOLS * PRODUCTS + pool * QUALITIES + k); };
  const int columns = SOURCES + POOLS * PRODUCTS + POOLS * QUALITIES;
  SMALLMODEL blend;
  blend.sense = -1;
  blend.columnType.assign(columns, 'C');
  blend.lower.assign(columns, 0);
  blend.upper.assign(columns, INF);
  for (int i = 0; i < SOURCES; ++i) {
    blend.upper[i] = 75;
    // The first source sets the objective and the others subtract from it, so it needs no start
    // value.
    blend.objective = i ? blend.objective - COST[i] * source(i) : -COST[i] * source(i);
  }
  for (int p = 0; p < POOLS; ++p) {
    FORMULA out = flow(p, 0), in = source(FIRSTSOURCE[p]);
    for (int j = 1; j < PRODUCTS; ++j) out = out + flow(p, j);
    for (int i = FIRSTSOURCE[p] + 1; i < FIRSTSOURCE[p + 1]; ++i) in = in + source(i);
    // What enters a pool leaves it. The rows for quality below depend on this balance.
    blend.rows.push_back(in == out);
    for (int k = 0; k < QUALITIES; ++k) {
      FORMULA mixed = 0;
      for (int i = FIRSTSOURCE[p]; i < FIRSTSOURCE[p + 1]; ++i) mixed = mixed + HAS[i][k] * source(i);
      // A product of two columns, which makes the problem nonconvex. When nothing flows, both
      // sides are 0 and the quality may take any value.
      blend.rows.push_back(quality(p, k) * out == mixed);
    }
  }
  for (int j = 0; j < PRODUCTS; ++j) {
    const FORMULA all = flow(0, j) + flow(1, j);
    blend.objective = blend.objective + PRICE[j] * all;
    blend.rows.push_back(all <= DEMAND[j]);
    // The limit is multiplied by the amount instead of dividing the mixture by it, so the row also
    // holds as 0 <= 0 for a product that isn't made.
    for (int k = 0; k < QUALITIES; ++k)
      blend.rows.push_back(quality(0, k) * flow(0, j) + quality(1, k) * flow(1, j) <= MOST[j][k] * all);
  }
  LOADED model;
  ASSERT_EQ(model.load(blend), 0);
  int status;
  double objective;
  EXPECT_EQ(QSsolveGOP(model, &status), 0);
  EXPECT_EQ(status, STATUS_OPTIMAL);
  EXPECT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &objective), 0);
  EXPECT_NEAR(objective, 1024.583333, 1e-3);
}

// A split that leaves the point of the relaxation where it was may still be the right one. The proof takes
// some 250 steps, and 18,000 where such splits count for nothing.
TEST(Global, SplitsThatHelpOnlyLaterAreMade) {
  LOADED model;
  // The factors bring three very different ranges to the same one: p, q and r each run from -10 to
  // 10. At the best points each term of the row is 16, so p = 4, q = 2.83, r = 2 up to signs.
  // Changing two signs leaves the product as it is, hence four points are equally good.
  const FORMULA p = 100 * x, q = 0.1 * y, r = 0.01 * z;
  ASSERT_EQ(model.load({1,
                        "CCC",
                        {-0.1, -100, -1000},
                        {0.1, 100, 1000},
                        -1 * p * q * r,
                        {power(p, 2) + 2 * power(q, 2) + 4 * power(r, 2) <= 48}}),
            0);
  int status, steps;
  EXPECT_EQ(QSsolveGOP(model, &status), 0);
  EXPECT_EQ(status, STATUS_OPTIMAL);
  ASSERT_EQ(QSgetInfo(model, ITEM_NOWSTEPS, &steps), 0);
  // Lies well between the two counts named above, so that small changes of the search don't
  // matter.
  EXPECT_LT(steps, 2000);
}

// What is convex only as a whole takes a few boxes, and thousands where only its terms are known.
TEST(Global, ConvexWholesAreProvenSoon) {
  constexpr int PAIRS = 6;
  const auto one = [](int i) { return column(i); };
  // The first half of the columns holds one part of each pair, the second half the other: pair 2
  // is columns 2 and 8.
  const auto other = [](int i) { return column(PAIRS + i); };
  const auto root = [](const FORMULA& of) { return call(SC_SQRT, {of}); };
  // Starts from the first term, so no constant 0 enters the formula whose shape is being tested.
  const auto sum = [](auto term) {
    FORMULA all = term(0);
    for (int i = 1; i < PAIRS; ++i) all = all + term(i);
    return all;
  };
  const FORMULA both = sum(one) + sum(other);
  struct WHOLE {
    const char* name;
    int sense;
    FORMULA objective;
    std::vector<RELATION> rows;
  };
  // Only sense, objective and rows differ; types and bounds are the same for all and come with the
  // load. The second entry must remain the one with the rooms, as its rows for the areas are added
  // by index below.
  std::vector<WHOLE> wholes{
      {"distance of distributions",
       1,
       sum([&](int i) { return one(i) * log(one(i) / other(i)); }),
       {sum(one) == 1, sum(other) == 1, sum([&](int i) { return i * one(i); }) >= 3.5,
        sum([&](int i) { return i * other(i); }) <= 1.5}},
      {"rooms of given areas", 1, both, {sum([&](int i) { return (i + 1) * one(i); }) <= 60}},
      {"output of two means",
       -1,
       sum([&](int i) { return (i + 3) * power(one(i), 0.5) * power(other(i), 0.3); }),
       {sum(one) <= 10, sum(other) <= 8}},
      {"way through points",
       1,
       sum([&](int i) { return root(power(one(i) - i, 2) + power(other(i) - i * i, 2)); }),
       {sum([&](int i) { return one(i) - other(i); }) == 3}},
      {"logarithm of powers",
       1,
       log(1 + sum([&](int i) { return call(SC_EXP, {one(i) - i * other(i)}); })) + 0.1 * both,
       {sum(one) >= 9}},
      {"squares that shares divide and multiply",
       1,
       sum([&](int i) {
         const FORMULA share = 0.1 + other(i), part = one(i) / share;
         // Multiplied out, a term is one² / share - (i + 3) * one + (other + 1) * share. Each of
         // these parts is convex where share is positive, though the factors as written don't show
         // it.
         return (power(part, 2) - (i + 3) * part + other(i) + 1) * share;
       }),
       {sum(other) <= 8}},
  };
  // The product is not a convex function, but the points with positive sides and at least this
  // area form a convex set. The areas are 5, 8, and so on up to 20.
  for (int i = 0; i < PAIRS; ++i) wholes[1].rows.push_back(one(i) * other(i) >= 5 + 3 * i);
  for (WHOLE& whole : wholes) {
    SCOPED_TRACE(whole.name);
    // These rows are the only lower limits, as the bounds passed below are -INF. They keep the
    // logarithms and quotients away from 0.
    for (int j = 0; j < 2 * PAIRS; ++j) whole.rows.push_back(column(j) >= 1e-3); // as many models give bounds
    LOADED model;
    const std::vector<double> lower(2 * PAIRS, -INF), upper(2 * PAIRS, 50);
    ASSERT_EQ(
        model.load({whole.sense, std::string(2 * PAIRS, 'C'), lower, upper, whole.objective, whole.rows}), 0);
    // Keeps a search that misses the convexity from running on through thousands of boxes.
    ASSERT_EQ(QSsetModelIntParameter(model, PAR_GOPTIMELIMIT, 300), 0);
    int status, steps;
    EXPECT_EQ(QSsolveGOP(model, &status), 0);
    EXPECT_EQ(status, STATUS_OPTIMAL);
    ASSERT_EQ(QSgetInfo(model, ITEM_NOWSTEPS, &steps), 0);
    EXPECT_LT(steps, 20);
  }
}

// The ratio of a gear train, where all errors are small: 16 * 19 / ( 43 * 49) is the best.
TEST(Global, TheGapIsSmallBesideTheObjective) {
  LOADED model;
  // Swapping x with y or z with a changes nothing, so several points are equally good and only the
  // objective is compared.
  ASSERT_EQ(
      model.load({1, "IIII", {12, 12, 12, 12}, {60, 60, 60, 60}, power(1 / 6.931 - x * y / (z * a), 2), {}}),
      0);
  int status;
  double objective;
  EXPECT_EQ(QSsolveGOP(model, &status), 0);
  EXPECT_EQ(status, STATUS_OPTIMAL);
  EXPECT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &objective), 0);
  // The best ratio misses 1 / 6.931 by 1.64e-6, whose square is 2.7e-12. An absolute gap of 1e-6
  // would already accept a ratio that is off by 0.001.
  EXPECT_NEAR(objective, 2.700857e-12, 1e-17);
}

// A charge that fades within microseconds: nearly all that relaxations see of it is 0.
TEST(Global, NothingIsProvenWithinTheDigitsOfTinyData) {
  // The charges follow 1e-9 * exp(-t / 4e-6) closely: for t = 4e-6 that is 3.68e-10 beside the
  // given 3.7e-10. So the fit should come near x = 1e-9 and y = 4e-6.
  constexpr double TIME[] = {0, 1e-6, 2e-6, 4e-6, 9e-6},
                   CHARGE[] = {1e-9, 7.8e-10, 6.1e-10, 3.7e-10, 1.06e-10};
  SMALLMODEL fit{1, "CC", {0, 0}, {INF, INF}, 0, {}};
  for (int i = 0; i < 5; ++i)
    fit.objective = fit.objective + power(CHARGE[i] - x * call(SC_EXP, {-TIME[i] / y}), 2);
  LOADED model;
  ASSERT_EQ(model.load(fit), 0);
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_GOPTIMELIMIT, 1), 0);
  int status;
  double objective;
  (void)QSsolveGOP(model, &status); // the limit may end it
  // Even when the limit ends the search, a point with a value must be there.
  ASSERT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &objective), 0);
  // With x = 0 the squares of the charges add up to 2.1e-18, while the good fit leaves about
  // 2e-23. The threshold between them lets optimality be claimed only for a real fit.
  EXPECT_TRUE(status != STATUS_OPTIMAL || objective < 1e-21);
}

// The logarithm has no value where the optimum is, nor is it asked for one.
TEST(Global, ConditionsGuardFunctions) {
  LOADED model;
  // For x > 1 the logarithm is positive, so the least value is x itself at the lower bound, -4.
  ASSERT_EQ(model.load({1, "C", {-4}, {9}, call(SC_IF, {call(SC_GTHAN, {x, 1}), log(x), x}), {}}), 0);
  int status;
  double objective;
  EXPECT_EQ(QSsolveGOP(model, &status), 0);
  EXPECT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &objective), 0);
  EXPECT_NEAR(objective, -4, 1e-6);
}

// Limits of the boxes are no end of the problem.
TEST(Global, StepsAndConditionsMayLeaveAProblemUnbounded) {
  // The step adds at most 1 in the first objective and y does the growing; in the second both
  // columns can grow; in the third y counts for nothing and only x leads outwards.
  for (const FORMULA& objective :
       {call(SC_IF, {call(SC_GTHAN, {x, 3}), 1, 0}) + 0.1 * y, call(SC_FLOOR, {x / 3}) + y,
        call(SC_IF, {call(SC_GTHAN, {x, 0}), log(x), 0}) + 0.1 * x + 0 * y}) {
    LOADED model;
    ASSERT_EQ(model.load({-1, "CC", {0, 0}, {INF, INF}, objective, {}}), 0);
    int status;
    EXPECT_EQ(QSsolveGOP(model, &status), 0);
    EXPECT_EQ(status, STATUS_UNBOUNDED);
  }
}

// The boxes end where the search is limited; the best point lies farther out.
TEST(Global, NothingIsProvenBeyondTheLimits) {
  LOADED model;
  // This is (x - 20)² - 400 - cos(x - 20), which is least at x = 20 with -401. A box that ends at
  // 10 doesn't contain that point.
  ASSERT_EQ(model.load({1, "C", {-INF}, {INF}, x * x - 40 * x - call(SC_COS, {x - 20}), {}}), 0);
  int status;
  // The same loaded model is solved twice, so the second solve must not keep the boxes or the
  // status of the first. Only the first pair names its type; the second takes it over.
  for (auto [limit, expected] : {std::pair{10.0, STATUS_LOCALOPT}, {1000.0, STATUS_OPTIMAL}}) {
    ASSERT_EQ(QSsetModelDouParameter(model, PAR_BOXBOUND, limit), 0);
    EXPECT_EQ(QSsolveGOP(model, &status), 0);
    EXPECT_EQ(status, expected) << limit;
  }
}
