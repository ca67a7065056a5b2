/*
 * Loads small linear programs with known answers, solves them, and compares the point, duals,
 * reduced costs, slacks and ranges with fixed expected values. The first test hands raw word lists
 * to QSloadNLPCode, while the others write their rows with FORMULA operators in a SMALLMODEL and
 * pass it to LOADED::load. A model must be loaded and then optimized before its solution is asked
 * for, because the queries read what the last solve left in it. A sense of 1 minimizes and -1
 * maximizes. Throughout, a reduced cost is the column's cost less the sum of its row coefficients
 * times the duals.
 */
#include "tests/persa/small_model.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace persa;

// A production plan, word by word as the engine sends it.
TEST(Loader, ReadsTheEnginesListsAsALinearModel) {
  // The words are postfix: operands come first, then the operator that joins them. Each row is
  // sent as its left side minus its right side, so x0 <= 5 becomes x0 - number[4], and the row's
  // sense compares that difference with 0.
  const int code[] = {1070, -101, 1062, 0,    1062, 1,    1063, 0,    1003, 1001, 1062, 2,    1063,
                      1,    1003, 1001, 1062, 3,    1063, 2,    1003, 1001, 1070, -200, // 3 x0 + 2 x1 + 4 x2
                      1070, -101, 1063, 0,    1062, 4,    1002,                         // x0 <= 5
                      1070, -101, 1063, 2,    1062, 5,    1002,                         // x2 <= 6
                      1070, -101, 1063, 0,    1062, 6,    1001, 1063, 1,    1002,       // x0 + 2 >= x1
                      1070, -101, 1063, 1,    1062, 7,    1001, 1063, 2,    1002,       // x1 + 2 >= x2
                      1070, -101, 1062, 8,    1063, 0,    1001, 1063, 1,    1001, 1070, -200, 1062,
                      9,    1062, 10,   1003, 1002};
  // The words refer to these by position, so equal values are not shared: the 2 stands at 2, 6, 7
  // and 10. Inserting a number shifts the indices of those behind it.
  const double number[] = {0, 3, 2, 4, 5, 6, 2, 2, 0, 3, 2};
  const double start[] = {1.2345678806304932, 1.2345678806304932, 1.2345678806304932};
  // Begins and lengths count words, not terms, and the lists lie end to end: 0 + 24 = 24, 24 + 7 =
  // 31, up to 58 + 18 = 76, the code length passed below. A change to the words of one row moves
  // the begins of the rows after it.
  const int sense = -1, objBegin = 0, objLength = 24, rowBegin[] = {24, 31, 38, 48, 58},
            rowLength[] = {7, 7, 10, 10, 18};
  const double lower[] = {0, 0, 0}, upper[] = {1e307, 3, 1e307};
  LOADED model;
  ASSERT_EQ(QSloadNLPCode(model, 5, 1, 3, 11, &sense, "LLGGE", "CCC", code, 76, nullptr, number, start,
                          &objBegin, &objLength, rowBegin, rowLength, lower, upper),
            0);

  int columns, rows, linear, quadratic, nonlinear, objective;
  ASSERT_EQ(QSgetDimensions(model, &columns, &rows, nullptr, &linear, &quadratic, nullptr, &nonlinear,
                            &objective, nullptr, nullptr, nullptr),
            0);
  // The 8 linear entries are the coefficients in the rows; the three costs of the objective are
  // not among them.
  EXPECT_EQ((std::vector{columns, rows, linear, quadratic, nonlinear, objective}),
            (std::vector{3, 5, 8, 0, 0, 0}));
  int readSense, begin[4], length[3], coefRow[8];
  double constant, cost[3], rhs[5], coef[8], low[3], high[3];
  char rowType[6] = "";
  ASSERT_EQ(
      QSgetLPData(model, &readSense, &constant, cost, rhs, rowType, begin, length, coef, coefRow, low, high),
      0);
  using DOUBLES = std::vector<double>;
  using INTS = std::vector<int>;
  EXPECT_EQ(readSense, -1);
  EXPECT_EQ(constant, 0);
  EXPECT_STREQ(rowType, "LLGGE");
  EXPECT_EQ(DOUBLES(cost, cost + 3), (DOUBLES{3, 2, 4}));
  // Constants on the left move to the right with their sign turned: x0 + 2 - x1 >= 0 is read back
  // as x0 - x1 >= -2. In the last row the product 3 * 2 is folded to 6.
  EXPECT_EQ(DOUBLES(rhs, rhs + 5), (DOUBLES{5, 6, -2, -2, 6}));
  // The matrix is stored by columns, with one begin more than there are columns, so that column j
  // runs from begin[j] up to begin[j + 1]. Column 1 owns entries 3 to 5, which lie in rows 2, 3
  // and 4 with coefficients -1, 1 and 1.
  EXPECT_EQ(INTS(begin, begin + 4), (INTS{0, 3, 6, 8}));
  EXPECT_EQ(INTS(coefRow, coefRow + 8), (INTS{0, 2, 4, 2, 3, 4, 1, 3}));
  EXPECT_EQ(DOUBLES(coef, coef + 8), (DOUBLES{1, 1, 1, -1, 1, 1, 1, -1}));
  // An upper bound of 1e307 comes back as 1e30, the value that stands for no bound.
  EXPECT_EQ(DOUBLES(high, high + 3), (DOUBLES{1e30, 3, 1e30}));

  int status;
  ASSERT_EQ(QSoptimize(model, 0, &status), 0);
  EXPECT_EQ(status, STATUS_OPTIMAL);
  double value, x[3], reduced[3], slack[5], dual[5];
  ASSERT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &value), 0);
  // With x0 = 6 - x1 from the equation and x2 = x1 + 2 from the fourth row, the objective is 26 +
  // 3 x1. The bound x1 <= 3 stops it at 9 + 6 + 20 = 35.
  EXPECT_NEAR(value, 35, 1e-9);
  ASSERT_EQ(QSgetPrimalSolution(model, x), 0);
  ASSERT_EQ(QSgetReducedCosts(model, reduced), 0);
  ASSERT_EQ(QSgetSlacks(model, slack), 0);
  ASSERT_EQ(QSgetDualSolution(model, dual), 0);
  EXPECT_EQ(DOUBLES(x, x + 3), (DOUBLES{3, 3, 5}));
  // Column 1 sits at its upper bound and keeps a price: 2 - (1 * -4 + 1 * 3) = 3.
  EXPECT_EQ(DOUBLES(reduced, reduced + 3), (DOUBLES{0, 3, 0}));
  // A slack is the right-hand side less the row's value, so a loose >= row has a negative one: row
  // 2 gives -2 - (3 - 3) = -2.
  EXPECT_EQ(DOUBLES(slack, slack + 5), (DOUBLES{2, 1, -2, 0, 0}));
  // A dual is the change of the objective for one unit more on the right, whatever the sense.
  // Raising row 3 from -2 to -1 lowers x2 by 1 and costs 4, hence -4.
  EXPECT_EQ(DOUBLES(dual, dual + 5), (DOUBLES{0, 0, 0, -4, 3}));
}

