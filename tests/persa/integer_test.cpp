/*
 * Compares the integer solver with optima that are found independently, by enumeration or by hand.
 * Random programs are built from a seed, both as formulas for the library and as plain numbers or
 * functions for the check, so the two ways share no arithmetic. Further tests cover big-M rows,
 * small coefficients, semicontinuous columns, sets, next best solutions, tolerances, limits and
 * the linearisation of functions. Later tests go through solve(), which runs a solver and fetches
 * the point only if the status is optimal.
 */
#include "tests/persa/small_model.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <gtest/gtest.h>
#include <random>
#include <utility>

using namespace persa;

namespace {

// A random program over few integers, and its optimum found by trying every point.
struct RANDOMPROGRAM {
  SMALLMODEL model;
  // The same numbers that go into the formulas of the model, kept apart so that points can be
  // evaluated without the library.
  std::vector<std::vector<double>> coefficient;
  std::vector<double> cost, constant;

  explicit RANDOMPROGRAM(unsigned seed) {
    std::mt19937 generator(seed);
    // The generator's sequence is fixed by the standard, while the standard distributions may
    // differ between libraries; the remainder gives the same programs everywhere. Each draw shifts
    // all later ones, so the order of the calls is part of what a seed means.
    auto random = [&](int low, int high) { return low + int(generator() % unsigned(high - low + 1)); };
    int columns = random(1, 7), rows = random(1, 6);
    bool binaries = random(0, 1);
    model.sense = random(0, 1) ? 1 : -1;
    model.objective = 0;
    for (int j = 0; j < columns; ++j) {
      model.columnType += binaries ? 'B' : 'I';
      model.lower.push_back(binaries ? 0 : random(-2, 0));
      // A column takes two to four values, so seven columns have at most 4^7 = 16384 points to
      // try.
      model.upper.push_back(model.lower[j] + (binaries ? 1 : random(1, 3)));
      cost.push_back(random(-9, 9));
      model.objective = model.objective + cost[j] * column(j);
    }
    for (int i = 0; i < rows; ++i) {
      // Rows compare with 0, so the constant is the negative right-hand side, which lies between
      // -4 and 12.
      constant.push_back(-random(-4, 12));
      FORMULA row = constant[i];
      coefficient.emplace_back();
      for (int j = 0; j < columns; ++j) {
        // About a third of the coefficients are 0.
        coefficient[i].push_back(random(0, 2) ? random(-5, 9) : 0);
        row = row + coefficient[i][j] * column(j);
      }
      // The string sets the odds: four in seven rows are L, two are G and one is E.
      model.rows.push_back({"LLLLGGE"[random(0, 6)], row});
    }
  }

  bool isFeasible(const double* x) const {
    for (size_t i = 0; i < model.rows.size(); ++i) {
      double value = constant[i];
      for (size_t j = 0; j < cost.size(); ++j) value += coefficient[i][j] * x[j];
      char type = model.rows[i].type;
      // An equation is neither G nor L and so has to pass both tests. The tolerance is for points
      // from the solver; enumerated ones give whole values unless a cost was changed.
      if ((type != 'G' && value > 1e-6) || (type != 'L' && value < -1e-6)) return false;
    }
    return true;
  }
  double valueOf(const double* x) const {
    double value = 0;
    for (size_t j = 0; j < cost.size(); ++j) value += cost[j] * x[j];
    return value;
  }
  // Not-a-number when no point is feasible.
  double optimum() const {
    std::vector<double> x = model.lower;
    double best = NAN;
    for (;;) {
      // While best is not-a-number the comparison is false and its negation true, so the first
      // feasible point is taken. After that only a strictly better one replaces it.
      if (isFeasible(x.data()) && !(model.sense * (valueOf(x.data()) - best) >= 0)) best = valueOf(x.data());
      size_t j = 0;
      // Counts like an odometer: a column that passes its upper bound returns to the lower one and
      // carries into the next. With bounds 0 and 1, (1, 1, 0) is followed by (0, 0, 1).
      while (j < x.size() && ++x[j] > model.upper[j]) {
        x[j] = model.lower[j];
        ++j;
      }
      // A carry out of the last column means that all points have been tried.
      if (j == x.size()) return best;
    }
  }
};

} // namespace

