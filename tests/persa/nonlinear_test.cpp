/*
 * Solves small nonlinear models through the library's QS calls and holds the results against
 * answers known beforehand. CASES pairs each model with a status and, where they are given,
 * objective, point, prices and reduced costs; check loads one, solves it and compares, with
 * expectNear for the vectors. The later tests build models of their own for what a table can't
 * hold: callbacks, threads, repeated solves, stops, ranges and the class of a form. The formula
 * helpers and the columns x to w are shared constants. A model has to be loaded before it gets
 * parameters, callbacks or a start point, and these have to be set before the solve.
 */
#include "tests/persa/small_model.h"

#include <algorithm>
#include <gtest/gtest.h>

#include <cmath>
#include <ctime>
#include <thread>

using namespace persa;

namespace {

constexpr double INF = 1e30;

// Builds a node of a formula and computes nothing. Plain numbers go through std::exp, so that in
// exp(x) == std::exp(1.5) the right side is already a constant when the row is made.
FORMULA exp(const FORMULA& a) {
  return call(SC_EXP, {a});
}
FORMULA log(const FORMULA& a) {
  return call(SC_LN, {a});
}
FORMULA square(const FORMULA& a) {
  return call(SC_SQR, {a});
}

// The absolute value. A column times its own distance is a square that keeps its sign, -3 giving
// -9, which the pipe equations use for flow in either direction.
FORMULA distance(const FORMULA& a) {
  return call(SC_ABS, {a});
}

// These have to stand before CASES: globals of one file are built in the order they are written,
// and the formulas in the table are made from them. Columns past the fourth are written as
// column(j).
const FORMULA x = column(0), y = column(1), z = column(2), w = column(3);

// The entries are filled by position, so a new field belongs at the end, with a default. A case
// that sets errorRow has to spell out the empty vectors before it.
struct CASE {
  const char* name;
  SMALLMODEL model;
  int status;
  double objective = 0;
  std::vector<double> point = {}, dual = {}, reducedCost = {}; // empty: not compared
  // -2 is what a case without a faulty row expects. -1 stands for the objective, as with 1 / x at
  // x = 0, and from 0 on it is the index of a row.
  int errorRow = -2;
};

// A price is the gain in the objective per unit of a row's right-hand side, and a reduced cost is
// what the prices leave of the gradient. In "squares that a row and a bound hold back" the
// gradient at (1, 0) is (2 * (1 - 3), 2 * (0 + 1)) = (-4, 2). x lies between its bounds, so the
// row's price has to be -4, and y keeps 2 - (-4) = 6. Cases with several best points or open
// prices leave those vectors empty. ManyThreadsAtOnce picks its cases by position, so a new case
// near the top changes what it runs.
const std::vector<CASE> CASES{
    {"convex quadratic",
     {1, "CC", {0, 0}, {INF, INF}, x* x + y* y - 4 * x - 6 * y, {x + y <= 4}},
     STATUS_OPTIMAL,
     -12.5,
     {1.5, 2.5},
     {-1},
     {0, 0}},
    {"concave maximum: signs in the user's sense",
     {-1, "CC", {0, 0}, {1, INF}, 4 * x + 6 * y - x* x - y* y, {x + y <= 3}},
     STATUS_OPTIMAL,
     11,
     {1, 2},
     {2},
     {0, 0}},
    {"a bound that holds the maximum back",
     {-1, "CC", {0, 0}, {1, INF}, 4 * x + 6 * y - x* x - y* y, {}},
     STATUS_OPTIMAL,
     12,
     {1, 3},
     {},
     {2, 0}},
    {"large coefficients, small price",
     {1, "CC", {0, 0}, {INF, INF}, square(x - 1) + square(y - 2), {1e9 * x + 1e9 * y == 5e9}},
     STATUS_OPTIMAL,
     2,
     {2, 3},
     {2e-9},
     {0, 0}},
    {"squares that a row and a bound hold back",
     {1, "CC", {0, 0}, {INF, INF}, square(x - 3) + square(y + 1), {x + y <= 1}},
     STATUS_OPTIMAL,
     5,
     {1, 0},
     {-4},
     {0, 6}},
    {"an idle machine whose setting may be anything: what it costs is told by the best",
     {1, "CCC", {0, 0, 0}, {INF, 5, INF}, x* square(y - 2) + 3 * x + 2 * z, {x + z >= 10}},
     STATUS_OPTIMAL,
     20,
     {},
     {2},
     {1, 0, 0}},
    {"each row wants another quality of what isn't made",
     {-1,
      "CCC",
      {0, 0, 0},
      {INF, INF, INF},
      5 * x - x* y + 3 * z,
      {x + z <= 10, x* y >= 3 * x, x* y <= 4 * x}},
     STATUS_OPTIMAL,
     30,
     {},
     {3, -2, 0},
     {-1, 0, 0}},
    {"shares of a mixture that isn't worth making",
     {-1, "CCC", {0, 0, 0}, {39, INF, INF}, x* z, {y + z == 1, 6 * x* z + x* y <= 0}},
     STATUS_OPTIMAL,
     0,
     {},
     {0, 1.0 / 6},
     {}},
    {"quadratic row",
     {-1, "CC", {-INF, -INF}, {INF, INF}, x + y, {x * x + y * y <= 2}},
     STATUS_OPTIMAL,
     2,
     {1, 1},
     {0.5}},
    {"costs that equations give in parts",
     {1, "CCCC", {0, 0, 0, 0}, {INF, INF, INF, INF}, w, {w == z + x * x, z == call(SC_EXP, {y}), x + y >= 2}},
     STATUS_OPTIMAL,
     3.66196545,
     {1.1591585046, 0.8408414954, 2.3183170092, 3.6619654481},
     {1, 1, 2.3183170092}},
    {"stock against a normal demand", // the distribution is 0.85 there
     {1, "C", {-INF}, {INF}, 3 * x + 20 * call(SC_PSL, {x}), {}},
     STATUS_OPTIMAL,
     4.66317467},
    {"two parallel pipes, in small units",
     {1, "CC", {-INF, -INF}, {INF, INF}, 0, {x + y == 0.01, 4000 * x* distance(x) == 200 * y* distance(y)}},
     STATUS_OPTIMAL,
     0,
     {0.00182744, 0.00817256}},
    {"equations in units far apart", // Clp's presolve can't take what a search makes of them
     {1,
      "CCCC",
      {-INF, -INF, -INF, -INF},
      {INF, INF, INF, INF},
      0,
      {-0.05 * x - 1.5 * y + 0.0005 * z + 300 * w == 0.756526551428,
       -0.01 * z + 15 * x - 20000 * w + 150 * y == -36.3436811017,
       -10000 * y* distance(y) + 200000 * w + 5e-5 * z* distance(z) == -227.22320264,
       3000 * y + 1e8 * w* distance(w) - 100 * x - 0.2 * z == 611.60788153}},
     STATUS_OPTIMAL,
     0,
     {-2.906897986, 0.208961012, 1609.5934954, 0.000399421408}},
    {"equations whose terms are smaller than the tolerance",
     {1,
      "CCC",
      {-INF, -INF, -INF},
      {INF, INF, INF},
      0,
      {0.05 * y - 0.05 * x - 0.2 * z == -0.0046631710739,
       5e-7 * z* distance(z) + 1e-7 * y* distance(y) == 3.83101486481e-10,
       5e-9 * y + 2e-9 * z == 1.53256662089e-10}},
     STATUS_OPTIMAL,
     0,
     {0.0087792358, 0.0201844671, 0.0261671632}},
    {"an angle, and not a thousand turns more",
     {1,
      "CC",
      {-INF, 0},
      {INF, INF},
      0,
      {10 * y * call(SC_SIN, {x}) == -0.6, 10 * y* y - 10 * y* call(SC_COS, {x}) == -0.3}},
     STATUS_OPTIMAL,
     0,
     {-1.045065, 0.06936762}},
    {"tiny equations without a solution",
     {1, "CC", {-INF, -INF}, {INF, INF}, 0, {x * y == 1e-9, x + y == 0}},
     STATUS_INFEASIBLE},
    {"the steady state of a reactor",
     {1,
      "CCC",
      {0, 0, 0},
      {INF, INF, INF},
      0,
      {x == 7.2e10 * exp(-8750 / y), z == 1 / (1 + x), y == 350 + 209.2 * x* z / 1.5}},
     STATUS_OPTIMAL,
     0,
     {1235.475, 489.3539, 8.08750e-4}},
    {"an equation that keeps a cost from being lower",
     {1, "CCC", {0, 0, 50}, {9, 8, INF}, x + y, {z == x * x + y * y}},
     STATUS_OPTIMAL,
     7.07106781},
    {"nonconvex quadratic",
     {-1, "CC", {0, 0}, {INF, INF}, x* y, {x + y <= 10}},
     STATUS_OPTIMAL,
     25,
     {5, 5},
     {5}},
    {"nonlinear, four columns",
     {1,
      "CCCC",
      {1, 1, 1, 1},
      {5, 5, 5, 5},
      x* w*(x + y + z) + z,
      {x * y * z * w >= 25, x* x + y* y + z* z + w* w == 40}},
     STATUS_OPTIMAL,
     17.0140172892,
     {1, 4.7429996435, 3.8211499792, 1.3794082932},
     {0.5522936594, -0.1614685642},
     {1.0878712139, 0, 0, 0}},
    {"equations without an objective",
     {1, "CC", {0, 0}, {INF, INF}, 0, {x * x + y * y == 25, x - y == 1}},
     STATUS_OPTIMAL,
     0,
     {4, 3}},
    {"more equations than columns",
     {1, "CC", {0, 0}, {INF, INF}, 0, {exp(x) == std::exp(1.5), x + y == 4, y - x == 1}},
     STATUS_OPTIMAL,
     0,
     {1.5, 2.5}},
    {"convex by its terms",
     {1, "CC", {0, 0}, {INF, INF}, exp(x) + y, {x + y >= 2}},
     STATUS_OPTIMAL,
     3,
     {0, 2}},
    {"nothing below 0, though a search may run away",
     {1, "CCC", {-INF, -INF, -INF}, {INF, INF, INF}, z, {z == square(x - 1) + square(square(y - 3))}},
     STATUS_OPTIMAL,
     0},
    {"everything fixed", {1, "C", {2}, {2}, exp(x), {x <= 3}}, STATUS_OPTIMAL, std::exp(2), {2}},
    {"no value left of 0", {-1, "C", {-INF}, {INF}, log(x) - x, {}}, STATUS_OPTIMAL, -1, {1}},
    {"user's function", {1, "C", {-INF}, {INF}, call(SC_USER, {x, 3}), {}}, STATUS_LOCALOPT, 2, {3}},
    {"distances, best in the middle",
     {1, "C", {-INF}, {INF}, distance(x - 1) + distance(x - 3) + distance(x - 8), {}},
     STATUS_OPTIMAL,
     7,
     {3}},
    {"the shortest way to three places, best at one of them", // whose pull holds that of the others
     {1,
      "CC",
      {-INF, -INF},
      {INF, INF},
      3 * call(SC_SQRT, {square(x - 1) + square(y - 2)}) + call(SC_SQRT, {square(x - 5) + square(y - 5)}) +
          call(SC_SQRT, {square(x) + square(y - 9)}),
      {}},
     STATUS_OPTIMAL,
     5 + 5 * std::sqrt(2),
     {1, 2},
     {},
     {0, 0}},
    {"a distance that is nothing, in an equation",
     {1,
      "CCC",
      {-INF, -INF, 0},
      {INF, INF, INF},
      3 * distance(x) + distance(y),
      {x + exp(z) == 2, y + exp(z) == 3}},
     STATUS_OPTIMAL,
     1,
     {0, 1, std::log(2)},
     {-1, 1}},
    {"waves, which are none far out",
     {1, "CC", {0, 0}, {INF, INF}, call(SC_SIN, {x}) * call(SC_SIN, {y}) + call(SC_COS, {x + y}), {}},
     STATUS_LOCALOPT,
     -1},
    {"a greatest value in an equation",
     {1, "CCC", {0, 0, 0}, {INF, INF, INF}, z + 0.1 * x, {z == call(SC_MAX, {x, y}), x + y == 10}},
     STATUS_OPTIMAL,
     5.5,
     {5, 5, 5}},
    {"a greatest value that is wanted",
     {-1, "CC", {0, 0}, {4, 9}, call(SC_MAX, {2 * x, y}), {}},
     STATUS_OPTIMAL,
     9},
    {"a cost that jumps",
     {1, "C", {0}, {100}, call(SC_IF, {call(SC_LTHAN, {x, 50}), 100 - x, x + 10}), {}},
     STATUS_OPTIMAL,
     50},
    {"servers for a queue",
     {1, "I", {1}, {30}, 10 * x + 100 * call(SC_PEL, {5, x}), {}},
     STATUS_OPTIMAL,
     50 + 100 * 0.284867810,
     {5}},
    {"convex with integers",
     {1, "IC", {0, 0}, {10, 10}, square(x - 2.6) + square(y - 1.3), {x + y <= 4}},
     STATUS_OPTIMAL,
     0.25,
     {3, 1},
     {-0.6}},
    {"nonlinear with integers",
     {-1, "CI", {0, 0}, {10, 3}, y* log(1 + x) - x, {}},
     STATUS_OPTIMAL,
     3 * std::log(3) - 2,
     {2, 3}},
    {"a pole next to the best integer", {1, "I", {-50}, {50}, 0.4 / (-1 - x), {}}, STATUS_OPTIMAL, -0.4, {0}},
    {"a ratio of whole numbers, as close as they come",
     {1, "IIII", {12, 12, 12, 12}, {60, 60, 60, 60}, square(1 / 6.931 - x * y / (z * w)), {}},
     STATUS_OPTIMAL,
     0},
    {"infeasible, convex",
     {1, "CC", {-INF, -INF}, {INF, INF}, x, {x * x + y * y <= 1, x + y >= 3}},
     STATUS_INFEASIBLE},
    {"infeasible by its linear rows",
     {1, "CC", {0, 0}, {INF, INF}, x* y, {exp(x) <= 3, x + y <= 1, x + y >= 2}},
     STATUS_INFEASIBLE},
    {"infeasible, not convex", {1, "C", {-INF}, {INF}, x, {call(SC_SIN, {x}) == 2}}, STATUS_INFEASIBLE},
    {"duals beside fixed integers, which leave them open",
     {1,
      "CCII",
      {0, 0, 0, 0},
      {INF, INF, 1, 1},
      x* x + 3 * y* y + 0.1 * z + 0.2 * w,
      {x + y >= 0.5, x - z <= 0, y - w <= 0, z + w <= 1}},
     STATUS_OPTIMAL,
     0.35,
     {0.5, 0, 1, 0},
     {1, 0, -1, 0},
     {0, 0, 0.1, -0.8}},
    {"a valley in which all terms vanish, among others",
     {1,
      "CC",
      {-5, -INF},
      {INF, 5},
      2 * square(x) - 1.05 * square(square(x)) + square(x* x* x) / 6 - x* y + square(y),
      {}},
     STATUS_OPTIMAL,
     0,
     {0, 0}},
    {"prices of rows and columns that want other units",
     {1, "CC", {0, 1e-4}, {INF, INF}, 1e-6 * call(SC_SQRT, {x}) + 40 * y* y, {1e-5 * x * x + y >= 4e-4}},
     STATUS_OPTIMAL,
     1e-6 * std::pow(30, 0.25) + 4e-7,
     {std::sqrt(30), 1e-4},
     {0.025 * std::pow(30, -0.75)},
     {0, 8e-3 - 0.025 * std::pow(30, -0.75)}},
    {"whole numbers whose best value is 0",
     {1, "III", {0, 0, 0}, {1, 1, 1}, 3 * y - x + square(2 * x + 2 * y - z), {7 * y <= 9.5}},
     STATUS_OPTIMAL,
     0},
    {"a whole number that is divided by itself", {1, "I", {0}, {5}, x + x / x, {}}, STATUS_OPTIMAL, 2, {1}},
    {"infeasible with integers", {1, "IC", {0, 0}, {9, 9}, x, {x * x == 2, exp(y) <= 3}}, STATUS_INFEASIBLE},
    {"unbounded", {-1, "CC", {0, 0}, {INF, INF}, x* x - y, {x - y <= 2}}, STATUS_UNBOUNDED},
    {"unbounded slowly", {1, "CC", {0, 0}, {INF, INF}, exp(-x) - y, {x - y == 1}}, STATUS_UNBOUNDED},
    {"unbounded next to 0", {1, "C", {0}, {INF}, log(x), {}}, STATUS_UNBOUNDED},
    {"a quotient by what has to be 0",
     {1, "C", {0}, {INF}, 1 / x, {x <= 0}},
     STATUS_NUMERR,
     0,
     {},
     {},
     {},
     -1},
    {"a row without value anywhere",
     {1, "CC", {0, 0}, {5, 5}, x, {x + y <= 9, log(-1 - x * y) <= 3}},
     STATUS_NUMERR,
     0,
     {},
     {},
     {},
     1},
};

// Called back for SC_USER with the values of the arguments. For call(SC_USER, {x, 3}) it gives (x
// - 3)² + 2, so the least value is 2 at x = 3.
int triple(int, int count, const double* a, void*, double* result) {
  *result = (a[0] - a[count - 1]) * (a[0] - a[count - 1]) + 2;
  return 0;
}

// Runs over the expected values alone: an empty vector compares nothing, and found may be longer.
// It must not be shorter, since found[i] isn't checked.
void expectNear(const std::vector<double>& found, const std::vector<double>& expected, const char* what) {
  // The tolerance is relative, except for an expected 0. A fixed 1e-6 would take 0 for the price
  // 2e-9 of "large coefficients, small price"; this way it has to be met within 2e-14.
  for (size_t i = 0; i < expected.size(); ++i)
    EXPECT_NEAR(found[i], expected[i], expected[i] == 0 ? 1e-6 : 1e-5 * std::abs(expected[i]))
        << what << " " << i;
}

// A failed ASSERT leaves this function and not the test, so the cases after it still run. The
// trace puts the case's name into each message.
void check(const CASE& c) {
  SCOPED_TRACE(c.name);
  LOADED model;
  ASSERT_EQ(model.load(c.model), 0);
  // The function is set on the single model, so each one gets it before it is solved, though just
  // one formula in the table calls it.
  EXPECT_EQ(QSsetUsercalc(model, triple, nullptr), 0);
  EXPECT_EQ(QSsetModelIntParameter(model, PAR_STARTS, 3), 0);
  int status = 0, errorRow = 0;
  EXPECT_EQ(QSsolveMIP(model, &status), 0);
  EXPECT_EQ(status, c.status);
  // Asked for after successful solves too, where the -2 of the default has to come back.
  EXPECT_EQ(QSgetErrorRowIndex(model, &errorRow), 0);
  EXPECT_EQ(errorRow, c.errorRow);
  // A wrong status has been reported above, and comparing values would only add noise. The other
  // statuses in the table, infeasible, unbounded and numeric error, come without a point to read.
  if (status != c.status || (status != STATUS_OPTIMAL && status != STATUS_LOCALOPT)) return;
  double objective;
  // One entry more than there are rows, since data() of an empty vector may be null and several
  // cases have no rows. expectNear never looks at the extra entry.
  std::vector<double> point(c.model.columnType.size()), dual(c.model.rows.size() + 1),
      reducedCost(point.size());
  ASSERT_EQ(QSgetMIPSolution(model, &objective, point.data()), 0);
  ASSERT_EQ(QSgetDualMIPsolution(model, nullptr, dual.data(), reducedCost.data(), nullptr, nullptr), 0);
  // Absolute up to a size of 1 and relative beyond it: an objective of 30 may be off by 3e-5.
  EXPECT_NEAR(objective, c.objective, 1e-6 * std::max(1.0, std::abs(c.objective)));
  expectNear(point, c.point, "x");
  // Signs follow the user's sense. In the concave maximum the gradient at (1, 2) is (4 - 2, 6 - 4)
  // = (2, 2), so the price is 2 and not -2.
  expectNear(dual, c.dual, "dual");
  expectNear(reducedCost, c.reducedCost, "reduced cost");
}

} // namespace