// An equation that names the objective has a price as any other, in whatever unit it counts.
TEST(LinearSolver, PricesTheDefinitionOfATotal) {
  const FORMULA total = column(0), other = column(1), x = column(2), y = column(3), z = column(4);
  using DOUBLES = std::vector<double>;
  // In the second case this is the price of y, paid through the column other = -MUCH * y. Covering
  // 10 in the second row with y alone costs MUCH / 16 per unit, less than 9e9 / 18 with x, so y =
  // 10 / 16. The first row is then loose, as 18.55 * 0.625 is about 11.6, and its dual is 0.
  constexpr double MUCH = 4e9;
  // In the first case total is 1 + 2x + 3y, largest at x = 3, y = 2, where it is 13. Its defining
  // row counts total twice while the objective counts it three times, so the dual there is 3 / 2.
  // The other duals follow from x and y having no reduced cost: 4 * 1.5 = 6 and 6 * 1.5 - 6 = 3.
  struct {
    SMALLMODEL model;
    DOUBLES point, reduced, dual;
    double tolerance;
  } cases[] = {
      {{-1,
        "CCCC",
        {0, 0, 0, 0},
        {1e30, 0, 1e30, 1e30},
        3 * total,
        {2 * total - 4 * x - 6 * y == 2, x + y <= 5, y <= 2}},
       {13, 0, 3, 2},
       {0, 0, 0, 0},
       {1.5, 6, 3},
       1e-9},
      {{1,
        "CCCCC",
        {-1e30, -1e30, 0, 0, 0},
        {25e9, 1e30, 1e30, 1e30, 1e30},
        total - other,
        {2.37 * x + 18.55 * y + 0.77 * z >= 10, 18 * x + 16 * y + 11 * z >= 10,
         total - 9e9 * x - 16e9 * z == 0, other + MUCH * y == 0}},
       {0, -MUCH * 10 / 16, 0, 10. / 16, 0},
       {0, 0, 9e9 - MUCH * 18 / 16, 0, 16e9 - MUCH * 11 / 16},
       {0, MUCH / 16, 1, -1},
       1e-3},
  };
  for (auto& c : cases) {
    LOADED model;
    ASSERT_EQ(model.load(c.model), 0);
    // The status may be left out by passing null.
    ASSERT_EQ(QSoptimize(model, 0, nullptr), 0);
    DOUBLES point(c.point.size()), reduced(c.point.size()), dual(c.dual.size());
    ASSERT_EQ(QSgetPrimalSolution(model, point.data()), 0);
    ASSERT_EQ(QSgetReducedCosts(model, reduced.data()), 0);
    ASSERT_EQ(QSgetDualSolution(model, dual.data()), 0);
    expectNear(c.point, point, c.tolerance, "point");
    expectNear(c.reduced, reduced, c.tolerance, "reduced");
    expectNear(c.dual, dual, c.tolerance, "dual");
  }
}