TEST(IntegerSolver, FindsTheOptimumThatEnumerationFinds) {
  for (unsigned seed = 1; seed <= 400; ++seed) {
    SCOPED_TRACE(seed);
    RANDOMPROGRAM program(seed);
    LOADED model;
    ASSERT_EQ(model.load(program.model), 0);
    struct INCUMBENTS {
      const RANDOMPROGRAM& program;
      int wrong = 0;
    } incumbents{program};
    // Captures nothing, as it must convert to a plain function pointer; its state arrives through
    // the user pointer, so incumbents has to live until the solve has ended.
    auto look = [](int, void* user, double objective, const double* x) {
      INCUMBENTS& incumbents = *static_cast<INCUMBENTS*>(user);
      // Counts points that break a row or whose reported objective isn't their own. The check
      // comes after the solve, on the count.
      incumbents.wrong +=
          !incumbents.program.isFeasible(x) || std::abs(incumbents.program.valueOf(x) - objective) > 1e-6;
      return 0;
    };
    EXPECT_EQ(QSsetMIPCallback(model, look, &incumbents), 0);
    int status;
    ASSERT_EQ(QSsolveMIP(model, &status), 0);
    EXPECT_EQ(incumbents.wrong, 0);
    double best = program.optimum(), objective;
    if (std::isnan(best)) {
      EXPECT_EQ(status, STATUS_INFEASIBLE);
      continue;
    }
    ASSERT_EQ(status, STATUS_OPTIMAL);
    std::vector<double> x(program.cost.size());
    ASSERT_EQ(QSgetMIPSolution(model, &objective, x.data()), 0);
    EXPECT_NEAR(objective, best, 1e-6);
    EXPECT_TRUE(program.isFeasible(x.data()));
  }
}

// Small programs get a second look. So these are searched together, where only the first one counts, each
// with a continuous column for what its first row has left over.
TEST(IntegerSolver, FindsTheOptimumOfManyProgramsAtOnce) {
  constexpr int PROGRAMS = 12, TOGETHER = 20;
  // Runs on across the rounds, so no program is used twice.
  unsigned seed = 1000;
  for (int round = 0; round < PROGRAMS; ++round) {
    SCOPED_TRACE(round);
    SMALLMODEL all;
    all.objective = 1e6;
    double best = 1e6;
    for (int count = 0; count < TOGETHER;) {
      RANDOMPROGRAM program(++seed);
      // Has to come before optimum(), which reads the changed cost. The objective inside
      // program.model no longer fits and isn't used below.
      program.cost[0] += 0.3;
      const double optimum = program.optimum();
      // One infeasible program would make the joint one infeasible, so it is left out and not
      // counted.
      if (std::isnan(optimum)) continue;
      ++count;
      // Everything is minimised together, so a program that maximises enters with its sign turned:
      // an optimum of 12.3 adds -12.3.
      best += program.model.sense * optimum;
      // The program's columns are moved behind those already there; sumOf adds this offset.
      const int first = int(all.columnType.size());
      auto sumOf = [&](const std::vector<double>& coefficients) {
        FORMULA sum = 0;
        for (size_t j = 0; j < coefficients.size(); ++j)
          if (coefficients[j] != 0) sum = sum + coefficients[j] * column(first + int(j));
        return sum;
      };
      const FORMULA carried = column(first + int(program.cost.size()));
      all.rows.push_back(carried == 0.7 * column(first));
      // Moves the cost of the first column onto the continuous one: a cost of 6.3 becomes 9 for
      // each unit carried, and 9 * 0.7 = 6.3 again. The exchange leaves 0 behind, so it must come
      // after optimum() and before the cost is summed up.
      const double carriedCost = std::exchange(program.cost[0], 0) / 0.7;
      all.objective = all.objective + program.model.sense * (sumOf(program.cost) + carriedCost * carried);
      for (size_t i = 0; i < program.model.rows.size(); ++i)
        all.rows.push_back({program.model.rows[i].type, sumOf(program.coefficient[i]) + program.constant[i]});
      all.columnType += program.model.columnType + "C";
      all.lower.insert(all.lower.end(), program.model.lower.begin(), program.model.lower.end());
      all.upper.insert(all.upper.end(), program.model.upper.begin(), program.model.upper.end());
      // The first column lies between -2 and 3, so the carried one stays within -1.4 and 2.1 and
      // these bounds never bind.
      all.lower.push_back(-9);
      all.upper.push_back(9);
    }
    LOADED model;
    ASSERT_EQ(model.load(all), 0);
    int status;
    double objective;
    ASSERT_EQ(QSsolveMIP(model, &status), 0);
    ASSERT_EQ(status, STATUS_OPTIMAL);
    ASSERT_EQ(QSgetMIPSolution(model, &objective, nullptr), 0);
    EXPECT_NEAR(objective, best, 1e-6);
  }
}