TEST(Nonlinear, KnownAnswers) {
  for (const CASE& c : CASES) check(c);
}

TEST(Nonlinear, APointOnAWayWithoutAnEndIsNoOptimum) {
  // The second objective equals L / (L + 1) with L = ln(x + 10). It is 0.706 at x = 1 and 0.933 at
  // x = 1e6, and it nears 1 without reaching it, so that whatever point a search ends on, a better
  // one lies farther out.
  const SMALLMODEL MODELS[] = {
      // The way down comes ever closer to 0. A search ends on it where digits do.
      {1, "CC", {0, 0}, {INF, INF}, call(SC_SQRT, {x * x + y * y + 1}) - x + 1 / y, {}},
      // With each power of ten it gets better by less, so that there is an end.
      {-1, "C", {1}, {INF}, x / (x + x / call(SC_LN, {x + 10})), {}},
      // The last row says the same as the one before, and its price next to that one's is mere rounding.
      {-1,
       "CC",
       {-INF, -INF},
       {INF, INF},
       -0.5 * x,
       {0.01 * (exp(-0.03 * y) - 0.5 * y - 1.5 * x) <= 0.861, 100 * (7 * x + 0.4 * y) == -11000,
        x * (7 * x + 0.4 * y) + 110 * x == 0}}};
  for (const SMALLMODEL& each : MODELS) {
    LOADED model;
    ASSERT_EQ(model.load(each), 0);
    int status = 0;
    EXPECT_EQ(QSsolveMIP(model, &status), 0);
    // A point was found, but OPTIMAL would claim a proof that can't exist here.
    EXPECT_EQ(status, STATUS_LOCALOPT);
  }
}