// Within its range a coefficient or a right-hand side leaves the duals and the point's basis alone; beyond,
// not.
TEST(LinearSolver, GivesTheRangesOfTheOptimalBasis) {
  const FORMULA x = column(0), y = column(1), z = column(2);
  using DOUBLES = std::vector<double>;
  struct {
    SMALLMODEL model;
    // These are distances from the present value, not the limits themselves, and 1e30 means no
    // limit. In the first case the cost of x may rise from 3 to 7.5, where the dual of 2y <= 12
    // reaches 0, so costUp is 4.5. The right side 12 may go to 18 or 6, where x meets 0 or 4, so
    // both distances are 6.
    DOUBLES costUp, costDown, rhsUp, rhsDown;
  } cases[] = {
      // 3x + 5y at (2, 6)
      {{-1, "CC", {0, 0}, {1e30, 1e30}, 3 * x + 5 * y, {x <= 4, 2 * y <= 12, 3 * x + 2 * y <= 18}},
       {4.5, 1e30},
       {3, 3},
       {1e30, 6, 6},
       {2, 6, 6}},
      // a column at 0, one at its upper bound, and a row that is not tight from below
      {{1, "CCC", {0, 0, 0}, {1e30, 1e30, 2}, 4 * x + 3 * y - z, {x + y + z >= 6, y - x >= 1}},
       {1e30, 1, 4},
       {1, 3, 1e30},
       {1e30, 3},
       {3, 1e30}},
      // a cost of 1 beside one of ten billion
      {{1, "CCC", {0, 0, 0}, {1e30, 1e30, 1e30}, 1e10 * x + y + 2 * z, {y + z >= 5}},
       {1e30, 1, 1e30},
       {1e10, 1, 1},
       {1e30},
       {5}},
      // no column stands in a row
      {{1, "CC", {0, 0}, {1e30, 5}, 2 * x - 3 * y, {0 * x <= 4}}, {1e30, 3}, {2, 1e30}, {1e30}, {4}},
  };
  for (auto& c : cases) {
    LOADED model;
    ASSERT_EQ(model.load(c.model), 0);
    ASSERT_EQ(QSoptimize(model, 0, nullptr), 0);
    // Copying costUp and rhsUp just gives the second vector of each pair the same size; the
    // queries below fill them.
    DOUBLES costUp(c.costUp.size()), costDown(costUp), rhsUp(c.rhsUp.size()), rhsDown(rhsUp);
    ASSERT_EQ(QSgetObjectiveRanges(model, costUp.data(), costDown.data()), 0);
    ASSERT_EQ(QSgetConstraintRanges(model, rhsUp.data(), rhsDown.data()), 0);
    expectNear(c.costUp, costUp, 1e-9, "costUp");
    expectNear(c.costDown, costDown, 1e-9, "costDown");
    expectNear(c.rhsUp, rhsUp, 1e-9, "rhsUp");
    expectNear(c.rhsDown, rhsDown, 1e-9, "rhsDown");
  }
}