// A tolerance for whole numbers must not let goods flow through a connection that isn't paid for.
TEST(IntegerSolver, PaysForConnectionsHoweverLargeTheirBigM) {
  for (unsigned seed = 1; seed <= 200; ++seed) {
    SCOPED_TRACE(seed);
    std::mt19937 generator(seed);
    auto random = [&](int low, int high) { return low + int(generator() % unsigned(high - low + 1)); };
    const int sources = random(2, 6), demand = random(10, 80);
    // With a big M of 1e9, a binary at 3e-8 would pass as 0 and still let 30 units through almost
    // for nothing.
    const double bigM = std::pow(10, random(3, 9));
    std::vector<std::pair<int, int>> source(sources); // price and capacity, the cheapest first
    for (auto& [price, capacity] : source) price = random(1, 9), capacity = random(20, 60);
    // The enumeration below relies on this order, as it fills the open sources from the cheapest
    // on.
    std::sort(source.begin(), source.end());
    std::vector<int> charge(sources);
    SMALLMODEL network;
    network.objective = 0;
    FORMULA sum = -demand;
    for (int j = 0; j < sources; ++j) {
      charge[j] = random(1, 99);
      network.columnType += "CB";
      network.lower.insert(network.lower.end(), {0, 0});
      network.upper.insert(network.upper.end(), {double(source[j].second), 1});
      network.objective = network.objective + source[j].first * column(2 * j) + charge[j] * column(2 * j + 1);
      // Column 2j is the amount from source j, column 2j + 1 tells whether its connection is paid
      // for.
      network.rows.push_back({'L', column(2 * j) - bigM * column(2 * j + 1)});
      sum = sum + column(2 * j);
    }
    network.rows.push_back({'G', sum});
    double best = INFINITY;
    for (int open = 0; open < 1 << sources; ++open) {
      int cost = 0, missing = demand;
      for (int j = 0; j < sources; ++j) {
        if (!(open >> j & 1)) continue;
        // For a fixed choice of open connections, taking as much as possible from the cheapest is
        // best.
        const int load = std::min(missing, source[j].second);
        cost += charge[j] + source[j].first * load;
        missing -= load;
      }
      // A choice may pay for a connection that carries nothing; the choice without it is tried too
      // and costs less, so the minimum is right.
      if (missing == 0) best = std::min<double>(best, cost);
    }

    LOADED model;
    ASSERT_EQ(model.load(network), 0);
    int status;
    double objective;
    ASSERT_EQ(QSsolveMIP(model, &status), 0);
    // Two sources of 20 can't meet a demand of 80, for example: then best stays infinite.
    ASSERT_EQ(status, std::isinf(best) ? STATUS_INFEASIBLE : STATUS_OPTIMAL);
    if (std::isinf(best)) continue;
    ASSERT_EQ(QSgetMIPSolution(model, &objective, nullptr), 0);
    EXPECT_NEAR(objective, best, 1e-6);
  }
}

namespace {

constexpr double INF = 1e30;
const FORMULA x = column(0), y = column(1), z = column(2);

struct SOLUTION {
  int status;
  double objective;
  std::vector<double> x;
};

// The solver is a parameter so that the search for the next best solution can be run in the same
// way.
SOLUTION solve(int model, int columns, int (*solver)(int, int*) = QSsolveMIP) {
  // Without an optimum the point stays at zeros, so callers that compare x see a wrong point, not
  // an old one.
  SOLUTION solution{0, 0, std::vector<double>(columns)};
  EXPECT_EQ(solver(model, &solution.status), 0);
  if (solution.status != STATUS_OPTIMAL) return solution;
  EXPECT_EQ(QSgetMIPSolution(model, &solution.objective, solution.x.data()), 0);
  // Rounding to six digits allows an exact comparison with the expected point: 56.9999999 becomes
  // 57. Adding 0.0 turns -0 into 0.
  for (double& value : solution.x) value = std::round(value * 1e6) / 1e6 + 0.0;
  return solution;
}

} // namespace

TEST(IntegerSolver, ChoosesIntegersThatOnlyCarryContinuousColumns) {
  const FORMULA loads = column(3);
  LOADED model;
  ASSERT_EQ(model.load({-1,
                        "CCCI",
                        {0, 0, 0, 0},
                        {33, 33, INF, 60},
                        13 * x + 7 * y - 2 * z - 3 * loads,
                        {y <= 3 * loads, x + y <= 9 + z}}),
            0);
  // Another unit of y earns 7, less 2 for z and 1 for its share of a load, so both columns go to
  // 33. That needs z = 66 - 9 = 57 and 33 / 3 = 11 loads.
  EXPECT_EQ(solve(model, 4).x, (std::vector<double>{33, 33, 57, 11}));
}