TEST(Nonlinear, NewSolutionsHaveTheirDefinedColumns) {
  LOADED model;
  // Both equations define a column by others, so a solver may take y and z out and search in x
  // alone. The callback still has to get them: x = 3 belongs with y = -1 and z = 1 + exp(3) / 100
  // = 1.2009.
  ASSERT_EQ(model.load({1, "CCC", {0, -INF, 0}, {9, INF, INF}, z, {y == x - 4, z == y * y + exp(x) / 100}}),
            0);
  struct SEEN {
    int points = 0, wrong = 0;
  } seen;
  // Captures nothing, so that it converts to a plain function pointer; the counts travel through
  // the user pointer. The parameter x hides the global column of that name.
  auto look = [](int, void* user, double objective, const double* x) {
    SEEN& seen = *static_cast<SEEN*>(user);
    ++seen.points;
    // z is the objective itself, which lets x[2] be held against the reported value. A point
    // counts once, even if both columns are off.
    seen.wrong += std::abs(x[1] - (x[0] - 4)) > 1e-6 || std::abs(x[2] - objective) > 1e-6;
    return 0;
  };
  EXPECT_EQ(QSsetMIPCallback(model, look, &seen), 0);
  EXPECT_EQ(QSsolveMIP(model, nullptr), 0);
  // Without this the test would pass if the callback were never called.
  EXPECT_GT(seen.points, 0);
  EXPECT_EQ(seen.wrong, 0);
}

