// Small models with known answers, one row each.
#include "tests/persa/small_model.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace persa;

namespace {

constexpr double INF = 1e30;
using DOUBLES = std::vector<double>;
// Must stand above PLAN and DIET: these objects are initialised in the order of their definition,
// and those two are built from them.
const FORMULA x = column(0), y = column(1), z = column(2);

struct CASE {
  const char* name;
  SMALLMODEL model;
  int status;
  double objective = 0;
  // Without dual the reduced costs are not looked at either, as solveAndCompare returns before
  // both.
  DOUBLES point = {}, dual = {}, reducedCost = {}; // empty: not looked at
};

// GoogleTest finds this through the namespace of CASE and prints the name for a failed case
// instead of the bytes of the struct.
void PrintTo(const CASE& c, std::ostream* out) {
  *out << c.name;
}

void solveAndCompare(const LOADED& model, const CASE& c, double tolerance) {
  bool integers = c.model.columnType.find_first_of("IB") != std::string::npos;
  int status = 0;
  ASSERT_EQ(integers ? QSsolveMIP(model, &status) : QSoptimize(model, 0, &status), 0);
  ASSERT_EQ(status, c.status);
  // One element more than needed, so that data() has storage to point at even without columns or
  // rows; expectNear accepts the longer list.
  DOUBLES point(c.model.columnType.size() + 1), dual(c.model.rows.size() + 1), reducedCost(point.size());
  if (status != STATUS_OPTIMAL && status != STATUS_LOCALOPT) {
    // Without an optimum the case ends here: asking for a point must be refused, and the objective
    // and lists in c are not compared.
    EXPECT_EQ(QSgetPrimalSolution(model, point.data()), ERR_NORESULT);
    return;
  }
  double objective, infeasibility;
  ASSERT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &objective), 0);
  ASSERT_EQ(QSgetInfo(model, ITEM_INFEASIBILITY, &infeasibility), 0);
  EXPECT_NEAR(objective, c.objective, tolerance);
  EXPECT_NEAR(infeasibility, 0, tolerance);
  ASSERT_EQ(QSgetPrimalSolution(model, point.data()), 0);
  expectNear(c.point, point, tolerance, "column");
  if (c.dual.empty()) return;
  if (integers) {
    ASSERT_EQ(QSgetDualMIPsolution(model, nullptr, dual.data(), reducedCost.data(), nullptr, &status), 0);
  } else {
    ASSERT_EQ(QSgetDualSolution(model, dual.data()), 0);
    ASSERT_EQ(QSgetReducedCosts(model, reducedCost.data()), 0);
  }
  expectNear(c.dual, dual, tolerance, "dual of row");
  expectNear(c.reducedCost, reducedCost, tolerance, "reduced cost of column");
}

} // namespace

class LinearModels : public testing::TestWithParam<CASE> {};

// Each way gets a new LOADED, so the second load starts from an empty model. The tolerance of 1e-7
// is below the 2.4e-7 expected where costs are next to nothing, so an answer of 0 fails there.
TEST_P(LinearModels, GiveTheSameAnswerLoadedEitherWay) {
  for (bool rowWise : {false, true}) {
    SCOPED_TRACE(rowWise ? "row by row" : "as lists");
    LOADED model;
    ASSERT_EQ(rowWise ? model.loadRowWise(GetParam().model) : model.load(GetParam().model), 0);
    solveAndCompare(model, GetParam(), 1e-7);
  }
}

// At x = 2, y = 6 the value is 6 + 30 + 2 = 38. The duals give 12 * 1.5 + 18 * 1 = 36, and the
// constant 2 makes up the rest; x <= 4 is slack, so its dual is 0.
const SMALLMODEL PLAN = {
    -1, "CC", {0, 0}, {INF, INF}, 3 * x + 5 * y + 2, {x <= 4, 2 * y <= 12, 3 * x + 2 * y <= 18}};
// Both >= rows are tight at x = 3, y = 1, and their duals give 4 * 1.5 + 6 * 0.5 = 9, the same as
// the cost 2 * 3 + 3 * 1.
const SMALLMODEL DIET = {1, "CC", {0, 0}, {INF, 2}, 2 * x + 3 * y, {x + y >= 4, x + 3 * y >= 6, y - x <= 5}};