// Whole numbers cannot make up the odd sum, though the presolve would like to take out a column of it.
TEST(IntegerSolver, DoesNotForgetThatAColumnIsAnInteger) {
  const FORMULA a = column(3), b = column(4), c = column(5), d = column(6), e = column(7);
  LOADED model;
  ASSERT_EQ(model.load({1,
                        "IICIIICB",
                        {0, 0, 0, 0, 0, -4, 0, 0},
                        {INF, 30, 30, 30, 5, 2, INF, 1},
                        -9 * x + 5 * y + 4 * z + 4 * b - 9 * c + 2.5 * d + 2 * e,
                        {7 * x + 8 * y + 5 * z - 3 * a + 3 * b - 3 * c <= 32, -3 * x + 6 * a + 9 * e == -11,
                         8 * z - 1.5 * b - 2 * d + e == -16}}),
            0);
  // In the equation with -11, whole x, a and e make the left side a multiple of 3, which -11 is
  // not. If x were continuous, x = 11 / 3 would do.
  EXPECT_EQ(solve(model, 8).status, STATUS_INFEASIBLE);
}

// Cheap first: reasoning about one column at a time would like to go for the second best here.
TEST(IntegerSolver, DoesNotCutOffTheBestPointOfGeneralIntegers) {
  const FORMULA slack = column(3);
  LOADED model;
  ASSERT_EQ(
      model.load(
          {1, "BIBI", {0, 0, 0, 0}, {1, 4, 1, 4}, x + 3 * y + 5 * z, {8 * x + 9 * y - 5 * z == 34 + slack}}),
      0);
  // Cost 10 with 8 + 27 = 35 = 34 + 1. The second best is y = 4 alone, with 36 = 34 + 2 and a cost
  // of 12.
  EXPECT_EQ(solve(model, 4).x, (std::vector<double>{1, 3, 0, 1}));
}

// Without heuristics the search comes to branches, where Clp would end the process.
TEST(IntegerSolver, BranchesInTinyModels) {
  LOADED model;
  ASSERT_EQ(model.load({1, "II", {-INF, 0}, {INF, 5.5}, -4 * y, {-3 * x >= 2.5, x + 5 * y <= 0.5}}), 0);
  // Must be set before the solve, or a heuristic could find the point without any branch.
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_HEURISTICS, 0), 0);
  // The first row makes x at most -1, and x = -25 allows y = 5, the largest whole number below its
  // bound.
  EXPECT_EQ(solve(model, 2).objective, -20);
}

// Cbc takes rows for kept that small coefficients break by a little, sees no point where there are some, or
// ends the process.
TEST(IntegerSolver, IsNotMisledBySmallCoefficients) {
  const FORMULA a = column(3), b = column(4), c = column(5);
  // In the first case b can't be 1, so z = 1 needs c >= 1. Then x + 3y must exceed 0, which y = 1
  // does most cheaply: 1 - 3 - 2 = -4. A point with x = y = 0 breaks that row by only 0.00001 and
  // would show -5.
  const struct {
    SMALLMODEL model;
    double optimum;
  } cases[] = {
      {{1,
        "IIBBCC",
        {0, 0, 0, 0, 0, 0},
        {INF, INF, 1, 1, INF, INF},
        4 * x + y - 3 * z - 2 * a,
        {4 * x + 5 * y + 49.00006 * b <= 48.00005, x + 3 * y >= 0.00001 * c, z <= b + c}},
       -4},
      {{1,
        "ICBBBC",
        {0, 0, 0, 0, 0, 0},
        {5, 22, 1, 1, 1, INF},
        5 * x + y + z - 2 * a - 9 * b,
        {x + 4 * y + 4 * z <= 51, 22.000001 * b <= 22, a <= c}},
       -2},
      {{1,
        "ICBBB",
        {0, 0, 0, 0, 0},
        {50000, 50000, 1, 1, 1},
        x + 8 * y + 2.0 / 3 * z + 1.0 / 3 * b,
        {4.14 * x + 3.96 * y + 18600.018601 * z >= 18600, 4.14 * x + 3.96 * y + 405000 * a >= 11530,
         0.67 * x + 3.1 * y + 405000 * b >= 19660, 0.25 * z + 0.625 * a + 0.125 * b <= 0.400000001}},
       2786.2020202},
      {{1,
        "IIBBCC",
        {0, 0, 0, 0, 0, 0},
        {INF, INF, 1, 1, INF, INF},
        -9 * z - 6 * a,
        {41.00002 * a <= 40.00002, 6 * x + 3 * y - 3e-6 * a >= 0, 2 * x + 3 * y + 21.00006 * b <= 22.00002,
         6 * y + 20.00006 * c <= 19.00002, z <= b}},
       -9},
  };
  for (const auto& [plan, optimum] : cases) {
    SCOPED_TRACE(optimum);
    LOADED model;
    ASSERT_EQ(model.load(plan), 0);
    const SOLUTION found = solve(model, int(plan.lower.size()));
    EXPECT_EQ(found.status, STATUS_OPTIMAL);
    EXPECT_NEAR(found.objective, optimum, 1e-6);
  }
}