// The linear algebra below is not made for threads; the library has to be.
TEST(Nonlinear, ManyThreadsAtOnce) {
  std::vector<std::thread> threads;
  for (int t = 0; t < 8; ++t)
    threads.emplace_back([t] {
      // Neighbouring threads overlap: case 2 belongs to threads 0, 1 and 2. That way the same
      // model may be solved several times at once, beside different ones. t is captured by value
      // because the loop goes on changing it.
      for (int i = t; i < t + 3; ++i) check(CASES[i % CASES.size()]);
    });
  // A std::thread that is destroyed before it is joined ends the program.
  for (std::thread& thread : threads) thread.join();
}

// Wave after wave with a better one always farther out, beside more columns than a proof is tried for: the
// best of many starts.
TEST(Nonlinear, SeveralStartsFindABetterOptimum) {
  constexpr int MANY = 130;
  // Only the first nine columns appear in the objective; the others are there for the count. The
  // waves are lowest near odd multiples of pi / 2, and the one closest to 14 is 9 * pi / 2 =
  // 14.137, with 0.137² / 20 - 5 = -4.9991.
  SMALLMODEL waves{1,
                   std::string(MANY, 'C'),
                   std::vector<double>(MANY, -20),
                   std::vector<double>(MANY, 20),
                   square(x - 14) / 20 + 5 * call(SC_COS, {2 * x}),
                   {}};
  for (int j = 1; j < 9; ++j) waves.objective = waves.objective + square(column(j));
  LOADED model;
  ASSERT_EQ(model.load(waves), 0);
  double one, many;
  int status;
  EXPECT_EQ(QSsolveMIP(model, &status), 0);
  EXPECT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &one), 0);
  // The same model is solved again, so the number of starts is the one setting that differs
  // between the two results.
  EXPECT_EQ(QSsetModelIntParameter(model, PAR_STARTS, 20), 0);
  EXPECT_EQ(QSsolveMIP(model, &status), 0);
  EXPECT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &many), 0);
  // The next best wave, near x = 11, is worse by about 0.45. A gap of 0.5 therefore means that the
  // first solve ended in a wave that is worse still.
  EXPECT_LT(many, one - 0.5);
  EXPECT_NEAR(many, -4.9991, 1e-3);
  EXPECT_EQ(status, STATUS_LOCALOPT);
}