// A reduced cost is the objective coefficient less what the duals charge: with x at its upper
// bound 1 it is 4 - 1 = 3. In the knapsack the row's dual is 0, so the coefficients 10, 13 and 7
// remain. Rows without columns start with FORMULA, since 1 <= 2 on plain numbers would be a bool;
// as a relation it becomes 1 - 2 <= 0, which holds, while 3 - 2 <= 0 cannot.
INSTANTIATE_TEST_SUITE_P(
    Table, LinearModels,
    testing::Values(
        CASE{"maximum", PLAN, STATUS_OPTIMAL, 38, {2, 6}, {0, 1.5, 1}, {0, 0}},
        CASE{"minimum", DIET, STATUS_OPTIMAL, 9, {3, 1}, {1.5, 0.5, 0}, {0, 0}},
        CASE{"free columns and a fixed one",
             {1, "CCC", {-INF, -INF, 3}, {INF, INF, 3}, x + y + z, {x - y == 2, x + 2 * y >= -4, x <= 10}},
             STATUS_OPTIMAL,
             1,
             {0, -2, 3},
             {1.0 / 3, 2.0 / 3, 0},
             {0, 0, 1}},
        CASE{"column at its upper bound",
             {-1, "CC", {0, 0}, {1, INF}, 4 * x + y, {x + y <= 3}},
             STATUS_OPTIMAL,
             6,
             {1, 2},
             {1},
             {3, 0}},
        CASE{"terms that cancel out",
             {1, "CC", {1, 1}, {9, 9}, x + y - x, {2 * (x - y) + 2 * y >= 4}},
             STATUS_OPTIMAL,
             1,
             {2, 1},
             {0}},
        CASE{"free columns only",
             {1, "CCC", {-INF, -INF, -INF}, {INF, INF, INF}, x + y + z, {x + y + z >= 1, x + 2 * y + z <= 0}},
             STATUS_OPTIMAL,
             1},
        CASE{"unbounded by free columns with bounds as rows",
             {1,
              "CCC",
              {-INF, -INF, 0},
              {INF, INF, 12},
              x + 3 * y - z,
              {4 * x + y + 11 * z <= 45, x <= 12, y <= 40}},
             STATUS_UNBOUNDED},
        CASE{"costs next to nothing",
             {-1, "CC", {0, 0}, {4, INF}, 3e-8 * x + 2e-8 * y, {x + y <= 10}},
             STATUS_OPTIMAL,
             2.4e-7,
             {4, 6}},
        CASE{"infeasible", {1, "CC", {0, 0}, {INF, INF}, x, {x + y <= 1, x + y >= 2}}, STATUS_INFEASIBLE},
        CASE{"bounds that cross", {1, "C", {2}, {1}, x, {x >= 0}}, STATUS_INFEASIBLE},
        CASE{"bound at the wrong infinity", {1, "C", {INF}, {INF}, x, {x >= 0}}, STATUS_INFEASIBLE},
        CASE{"unbounded", {-1, "CC", {0, 0}, {INF, INF}, x + y, {x - y <= 1}}, STATUS_UNBOUNDED},
        CASE{"unbounded by a column that no row holds",
             {-1, "CCC", {0, 0, 0}, {INF, INF, INF}, z, {x - 10 * y == -34}},
             STATUS_UNBOUNDED},
        CASE{"infeasible, though its objective has no bound",
             {-1, "CCC", {0, 0, 0}, {INF, INF, INF}, z, {x + y <= 1, x + y >= 2}},
             STATUS_INFEASIBLE},
        CASE{"no rows", {-1, "CC", {0, -2}, {7, INF}, x - y, {}}, STATUS_OPTIMAL, 9, {7, -2}},
        CASE{"no rows, unbounded", {-1, "C", {0}, {INF}, x, {}}, STATUS_UNBOUNDED},
        CASE{"rows without columns", {1, "", {}, {}, 5, {FORMULA(1) <= 2}}, STATUS_OPTIMAL, 5},
        CASE{"rows without columns that cannot hold",
             {1, "", {}, {}, 5, {FORMULA(3) <= 2}},
             STATUS_INFEASIBLE},
        CASE{"such a row beside an objective without bound",
             {-1, "C", {0}, {INF}, x, {FORMULA(3) <= 2}},
             STATUS_INFEASIBLE},
        CASE{"empty", {1, "", {}, {}, 0, {}}, STATUS_OPTIMAL, 0},
        CASE{"knapsack",
             {-1, "BBB", {0, 0, 0}, {1, 1, 1}, 10 * x + 13 * y + 7 * z, {3 * x + 4 * y + 2 * z <= 6}},
             STATUS_OPTIMAL,
             20,
             {0, 1, 1},
             {0},
             {10, 13, 7}},
        CASE{"integers beside a continuous column",
             {1,
              "ICI",
              {0, 0, 0},
              {10, 10, 10},
              3 * x + y + 2 * z,
              {2 * x + y + z >= 7.5, x + z <= 3, y <= 1.5}},
             STATUS_OPTIMAL,
             10.5,
             {3, 1.5, 0}},
        CASE{"integers with costs next to nothing",
             {-1, "II", {0, 0}, {4, INF}, 3e-8 * x + 2e-8 * y, {x + y <= 10.5}},
             STATUS_OPTIMAL,
             2.4e-7,
             {4, 6}},
        CASE{"integers, infeasible", {1, "I", {0}, {10}, x, {2 * x == 3}}, STATUS_INFEASIBLE},
        CASE{
            "integers, unbounded", {-1, "II", {0, 0}, {INF, INF}, x + y, {x - y <= 1.5}}, STATUS_UNBOUNDED}));