TEST(IntegerSolver, CountsCostsOfMillionths) {
  // The letters start at column 0 here, unlike those used in the other tests.
  const FORMULA a = column(0), b = column(1), c = column(2), d = column(3), e = column(4), f = column(5);
  LOADED model;
  ASSERT_EQ(model.load({1,
                        "IIIIII",
                        {0, 0, 0, 0, 0, 0},
                        {99, 99, 99, 99, 99, 99},
                        1e-6 * a + 1e-6 * b + 0.002049 * c + 1e-6 * d + 1e-6 * e + 1e-6 * f,
                        {c + d + 2 * e + 3 * f >= 55, a + 2 * b + d >= 39}}),
            0);
  int status;
  double objective;
  ASSERT_EQ(QSsolveMIP(model, &status), 0);
  ASSERT_EQ(status, STATUS_OPTIMAL);
  ASSERT_EQ(QSgetMIPSolution(model, &objective, nullptr), 0);
  // Best is d = 1, which counts in both rows, with f = 18 and b = 19: 38 units of a millionth
  // each. Without d it takes 39. The tolerance is a thousandth of one unit's cost.
  EXPECT_NEAR(objective, 38e-6, 1e-9);
}

TEST(IntegerSolver, KeepsSemicontinuousColumnsAtZeroOrBetweenTheirBounds) {
  SMALLMODEL plan{1, "CC", {0, 0}, {INF, INF}, 2 * x + 3 * y, {x + y == 4}};
  const int both[] = {0, 1}, twice[] = {0, 0};
  const double lower[] = {5, 1}, upper[] = {9, INF}, crossed[] = {4, 1};
  LOADED model;
  ASSERT_EQ(model.load(plan), 0);
  // Both faulty calls must be refused, for a column named twice and for a lower bound of 5 above
  // an upper of 4, and must not hinder the good one after them.
  EXPECT_EQ(QSloadSemiContData(model, 2, twice, lower, upper), ERR_SEMITWICE);
  EXPECT_EQ(QSloadSemiContData(model, 2, both, lower, crossed), ERR_SEMIBOUNDS);
  ASSERT_EQ(QSloadSemiContData(model, 2, both, lower, upper), 0);
  // x would be cheaper, but 4 lies between 0 and its lower bound of 5, so y takes it all.
  EXPECT_EQ(solve(model, 2).x, (std::vector<double>{0, 4}));
  double dual, reducedCost[2];
  ASSERT_EQ(QSgetDualMIPsolution(model, nullptr, &dual, reducedCost, nullptr, nullptr), 0);
  // With x held at 0, one more unit on the right costs 3 through y, and x is priced at 2 - 3 = -1.
  // It is negative because the bound that holds x comes from the search.
  EXPECT_NEAR(dual, 3, 1e-9);
  EXPECT_NEAR(reducedCost[0], -1, 1e-9);

  // Now x = 5.5 is within its bounds and costs 11, less than 16.5 for y alone.
  plan.rows[0] = x + y == 5.5;
  ASSERT_EQ(model.load(plan), 0);
  ASSERT_EQ(QSloadSemiContData(model, 2, both, lower, upper), 0);
  EXPECT_EQ(solve(model, 2).x, (std::vector<double>{5.5, 0}));
}