// The first step of the search leads across the jump, to a cost of 10.
// Farther out nothing is gained, and digits are lost.
TEST(Nonlinear, PointsAreOfOrdinarySizeWhereAnySizeWillDo) {
  // No column can be negative, so the cost is at least 0, and x = 0 reaches it at any size. (0, 0,
  // 1, 0, 5) fits both rows: -3 * 25 = -75 and 2.5 * 1 = 2.5. With y = 0, z may grow as far as it
  // likes if w = (2.5 * z² - 2.5) / (2.6 * z) follows.
  SMALLMODEL products{1,
                      "CCCCC",
                      {0, 0, 0, 0, 2},
                      {INF, INF, INF, INF, INF},
                      0.5 * x * x + 2 * y * x + 2 * x * column(4),
                      {-3 * x * z - 3 * square(column(4)) + 4 * y + 3 * x == -75,
                       2.5 * square(z) - 2.6 * z * w + square(y) == 2.5}};
  LOADED model;
  ASSERT_EQ(model.load(products), 0);
  int status;
  EXPECT_EQ(QSsolveMIP(model, &status), 0);
  double objective;
  std::vector<double> point(5);
  ASSERT_EQ(QSgetMIPSolution(model, &objective, point.data()), 0);
  // Many points are equally good, so no particular one is expected, just one whose values stay
  // moderate.
  for (double value : point) EXPECT_LE(std::abs(value), 1e4);
}