TEST(LinearSolver, AnswersAlikeByEveryMethod) {
  for (int method = 0; method <= 3; ++method) {
    SCOPED_TRACE(method);
    LOADED model;
    ASSERT_EQ(model.load(PLAN), 0);
    int status, finished;
    ASSERT_EQ(QSoptimize(model, method, &status), 0);
    ASSERT_EQ(status, STATUS_OPTIMAL);
    DOUBLES point(2), dual(3);
    ASSERT_EQ(QSgetPrimalSolution(model, point.data()), 0);
    ASSERT_EQ(QSgetDualSolution(model, dual.data()), 0);
    expectNear({2, 6}, point, 1e-6, "column");
    expectNear({0, 1.5, 1}, dual, 1e-6, "dual of row");
    ASSERT_EQ(QSgetInfo(model, ITEM_METHOD, &finished), 0);
    // A run must report the method it was asked for; for 0, whatever method is reported will do.
    EXPECT_TRUE(finished == method || !method) << finished;
  }
}

// Where there is no optimum, a barrier run goes astray.
TEST(LinearSolver, EveryMethodSeesThatThereIsNoOptimum) {
  // In the first two, z raises the objective and nothing limits it from above, so they are
  // unbounded; in the third, x + y cannot be at most 1 and at least 2.
  const std::pair<SMALLMODEL, int> cases[] = {
      {{-1, "CCC", {-INF, 0, 0}, {INF, INF, INF}, 3 * x - y + 4 * z, {x + 6 * y <= 38}}, STATUS_UNBOUNDED},
      {{-1, "CCC", {0, 0, 0}, {INF, INF, INF}, 6 * z - x + y, {z >= 6, y <= 18, 5 * x + y >= 8}},
       STATUS_UNBOUNDED},
      {{1, "CC", {0, 0}, {INF, INF}, x, {x + y <= 1, x + y >= 2}}, STATUS_INFEASIBLE}};
  for (const auto& [small, expected] : cases)
    for (int method = 0; method <= 3; ++method)
      for (int crossover : {0, 1}) {
        // Each of the 24 runs loads afresh, so no result or parameter of one run carries over to
        // the next.
        LOADED model;
        ASSERT_EQ(model.load(small), 0);
        EXPECT_EQ(QSsetModelIntParameter(model, PAR_CROSSOVER, crossover), 0);
        int status;
        ASSERT_EQ(QSoptimize(model, method, &status), 0);
        EXPECT_EQ(status, expected) << "method " << method << ", crossover " << crossover;
      }
}