TEST(IntegerSolver, LimitsTheNonzeroMembersOfSets) {
  const SMALLMODEL plan{
      -1, "CCC", {0, 0, 0}, {INF, 4, 4}, 3 * x + 2 * y + 4 * z, {x + y + z <= 10, x <= 3.5}};
  // Without a set, x and z are worth 3 and 4 a unit. SOS2 allows only neighbours: y and z give 8 +
  // 16 = 24, as against 18.5 for x and y. Two members of free choice give 10.5 + 16 = 26.5. For
  // SET_ONE the members add up to 1.
  struct {
    char kind;
    int cardinality;
    std::vector<double> expected;
  } cases[] = {{SET_SOS1, 0, {0, 0, 4}},
               {SET_SOS2, 0, {0, 4, 4}}, // the first and the last are no neighbours
               {SET_CARDINALITY, 2, {3.5, 0, 4}},
               {SET_CARDINALITY, 0, {0, 0, 0}},
               {SET_ONE, 0, {0, 0, 1}}};
  const int begin[] = {0, 3}, members[] = {0, 1, 2};
  for (auto& c : cases) {
    SCOPED_TRACE(int(c.kind));
    LOADED model;
    ASSERT_EQ(model.load(plan), 0);
    ASSERT_EQ(QSloadSETSData(model, 1, &c.kind, &c.cardinality, begin, members), 0);
    EXPECT_EQ(solve(model, 3).x, c.expected);
  }
}

TEST(IntegerSolver, FindsTheNextBestSolutionsInOrder) {
  LOADED model;
  ASSERT_EQ(model.load({-1, "BBB", {0, 0, 0}, {1, 1, 1}, 5 * x + 4 * y + 3 * z, {2 * x + 3 * y + z <= 4}}),
            0);
  std::vector<double> objectives{solve(model, 3).objective};
  SOLUTION next;
  // Each call leaves out the solutions already given, until none is left and the status becomes
  // infeasible.
  while ((next = solve(model, 3, QSgetNextBestMIPSol)).status == STATUS_OPTIMAL)
    objectives.push_back(next.objective);
  EXPECT_EQ(next.status, STATUS_INFEASIBLE);
  // Six of the eight points keep the row; x and y together would need 5.
  EXPECT_EQ(objectives, (std::vector<double>{8, 7, 5, 4, 3, 0}));
  // An ordinary solve afterwards must not be limited by what the search for the next best had
  // excluded.
  EXPECT_EQ(solve(model, 3).objective, 8);
}

// An optimum of 101; with a tolerance the search may end before it, but must not claim to have proven that.
TEST(IntegerSolver, BoundsTheOptimumWhateverTheTolerance) {
  const int weight[] = {7, 9, 13, 5, 11, 17, 3, 8, 21, 6, 14, 10},
            value[] = {12, 15, 21, 8, 19, 28, 5, 13, 34, 10, 23, 16};
  SMALLMODEL knapsack{-1, std::string(12, 'B'), std::vector<double>(12, 0), std::vector<double>(12, 1), 0,
                      {}};
  // The second row lets at most two of the first six items in, as 3 * 2 <= 8 < 3 * 3.
  FORMULA load = -61, few = -8;
  for (int j = 0; j < 12; ++j) {
    knapsack.objective = knapsack.objective + value[j] * column(j);
    load = load + weight[j] * column(j);
    if (j < 6) few = few + 3 * column(j);
  }
  knapsack.rows = {{'L', load}, {'L', few}};
  for (bool isQuadratic : {false, true})
    for (double tolerance : {0.0, 3.0, 8.0, 30.0}) {
      SCOPED_TRACE(testing::Message() << tolerance << (isQuadratic ? " quadratic" : " linear"));
      SMALLMODEL problem = knapsack;
      // For a binary column this adds 0, so the quadratic problem keeps the optimum of 101.
      if (isQuadratic) problem.objective = problem.objective - column(0) * column(0) + column(0);
      LOADED model;
      ASSERT_EQ(model.load(problem), 0);
      ASSERT_EQ(QSsetModelDouParameter(model, PAR_ABSGAP, tolerance), 0);
      int status;
      double objective, bound;
      ASSERT_EQ(isQuadratic ? QSoptimizeQP(model, &status) : QSsolveMIP(model, &status), 0);
      EXPECT_EQ(status, STATUS_OPTIMAL);
      ASSERT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &objective), 0);
      ASSERT_EQ(QSgetInfo(model, ITEM_NOWBOUND, &bound), 0);
      EXPECT_GE(bound, 101 - 1e-5);
      // Together with the line above, the objective can't fall short of 101 by more than the
      // tolerance. With 8, a plan of 94 is fine as long as the bound is at most 102.
      EXPECT_LE(bound, objective + tolerance + 1e-4);
    }
}