TEST(Nonlinear, NoAnswerIsWorseThanTheStart) {
  // Above 5 the cost is 3 + x, up to 5 it is 10 + x. The start at 5.5 costs 8.5. A step too far
  // down lands on the upper branch, whose best is 10 at x = 0, worse than the start.
  SMALLMODEL jump{1, "C", {0}, {8}, call(SC_IF, {call(SC_GTHAN, {x, 5}), 3, 10}) + x, {}};
  LOADED model;
  ASSERT_EQ(model.load(jump), 0);
  const double start = 5.5;
  EXPECT_EQ(QSloadVarStartPoint(model, &start), 0);
  int status;
  double objective;
  EXPECT_EQ(QSsolveMIP(model, &status), 0);
  EXPECT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &objective), 0);
  // 8 is the limit as x comes down to 5. At 5 itself the comparison is false and the cost 15, so
  // the answer has to stop just above it.
  EXPECT_NEAR(objective, 8, 1e-6);
}

TEST(Nonlinear, AStopKeepsTheBestPoint) {
  // Far too many branches to try them all.
  SMALLMODEL hard{-1, "", {}, {}, 0, {}};
  FORMULA weight = 0;
  for (int j = 0; j < 30; ++j) {
    // fmod spreads the coefficients without random numbers, a over [1, 6) and b over [1, 5). For j
    // = 1 they are 3.31 and 4.77.
    double a = 1 + std::fmod(j * 7.31, 5), b = 1 + std::fmod(j * 3.77, 4);
    hard.columnType += 'I';
    hard.lower.push_back(0);
    hard.upper.push_back(3);
    // The product ties each column to the one seven places on, wrapping from 23 to 0, so that the
    // columns can't be decided one by one. Thirty of them with four values each make 4^30, about
    // 1e18, combinations.
    hard.objective = hard.objective + a * log(1 + column(j)) + 0.01 * (column(j) * column((j + 7) % 30));
    weight = weight + b * column(j);
  }
  hard.rows.push_back(weight <= 38.7);
  LOADED model;
  ASSERT_EQ(model.load(hard), 0);
  // Shared by the two callbacks: the first notes that a solution has come, the second turns this
  // into the request to stop. It has to outlive the solve.
  struct STOP {
    bool found = false;
    std::clock_t when = 0; // in processor time, however busy the machine is
  } stop;
  EXPECT_EQ(QSsetMIPCallback(
                model,
                [](int, void* user, double, const double*) {
                  STOP& stop = *static_cast<STOP*>(user);
                  // Only the first solution sets the clock. Later ones would move it on and hide a
                  // slow stop.
                  if (!stop.found) stop.when = std::clock();
                  stop.found = true;
                  return 0;
                },
                &stop),
            0);
  // Returns 0 until there is a solution and 1 from then on, which ends the search.
  EXPECT_EQ(QSsetCallback(
                model, [](int, int, void* user) { return int(static_cast<STOP*>(user)->found); }, &stop),
            0);
  int status;
  // The stop shows in the return code, while the status tells that there is a point to be read.
  EXPECT_EQ(QSsolveMIP(model, &status), ERR_STOPPED);
  EXPECT_LT(std::clock() - stop.when, 2 * CLOCKS_PER_SEC);
  EXPECT_EQ(status, STATUS_FEASIBLE);
  std::vector<double> point(30);
  double objective;
  ASSERT_EQ(QSgetMIPSolution(model, &objective, point.data()), 0);
  // With nothing chosen the objective is 0, so the point kept has to be better than the empty one.
  EXPECT_GT(objective, 0);
  // Compared exactly: whole numbers have to come back rounded, not merely within a tolerance.
  for (double value : point) EXPECT_EQ(value, std::round(value));
}