// All corners of an assignment are whole.
TEST(LinearSolver, EndsAtACornerAfterTheInteriorMethod) {
  const double cost[] = {4, 6, 8, 4, 6, 8, 5, 6, 8};
  SMALLMODEL model{1, "CCCCCCCCC", std::vector<double>(9, 0), std::vector<double>(9, 1e30), 0, {}};
  // The costs of the first two rows of three are alike, so several assignments tie at the least
  // cost of 18. A point between them is just as cheap but has fractions, and a method that stops
  // inside the optimal face would fail the check.
  for (int j = 0; j < 9; ++j) model.objective = model.objective + cost[j] * column(j);
  for (int i = 0; i < 3; ++i) {
    // Column 3 * i + k pairs i with k. This row gives i exactly one partner, and the next gives
    // partner i exactly one owner.
    model.rows.push_back(column(3 * i) + column(3 * i + 1) + column(3 * i + 2) == 1);
    model.rows.push_back(column(i) + column(i + 3) + column(i + 6) == 1);
  }
  LOADED loaded;
  ASSERT_EQ(loaded.load(model), 0);
  constexpr int INTERIOR = 3;
  ASSERT_EQ(QSoptimize(loaded, INTERIOR, nullptr), 0);
  std::vector<double> x(9);
  ASSERT_EQ(QSgetPrimalSolution(loaded, x.data()), 0);
  for (double value : x) EXPECT_NEAR(value, std::round(value), 1e-9);
}

// The solver is spared thousands of bounds that are weaker than another, but one that moves soon meets them.
TEST(LinearSolver, KnowsThousandsOfBoundsInRanges) {
  constexpr int MANY = 3000;
  SMALLMODEL bounds{1, "C", {0}, {1e30}, column(0), {}};
  // Just the last of these, x >= 3000, is tight at the optimum; the others are implied by it.
  for (int i = 1; i <= MANY; ++i) bounds.rows.push_back(column(0) >= i);
  LOADED model;
  ASSERT_EQ(model.load(bounds), 0);
  ASSERT_EQ(QSoptimize(model, 0, nullptr), 0);
  std::vector<double> dual(MANY), up(MANY), down(MANY);
  ASSERT_EQ(QSgetDualSolution(model, dual.data()), 0);
  ASSERT_EQ(QSgetConstraintRanges(model, up.data(), down.data()), 0);
  EXPECT_EQ(dual.back(), 1);
  // Once the last right-hand side falls from 3000 to 2999, the row before it holds x in place, so
  // the range ends after 1.
  EXPECT_EQ(down.back(), 1);
  // The first row can rise from 1 to 3000 before it touches the solution, which is a distance of
  // 2999.
  EXPECT_EQ(up.front(), MANY - 1);
}

TEST(LinearSolver, LeavesNoTraceOfItsArithmeticInTheAnswer) {
  const FORMULA wheat = column(0), beet = column(1), maize = column(2);
  LOADED model;
  ASSERT_EQ(model.load({-1,
                        "CCC",
                        {0, 0, 0},
                        {60, 60, 60},
                        200 * wheat + 380 * beet + 260 * maize,
                        {3 * wheat + 7 * beet + 4 * maize <= 500, wheat + beet + maize <= 100}}),
            0);
  ASSERT_EQ(QSoptimize(model, 0, nullptr), 0);
  std::vector<double> x(3);
  ASSERT_EQ(QSgetPrimalSolution(model, x.data()), 0);
  // Compared without tolerance on purpose, since the answer is whole: 15 + 245 + 240 = 500 and 5 +
  // 35 + 60 = 100 make both rows tight, with maize at its bound.
  EXPECT_EQ(x, (std::vector<double>{5, 35, 60}));

  // Costs in billions, of which none counts as their total is as low as it may be.
  const FORMULA total = column(0), a = column(1), b = column(2), c = column(3), d = column(4);
  LOADED costs;
  ASSERT_EQ(costs.load({1,
                        "CCCCC",
                        {0, 0, 0, 0, 0},
                        {1e30, 1e30, 1e30, 6, 1e30},
                        total,
                        {total - 6.73e9 * a + 19.22e9 * b - 11.31e9 * c + 12.76e9 * d == 0,
                         0.48 * b + 8.06 * c >= 20, 15.59 * a + 4.45 * b + 7.93 * c + 8.28 * d >= 10,
                         18.96 * b - 18.48 * a + 17.26 * c + 1.08 * d >= 0, 3.69 * a + 19.88 * d >= 10}}),
            0);
  ASSERT_EQ(QSoptimize(costs, 0, nullptr), 0);
  std::vector<double> reduced(5), dual(5);
  ASSERT_EQ(QSgetReducedCosts(costs, reduced.data()), 0);
  ASSERT_EQ(QSgetDualSolution(costs, dual.data()), 0);
  // The total rests on its own lower bound of 0, so a small change in a row or another column
  // cannot lower it. The first entry is left out because the cost of 1 remains on the total
  // itself.
  EXPECT_EQ(std::vector<double>(reduced.begin() + 1, reduced.end()), std::vector<double>(4, 0));
  EXPECT_EQ(dual, std::vector<double>(5, 0));
}