// Jobs on one machine, each with a price for every day that it is late: a proof takes for ever. Within this
// effort a search that improves no plans comes to 2031.
TEST(IntegerSolver, HasAGoodPlanLongBeforeTheProof) {
  constexpr int JOBS = 15, LONG = 1000;
  std::mt19937 generator(5);
  auto random = [&](int low, int high) { return low + int(generator() % unsigned(high - low + 1)); };
  SMALLMODEL plan{
      1, std::string(2 * JOBS, 'C'), std::vector<double>(2 * JOBS, 0), std::vector<double>(2 * JOBS, INF), 0,
      {}};
  int length[JOBS], total = 0;
  // Stores the length and adds it to the total in one go; the total is at most 15 * 30 = 450.
  for (int& one : length) total += one = random(1, 30);
  for (int i = 0; i < JOBS; ++i) {
    const FORMULA start = column(2 * i), late = column(2 * i + 1);
    plan.objective = plan.objective + random(1, 10) * late;
    plan.rows.push_back(late >= start + (length[i] - random(total / 5, total * 4 / 5)));
    for (int k = 0; k < i; ++k) {
      // The index of the new binary column is the present number of columns, so it must be read
      // before the type is appended.
      const FORMULA other = column(2 * k), isFirst = column(int(plan.columnType.size()));
      plan.columnType += 'B';
      plan.lower.push_back(0);
      plan.upper.push_back(1);
      // With isFirst = 1 job i ends before job k starts, and the next row is loosened by 1000;
      // with 0 it is the other way round. As the lengths add up to 450 at most, a loosened row
      // doesn't bind in a plan without idle time.
      plan.rows.push_back(other >= start + length[i] - LONG * (1 - isFirst));
      plan.rows.push_back(start >= other + length[k] - LONG * isFirst);
    }
  }
  LOADED model;
  ASSERT_EQ(model.load(plan), 0);
  ASSERT_EQ(QSsetModelDouParameter(model, PAR_MIPITERLIMIT, 150'000), 0);
  int status;
  double objective;
  // The limit must end the search, yet the best plan so far has to remain readable.
  ASSERT_EQ(QSsolveMIP(model, &status), ERR_ITERLIMIT);
  ASSERT_EQ(QSgetMIPSolution(model, &objective, nullptr), 0);
  EXPECT_LT(objective, 1500);
}

TEST(IntegerSolver, FindsOnlyWhatIsBetterThanTheHurdle) {
  // The program's values run from 2 at (1, 0) to 7 at (2, 1). So a hurdle of 6.5 leaves the 7 when
  // maximising, while a hurdle of 7 leaves nothing, as equal isn't better.
  constexpr struct {
    int sense;
    double hurdle;
    int status;
  } CASES[] = {{-1, 6.5, STATUS_OPTIMAL},   {-1, 7, STATUS_INFEASIBLE}, {-1, 1e31, STATUS_INFEASIBLE},
               {-1, -1e31, STATUS_OPTIMAL}, {1, 1e31, STATUS_OPTIMAL},  {1, -1e31, STATUS_INFEASIBLE}};
  for (auto [sense, hurdle, expected] : CASES) {
    SCOPED_TRACE(testing::Message() << sense << " " << hurdle);
    LOADED model;
    ASSERT_EQ(model.load({sense, "II", {0, 0}, {9, 9}, 2 * x + 3 * y, {2 * x + 3 * y <= 7.5, x + y >= 1}}),
              0);
    ASSERT_EQ(QSsetModelDouParameter(model, PAR_HURDLE, hurdle), 0);
    int status;
    ASSERT_EQ(QSsolveMIP(model, &status), 0);
    EXPECT_EQ(status, expected);
  }
}

namespace {

// A random formula of three whole columns with the functions that can be made linear, and its value.
struct BENT {
  FORMULA formula;
  std::function<double(const double*)> value;
};

BENT randomBent(std::mt19937& generator, int depth) {
  auto random = [&](int low, int high) { return low + int(generator() % unsigned(high - low + 1)); };
  if (depth == 0 || random(0, 5) == 0) {
    const int j = random(0, 3), number = random(-5, 5);
    if (j == 3) return {number, [=](const double*) { return number; }};
    return {column(j), [=](const double* x) { return x[j]; }};
  }
  // Both are drawn whatever the function will be, even where only a is used.
  const BENT a = randomBent(generator, depth - 1), b = randomBent(generator, depth - 1);
  // Copies, because the closures returned outlive a and b.
  auto f = a.value, g = b.value;
  auto two = [&](int opcode, auto function) {
    return BENT{call(opcode, {a.formula, b.formula}),
                [=](const double* x) { return double(function(f(x), g(x))); }};
  };
  // A draw of 12 has no case and ends in the sum at the bottom, like a default.
  switch (random(0, 12)) {
  case 0: return {call(SC_ABS, {a.formula}), [=](const double* x) { return std::abs(f(x)); }};
  case 1: return two(SC_MAX, [](double p, double q) { return std::max(p, q); });
  case 2: return two(SC_MIN, [](double p, double q) { return std::min(p, q); });
  case 3: return two(SC_GTHAN, std::greater<>());
  case 4: return two(SC_LTOREQ, std::less_equal<>());
  case 5: return two(SC_EQUAL, std::equal_to<>());
  case 6: return two(SC_NOTEQUAL, std::not_equal_to<>());
  case 7: return two(SC_AND, [](double p, double q) { return p != 0 && q != 0; });
  case 8: return two(SC_OR, [](double p, double q) { return p != 0 || q != 0; });
  case 9: {
    const BENT c = randomBent(generator, depth - 1);
    auto h = c.value;
    return {call(SC_IF, {a.formula, b.formula, c.formula}),
            [=](const double* x) { return f(x) != 0 ? g(x) : h(x); }};
  }
  case 10: return two(SC_MINUS, std::minus<>());
  case 11: {
    const int factor = random(-3, 3);
    return {factor * a.formula, [=](const double* x) { return factor * f(x); }};
  }
  }
  return two(SC_PLUS, std::plus<>());
}

} // namespace

TEST(Linearisation, SaysTheSameAsTheFunctions) {
  int linear = 0;
  for (unsigned seed = 1; seed <= 400; ++seed) {
    SCOPED_TRACE(seed);
    std::mt19937 generator(seed);
    const int sense = seed % 2 ? 1 : -1;
    const BENT objective = randomBent(generator, 3), row = randomBent(generator, 3);
    const char type = "LGE"[seed % 3];
    double best = NAN;
    for (int i = 0; i < 5 * 5 * 5; ++i) {
      // The index is read as three digits to base 5, shifted by 2: i = 37 gives (0, 0, -1).
      const double point[] = {i % 5 - 2.0, i / 5 % 5 - 2.0, i / 25 - 2.0};
      const double value = row.value(point), gain = sense * (objective.value(point) - best);
      // While best is not-a-number, so is gain, and the first feasible point gets through.
      // Formulas of whole numbers have whole values here, so no tolerance is needed.
      if ((type != 'G' && value > 0) || (type != 'L' && value < 0) || gain >= 0) continue;
      best = objective.value(point);
    }
    LOADED model;
    // Set before the load, since the class is asked for right after it.
    ASSERT_EQ(QSsetModelIntParameter(model, PAR_LINEARISE, 3), 0);
    ASSERT_EQ(model.load({sense, "III", {-2, -2, -2}, {2, 2, 2}, objective.formula, {{type, row.formula}}}),
              0);
    int kind, status;
    ASSERT_EQ(QSgetInfo(model, ITEM_CLASS, &kind), 0);
    // Formulas that don't become a linear integer program are passed over; the count at the end
    // makes sure that these remain few.
    if (kind != CLASS_MILP) continue;
    ++linear;
    ASSERT_EQ(QSsolveMIP(model, &status), 0);
    ASSERT_EQ(status, std::isnan(best) ? STATUS_INFEASIBLE : STATUS_OPTIMAL);
    if (std::isnan(best)) continue;
    // Far larger than three columns and one row, which leaves room for those that linearising
    // adds.
    double found, x[200], slack[600];
    ASSERT_EQ(QSgetMIPSolution(model, &found, x), 0);
    ASSERT_EQ(QSgetMIPSlacks(model, slack), 0);
    EXPECT_NEAR(found, best, 1e-6);
    EXPECT_NEAR(objective.value(x), best, 1e-6);
    // The row compares with 0, so its slack is the negative value: a row at -3 has a slack of 3.
    EXPECT_NEAR(slack[0], -row.value(x), 1e-6);
  }
  EXPECT_GT(linear, 350);
}

// Where a model has no bounds, a big M must not make up an answer.
TEST(Linearisation, ClaimsNothingThatTheBigMDecides) {
  LOADED model;
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_LINEARISE, 2), 0);
  ASSERT_EQ(model.load({-1, "C", {-INF}, {INF}, call(SC_ABS, {x - 3}) - 0.5 * x, {}}), 0);
  int status;
  ASSERT_EQ(QSsolveMIP(model, &status), 0);
  // Towards minus infinity the objective is 3 - 1.5x and grows without end; any finite optimum
  // would only mirror the size of the big M.
  EXPECT_EQ(status, STATUS_UNBOUNDED);
}