TEST(Nonlinear, RangesAreThoseOfTheTouchingLinearModel) {
  LOADED model;
  ASSERT_EQ(model.load({-1, "CC", {0, 0}, {INF, INF}, 3 * x + 2 * y, {exp(x) <= std::exp(2), x + y <= 5}}),
            0);
  int status, available;
  ASSERT_EQ(QSoptimize(model, 0, &status), 0);
  double rowUp[2], rowDown[2], up[2], down[2];
  ASSERT_EQ(QSgetNLPRanges(model, &available, rowUp, rowDown, up, down, nullptr, nullptr), 0);
  EXPECT_EQ(available, 1);
  // The optimum is x = 2, y = 3, and there the first row is replaced by its tangent with slope e².
  // Its right side may rise until x = 5 and y = 0, which is 3 * e² = 22.2; along the curve itself
  // it would be e^5 - e² = 141. It may fall by 2 * e², until x = 0. The second row may rise
  // without end and fall by 3, until y = 0.
  expectNear({rowUp[0], rowDown[0], rowUp[1], rowDown[1]}, {3 * std::exp(2), 2 * std::exp(2), INF, 3}, "row");
  // The basis holds while x earns at least as much as y and y at least 0: the 3 may rise without
  // end or fall by 1, the 2 may rise by 1 or fall by 2.
  expectNear({up[0], down[0], up[1], down[1]}, {INF, 1, 1, 2}, "cost");

  // None does at a bend, where it would have no end.
  LOADED bent;
  // The slope is -0.5 left of 1 and 1.5 right of it, so the minimum sits on the bend. That isn't
  // an error: the call returns 0 and says through available that there are no ranges.
  ASSERT_EQ(bent.load({1, "C", {-INF}, {INF}, distance(x - 1) + 0.5 * x, {}}), 0);
  ASSERT_EQ(QSoptimize(bent, 0, &status), 0);
  ASSERT_EQ(QSgetNLPRanges(bent, &available, rowUp, rowDown, up, down, nullptr, nullptr), 0);
  EXPECT_EQ(available, 0);
}

// Sums of squares that leave one direction flat: any square less bends them the wrong way. Long rings have
// few products for their size, the others many.
TEST(Nonlinear, FormsAreConvexOrNot) {
  // The class is asked for straight after loading, without a solve. EXPECT is used because ASSERT
  // can't stand in a function that returns a value.
  auto classOf = [](const FORMULA& form, int columns) {
    LOADED model;
    const std::vector<double> lower(columns, -INF), upper(columns, INF);
    EXPECT_EQ(model.load({1, std::string(columns, 'C'), lower, upper, form, {}}), 0);
    int found = 0;
    EXPECT_EQ(QSgetInfo(model, ITEM_CLASS, &found), 0);
    return found;
  };
  for (int size : {2, 3, 8, 300})
    for (int reach : {1, 7}) {
      SCOPED_TRACE(testing::Message() << size << " columns, each beside " << reach);
      // Powers of ten from 1e-4 to 1e4 in mixed order: 1e-4, 1e3 and 10 for the first three
      // columns. The answer must not depend on such scales.
      auto unit = [](int i) { return std::pow(10, i * 7 % 9 - 4); };
      FORMULA sum = 0;
      for (int i = 0; i < size; ++i)
        for (int k = 1; k <= reach && k < size; ++k) {
          // The ring closes through the remainder. With two columns both turns give the same
          // square, which does no harm to the form.
          const int j = (i + k) % size;
          sum = sum + square(unit(i) * column(i) - unit(j) * column(j));
        }
      EXPECT_EQ(classOf(sum, size), CLASS_CONVEXQP);
      // With each column at 1 / unit the differences vanish and the sum is 0. The subtracted
      // square is then 1, which leaves -1e-6: one direction that bends down is enough.
      EXPECT_EQ(classOf(sum - 1e-6 * square(unit(size / 2) * column(size / 2)), size), CLASS_QP);
    }
  // y has no square of its own, so the product bends the form down somewhere, however small it
  // looks beside 5e5.
  EXPECT_EQ(classOf(5e5 * square(x) + 10 * x * y + 0.4 * y, 2), CLASS_QP);
}