TEST(LinearSolver, TellsThePricesOfTinyRowsByTinyCosts) {
  const FORMULA x = column(0), y = column(1);
  LOADED model;
  // Scaled up, the row says x + y >= 10. The cheaper x stops at 4, so y sets the price: 2e-9 /
  // 1e-8 = 0.2. Were the bound of x overlooked, it would be 0.1.
  ASSERT_EQ(model.load({1, "CC", {0, 0}, {4, 99}, 1e-9 * x + 2e-9 * y, {1e-8 * x + 1e-8 * y >= 1e-7}}), 0);
  int status;
  double dual;
  ASSERT_EQ(QSoptimize(model, 0, &status), 0);
  ASSERT_EQ(status, STATUS_OPTIMAL);
  ASSERT_EQ(QSgetDualSolution(model, &dual), 0);
  EXPECT_NEAR(dual, 0.2, 1e-9);
}

// The second block's only column stands between those of the first, its row behind theirs.
TEST(LinearSolver, PutsWhatItFindsInBlocksWhereItBelongs) {
  // Columns x and z share the first three rows, while y stands alone in the fourth, so the two
  // blocks have no row in common.
  const FORMULA x = column(0), y = column(1), z = column(2);
  LOADED model;
  ASSERT_EQ(model.load({-1,
                        "CCC",
                        {0, 0, 0},
                        {99, 99, 5},
                        3 * x + 7 * y + 2 * z,
                        {x + z <= 9, 2 * x + z <= 16, x - z <= 8, 2 * y <= 10}}),
            0);
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_DECOMPOSE, 2), 0);
  ASSERT_EQ(QSoptimize(model, 0, nullptr), 0);
  std::vector<double> x0(3), dual(4), reducedCost(3);
  ASSERT_EQ(QSgetPrimalSolution(model, x0.data()), 0);
  ASSERT_EQ(QSgetDualSolution(model, dual.data()), 0);
  ASSERT_EQ(QSgetReducedCosts(model, reducedCost.data()), 0);
  // Simply joining the blocks' results would give 7, 2, 5. The values must go back to the original
  // column order, with y between x and z.
  EXPECT_EQ(x0, (std::vector<double>{7, 5, 2}));
  // The third row is loose, as 7 - 2 < 8, so its dual is 0. The last is 7 / 2, the cost of y over
  // its coefficient.
  EXPECT_EQ(dual, (std::vector<double>{1, 1, 0, 3.5}));
  EXPECT_EQ(reducedCost, (std::vector<double>{0, 0, 0}));
}

TEST(LinearSolver, RefusesCoefficientsThatItCannotReckonWith) {
  const FORMULA x = column(0), y = column(1);
  LOADED model;
  // The same rows are tried with continuous columns and with an integer one, loaded one after the
  // other into the same model.
  for (const char* type : {"CC", "CI"}) {
    ASSERT_EQ(model.load({1, type, {0, 0}, {9, 9}, x + y, {x + y >= 1, 1e300 * x - y <= 3}}), 0);
    int status, row;
    // Loading and solving both return 0. The refusal shows in the status and in the error row,
    // which here is index 1, the row with 1e300.
    ASSERT_EQ(QSsolveMIP(model, &status), 0);
    EXPECT_EQ(status, STATUS_NUMERR);
    ASSERT_EQ(QSgetErrorRowIndex(model, &row), 0);
    EXPECT_EQ(row, 1);
  }
}