// Revenue is convex in the quantities alone, though not in prices and quantities.
TEST(Nonlinear, PricesThatFollowQuantitiesAreProven) {
  constexpr int GOODS = 20;
  SMALLMODEL model{-1,
                   std::string(2 * GOODS, 'C'),
                   std::vector<double>(2 * GOODS, 0),
                   std::vector<double>(2 * GOODS, INF),
                   0,
                   {}};
  FORMULA prices = 0;
  for (int i = 0; i < GOODS; ++i) {
    const FORMULA price = column(i), quantity = column(GOODS + i), next = column(GOODS + (i + 1) % GOODS);
    model.objective = model.objective + price * quantity;
    // Put into the objective, this leaves (20 + i) * quantity - 0.5 * quantity² - 0.1 * quantity *
    // next, where the squares outweigh the products, so that a local maximum is the global one.
    // The last good has the first as its next.
    model.rows.push_back(price == 20 + i - 0.5 * quantity - 0.1 * next);
    prices = prices + price;
  }
  // With nothing sold the prices add up to 590. Each unit sold lowers the sum by 0.6, so the limit
  // of 240 asks for at least 583.3 units.
  model.rows.push_back(prices <= 12.0 * GOODS);
  LOADED loaded;
  ASSERT_EQ(loaded.load(model), 0);
  int status;
  EXPECT_EQ(QSoptimizeQP(loaded, &status), 0);
  EXPECT_EQ(status, STATUS_OPTIMAL);
}

TEST(Nonlinear, ChainsOfDefinitionsMayBeLong) {
  // Following the definitions by recursion would nest as deep as the chain is long and could use
  // up the stack.
  constexpr int LENGTH = 200'000;
  SMALLMODEL model{1,
                   std::string(LENGTH, 'C'),
                   std::vector<double>(LENGTH, -INF),
                   std::vector<double>(LENGTH, INF),
                   column(LENGTH - 1),
                   {column(1) == exp(x) - x}};
  // Starts at 2, since the model already has the row of column 1. The last column thus equals
  // exp(x) - x, whose least value is 1 at x = 0.
  for (int j = 2; j < LENGTH; ++j) model.rows.push_back(column(j) == column(j - 1));
  LOADED loaded;
  ASSERT_EQ(loaded.load(model), 0);
  int status;
  double objective;
  EXPECT_EQ(QSsolveMIP(loaded, &status), 0);
  EXPECT_EQ(QSgetInfo(loaded, ITEM_OBJECTIVE, &objective), 0);
  EXPECT_NEAR(objective, 1, 1e-6);
}

// Alone, the products would bend both ways. There are more of them than boxes could take in.
TEST(Nonlinear, PricesThatFollowQuantitiesLeaveAModelConvex) {
  constexpr int GOODS = 60;
  SMALLMODEL sales;
  sales.sense = -1;
  sales.columnType.assign(2 * GOODS, 'C');
  sales.lower.assign(2 * GOODS, 0);
  sales.upper.assign(2 * GOODS, INF);
  sales.objective = 0;
  FORMULA all = 0;
  for (int i = 0; i < GOODS; ++i) {
    const FORMULA price = column(i), quantity = column(GOODS + i);
    sales.objective = sales.objective + price * quantity;
    // Gives price = 100 - 2 * quantity, so a good earns 100 * quantity - 2 * quantity², which is
    // best at 25.
    sales.rows.push_back(price + 2 * quantity == 100);
    all = all + quantity;
  }
  sales.rows.push_back(all <= 700);
  LOADED model;
  ASSERT_EQ(model.load(sales), 0);
  int status;
  double objective;
  ASSERT_EQ(QSsolveMIP(model, &status), 0);
  ASSERT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &objective), 0);
  EXPECT_EQ(status, STATUS_OPTIMAL);
  // 25 of each good would be 1500, so the limit of 700 holds them to 700 / 60 = 11.667. Each then
  // earns 1166.67 - 272.22 = 894.44, and 60 of them 53666.67.
  EXPECT_NEAR(objective, 53666.66667, 1e-3);
}
