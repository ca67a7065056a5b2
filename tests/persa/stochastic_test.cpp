/*
 * Solves small stochastic programs whose answers are known or can be found another way, and
 * compares status, objective and columns with them. A test loads a core model with stages for its
 * columns and parameters, gives the parameters outcomes from a table or a distribution, and only
 * then solves; sample sizes go in before the solve too. The measures compared are, in this order,
 * the expected objective, the one with the outcome known beforehand, their distance, a fourth
 * objective and its distance from the first. 1e30 stands where a measure does not exist.
 */
#include "tests/persa/stochastic_models.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numeric>
#include <random>

using namespace persa;

namespace {
// Stands for a scenario number that was not written. It cannot be -1, since that is a real answer:
// infeasible, though no scenario is so by itself.
const int UNKNOWN = -2;
}

TEST(Stochastic, Newspapers) {
  LOADED model;
  loadNewspapers(model);
  // The third measure is 268 - 222 = 46 and the fifth 222 - 218.5 = 3.5. The first scenario earns
  // 150 and the other three 240, so 222 means that the first has a probability of 0.2.
  expectMeasures({222, 268, 46, 218.5, 3.5}, solve(model), 1e-6);
  // A copy costs 6, sells for 10 and brings 1 when left over. In the first scenario one more unit
  // of demand turns a leftover into a sale and is worth 10 - 1 = 9; where demand exceeds the
  // copies it is worth nothing.
  const double copies = 60, sold[] = {50, 60, 60, 60}, dual[] = {9, 0, 0, 0};
  for (int s = 0; s < 4; ++s) {
    SCOPED_TRACE(s);
    double x[3], objective, price[2];
    ASSERT_EQ(QSgetScenarioPrimalSolution(model, s, x, &objective), 0);
    expectNear({sold[s], copies - sold[s], copies}, {x, x + 3}, 1e-9, "column");
    EXPECT_NEAR(objective, 10 * sold[s] + (copies - sold[s]) - 6 * copies, 1e-9);
    ASSERT_EQ(QSgetScenarioDualSolution(model, s, price), 0);
    if (s == 1) continue; // demand and copies are equal: any share of it is right
    EXPECT_NEAR(price[0], dual[s], 1e-9);
  }
  double x[3];
  // The plain call answers with the values of the first scenario, 50 sold and 10 left, not with an
  // average over the four.
  EXPECT_EQ(QSgetPrimalSolution(model, x), 0);
  expectNear({50, 10, 60}, {x, x + 3}, 1e-9, "first scenario");
  int status;
  EXPECT_EQ(QSoptimize(model, 0, &status), ERR_NOTNOW); // without outcomes there is nothing to solve
}

TEST(Stochastic, FarmerBetweenGoodAndBadYears) {
  LOADED model;
  loadFarmer(model);
  // This is a maximum, so knowing the outcome raises the objective: 115405.556 - 108390 =
  // 7015.556, and 108390 - 107240 = 1150.
  expectMeasures({108390, 115405.556, 7015.556, 107240, 1150}, solve(model), 1e-3);
  double plan[9], objective;
  ASSERT_EQ(QSgetPrimalSolution(model, plan), 0);
  expectNear({170, 80, 250}, {plan, plan + 3}, 1e-6, "land");

  // The first scenario, and the equivalent, as ordinary models.
  int error, status, alone = QSgetScenarioModel(model, 0, &error);
  EXPECT_EQ(QSoptimize(alone, 0, &status), 0);
  EXPECT_EQ(QSgetInfo(alone, ITEM_OBJECTIVE, &objective), 0);
  EXPECT_NEAR(objective, 167666.667, 1e-3);
  // The equivalent is one ordinary model over the scenarios together, so its optimum must be the
  // expected objective again.
  int equivalent = QSgetDeteqModel(model, 0, &error);
  EXPECT_EQ(QSoptimize(equivalent, 0, &status), 0);
  EXPECT_EQ(QSgetInfo(equivalent, ITEM_OBJECTIVE, &objective), 0);
  EXPECT_NEAR(objective, 108390, 1e-3);
  char name[256];
  EXPECT_EQ(QSgetVariableNamej(equivalent, 3, name), 0);
  EXPECT_STREQ(name, "C4_SN1");
  // The three land columns appear once and each scenario then adds its own six, so column 3 opens
  // the first scenario and column 3 + 6 is the same column in the second.
  EXPECT_EQ(QSgetVariableNamej(equivalent, 3 + 6, name), 0);
  EXPECT_STREQ(name, "C4_SN2");
}

TEST(Stochastic, RowsComeNoEarlierThanWhatTheyHold) {
  LOADED model;
  loadNewspapers(model);
  const MEASURES measures = solve(model);
  // Both rows are declared for stage 0, although what they hold is settled only once the demand is
  // known. The solver has to treat them as later rows by itself, so the measures may not change.
  const int first[] = {0, 0};
  ASSERT_EQ(QSloadConstraintStages(model, first), 0);
  expectMeasures(measures, solve(model), 1e-9);
}

TEST(Stochastic, ThreeStages) {
  LOADED model;
  loadThreeStages(model);
  // This model minimizes, so knowing the outcome lowers the objective: 1570 - 1370 = 200. The last
  // two measures do not exist with three stages.
  expectMeasures({1570, 1370, 200, 1e30, 1e30}, solve(model), 1e-6);
  double x[6];
  ASSERT_EQ(QSgetPrimalSolution(model, x), 0);
  EXPECT_NEAR(x[0], 90, 1e-9);
}

TEST(Stochastic, NewspapersWithSampledDemand) {
  STOCHASTICMODEL from = NEWSPAPERS;
  // With a price of 11, a cost of 6 and 1 for a leftover, a missed sale loses 5 and a leftover
  // copy loses 5 as well. The best number of copies is therefore the median of the demand, which
  // for a normal distribution is its mean of 100.
  from.core.objective = 11 * column(0) + column(1) - 6 * column(2);
  MEASURES first{};
  // The second run samples again in a new model and must give exactly the same objective, so
  // sampling may not depend on what ran before.
  for (int run = 0; run < 2; ++run) {
    LOADED model;
    ASSERT_EQ(load(model, from), 0);
    ASSERT_EQ(addNormal(model, 0, 100, 20), 0);
    ASSERT_EQ(loadSizes(model, {2, 500}), 0);
    const MEASURES found = solve(model);
    double x[3];
    ASSERT_EQ(QSgetPrimalSolution(model, x), 0);
    // The exact value is 5 * 100 less 10 * 20 * 0.39894, the normal density at zero, which is
    // 420.21. A sample only comes near it, hence the tolerance.
    EXPECT_NEAR(found.expected, 420.2, 0.5);
    EXPECT_NEAR(x[2], 100, 1);
    if (run == 0) first = found;
    EXPECT_EQ(found.expected, first.expected);
  }
}

namespace {

// Chance constraints need a single stage.
void loadChance(LOADED& model, const SMALLMODEL& core, int parameters) {
  // The columns get -1 in place of a stage and the parameters get stage 0, the only one there is.
  ASSERT_EQ(
      load(model, {core, 1, std::vector<int>(core.columnType.size(), -1), std::vector<int>(parameters, 0)}),
      0);
}

} // namespace

TEST(Stochastic, ChanceSetMayFailInATenthOfTheScenarios) {
  LOADED model;
  loadChance(model, {1, "C", {0}, {ANY}, column(0), {column(0) >= parameter(0)}}, 1);
  const double range[] = {0, 100};
  const int row = 0;
  ASSERT_EQ(QSaddParamDistIndep(model, -1, -1, 0, DIST_UNIFORM, 2, range, 0), 0);
  ASSERT_EQ(QSaddChanceConstraint(model, 'G', 1, &row, 0.9, 0), 0);
  // With a probability of 0.9 the row has to hold in 90 of the 100 scenarios, so the smallest
  // column is the 90th demand in rising order. It lies between 89 and 90 if each hundredth of the
  // range holds one sample.
  ASSERT_EQ(loadSizes(model, {100}), 0);
  const MEASURES found = solve(model);
  EXPECT_GT(found.expected, 89);
  EXPECT_LT(found.expected, 90);
  EXPECT_EQ(found.waitAndSee, 1e30); // there are none with a single stage
  int failed = 0;
  for (int s = 0; s < 100; ++s) {
    int fails;
    double by, demand;
    ASSERT_EQ(QSgetStocCCPInfo(model, ITEM_CHANCEFAILS, s, 0, &fails), 0);
    ASSERT_EQ(QSgetStocCCPInfo(model, ITEM_INFEASIBILITY, s, 0, &by), 0);
    ASSERT_EQ(QSgetStocParOutcomes(model, s, &demand, nullptr), 0);
    // A scenario whose row holds reports 0; one whose row fails reports how far its demand lies
    // above the solution.
    EXPECT_NEAR(by, std::max(0.0, demand - found.expected), 1e-6);
    failed += fails;
  }
  EXPECT_EQ(failed, 10);
}

// The best point of each choice of scenarios that must hold tells what is right.
TEST(Stochastic, ChanceConstraintsAreRightOverRandomCoefficients) {
  // A row takes one parameter for its right-hand side and one for each column. Parameters 0 and 1
  // are the right-hand sides, 2 to 4 the coefficients of row 0 and 5 to 7 those of row 1.
  constexpr int MODELS = 30, SCENARIOS = 6, COLUMNS = 3, ROWS = 2, PARAMETERS = ROWS * (COLUMNS + 1);
  std::mt19937 random(1);
  for (int run = 0; run < MODELS; ++run) {
    SCOPED_TRACE(run);
    const double probability = (1 + random() % 6) / 6.0;
    std::vector<std::vector<double>> table;
    for (int s = 0; s < SCENARIOS; ++s) {
      table.push_back({1.0 / SCENARIOS});
      // The probability comes first, so parameter r stands at r + 1. The 1.0 in the subtraction
      // matters: the generator yields unsigned numbers, and with a whole 1 a zero would wrap
      // instead of giving -1.
      for (int r = 0; r < PARAMETERS; ++r)
        table[s].push_back(r < ROWS ? 20 + random() % 80 : random() % 10 - 1.0);
    }
    // Builds coefficients times columns less right-hand side >= 0. The caller passes either the
    // numbers of one scenario or the parameters themselves, so both kinds of model come from the
    // same formula.
    auto rowOf = [&](int row, auto value) {
      FORMULA sum = -value(row);
      for (int j = 0; j < COLUMNS; ++j) sum = sum + value(ROWS + row * COLUMNS + j) * column(j);
      return RELATION{'G', sum};
    };
    SMALLMODEL core{1, "CCC", {0, 0, 0}, {ANY, ANY, ANY}, 5 * column(0) + 6 * column(1) + 7 * column(2), {}};
    double right = INFINITY;
    // Bit s says that scenario s must hold. Sets with more scenarios than needed are tried too;
    // they only add rows and so cannot give a smaller objective.
    for (int holds = 0; holds < 1 << SCENARIOS; ++holds) {
      // The margin absorbs rounding: for 3/6 a set of three scenarios has to count even if 6 *
      // probability comes out just above 3.
      if (std::popcount(unsigned(holds)) < SCENARIOS * probability - 1e-9) continue;
      SMALLMODEL certain = core;
      for (int s = 0; s < SCENARIOS; ++s)
        for (int i = 0; i < ROWS && holds >> s & 1; ++i)
          certain.rows.push_back(rowOf(i, [&](int r) { return FORMULA(table[s][r + 1]); }));
      LOADED model;
      int status;
      double objective;
      ASSERT_EQ(model.load(certain), 0);
      ASSERT_EQ(QSoptimize(model, 0, &status), 0);
      ASSERT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &objective), 0);
      // If no choice is feasible this stays infinite, and the chance model then has to be
      // infeasible too.
      if (status == STATUS_OPTIMAL) right = std::min(right, objective);
    }
    // The parameter rows are added only now, since the certain models above are copies of a core
    // without rows.
    for (int i = 0; i < ROWS; ++i) core.rows.push_back(rowOf(i, parameter));
    LOADED model;
    loadChance(model, core, PARAMETERS);
    std::vector<int> all(PARAMETERS);
    std::iota(all.begin(), all.end(), 0);
    ASSERT_EQ(addTable(model, 0, all, table), 0);
    // The list 0, 1, 2 and so on serves twice: whole as the parameters of the table, and its first
    // two entries here as the row numbers.
    ASSERT_EQ(QSaddChanceConstraint(model, 'G', ROWS, all.data(), probability, 0), 0);
    // The outcomes come from a table, so a sample size is refused, and the model must still solve
    // afterwards.
    ASSERT_EQ(loadSizes(model, {2}), ERR_NOSAMPLING);
    int status;
    double objective;
    ASSERT_EQ(QSsolveSP(model, &status), 0);
    ASSERT_EQ(QSgetStocInfo(model, ITEM_EV, 0, &objective), 0);
    ASSERT_EQ(status, std::isinf(right) ? STATUS_INFEASIBLE : STATUS_OPTIMAL);
    EXPECT_TRUE(std::isinf(right) || std::abs(objective - right) <= 1e-5 * right)
        << objective << " " << right;
  }
}

TEST(Stochastic, ScenariosHaveAllThatAModelHas) {
  // x is decided before the demand, 3 or 6, is known; y and z are not.
  const FORMULA x = column(0), y = column(1), z = column(2), demand = parameter(0);
  struct CASE {
    const char* name;
    FORMULA objective;
    std::string columnType;
    // Runs on the loaded model and puts in what the core model has no field for.
    void (*add)(int model);
    double expected;
  };
  // Linear: x = 0 costs 3 or 6, mean 4.5. Quadratic: x = 4.75 gives 3.0625 for demand 3 and 1.5625
  // + 1.25 for demand 6, mean 2.9375. Nonlinear: y goes no higher than needed, 0 and then 2
  // because z ends at 4, hence exp(0 - 3) and exp(2 - 6).
  const FORMULA linear = 4 * x + y + z;
  for (const CASE& one : {CASE{"linear", linear, "CCC", [](int) {}, 4.5},
                          CASE{"quadratic", call(SC_SQR, {x - demand}) + y + z, "CCC", [](int) {}, 2.9375},
                          CASE{"nonlinear", linear + call(SC_EXP, {y - demand}), "CCC", [](int) {},
                               4.5 + (std::exp(-3) + std::exp(-4)) / 2},
                          CASE{"integer", 2.5 * x + 2 * y + 2 * z, "CII", [](int) {}, 9},
                          CASE{"semicontinuous", linear, "CCC",
                               [](int model) {
                                 // y and z are 0 or at least 3.5, so demand 3 costs 3.5 and demand
                                 // 6 costs 7, mean 5.25.
                                 const int columns[] = {1, 2};
                                 const double lower[] = {3.5, 3.5}, upper[] = {8, 8}; // they end at 4 anyway
                                 EXPECT_EQ(QSloadSemiContData(model, 2, columns, lower, upper), 0);
                               },
                               5.25},
                          CASE{"one of a set", linear, "CCC",
                               [](int model) {
                                 // Only one of y and z may differ from 0, so at most 4 comes from
                                 // them and demand 6 forces x to 2: 8 plus the mean of 1 and 4 is
                                 // 10.5.
                                 const char kind = SET_SOS1;
                                 const int begin[] = {0, 2}, columns[] = {1, 2};
                                 EXPECT_EQ(QSloadSETSData(model, 1, &kind, nullptr, begin, columns), 0);
                               },
                               10.5}}) {
    SCOPED_TRACE(one.name);
    LOADED model;
    ASSERT_EQ(load(model, {{1, one.columnType, {0, 0, 0}, {8, 4, 4}, one.objective, {x + y + z >= demand}},
                           2,
                           {0, 1, 1},
                           {1}}),
              0);
    ASSERT_EQ(addTable(model, 1, {0}, {{0.5, 3}, {0.5, 6}}), 0);
    one.add(model);
    int status;
    double objective;
    ASSERT_EQ(QSsolveSP(model, &status), 0);
    ASSERT_EQ(QSgetStocInfo(model, ITEM_EV, 0, &objective), 0);
    EXPECT_NEAR(objective, one.expected, 1e-5);
  }
}

TEST(Stochastic, TellsWhyThereIsNoAnswer) {
  // One column of stage 0, and a parameter that takes two values.
  struct CASE {
    const char* name;
    FORMULA objective;
    RELATION row;
    double low, high;
    int status, infeasible;
  };
  // In the first case d = 7 exceeds the upper bound of 5, which makes scenario 1 infeasible. In
  // the second x = 3 and x = 4 both work alone, but x is fixed before d is known. In the fourth
  // the logarithm of -1 has no value.
  const FORMULA x = column(0), d = parameter(0);
  for (const CASE& one :
       {CASE{"a scenario by itself", x, x >= d, 3, 7, STATUS_INFEASIBLE, 1},
        CASE{"none by itself", x, x == d, 3, 4, STATUS_INFEASIBLE, -1},
        CASE{"unbounded when known", -1 * (x * d), x >= d, -1, 1, STATUS_UNBOUNDED, UNKNOWN},
        CASE{"no value", x, x >= call(SC_LN, {d}), -1, 1, STATUS_NUMERR, UNKNOWN}}) {
    SCOPED_TRACE(one.name);
    LOADED model;
    const double upper = one.status == STATUS_INFEASIBLE ? 5 : ANY;
    ASSERT_EQ(load(model, {{1, "C", {0}, {upper}, one.objective, {one.row}}, 2, {0}, {1}}), 0);
    ASSERT_EQ(addTable(model, 1, {0}, {{0.5, one.low}, {0.5, one.high}}), 0);
    int status = 0, scenario = UNKNOWN;
    ASSERT_EQ(QSsolveSP(model, &status), 0);
    EXPECT_EQ(status, one.status);
    EXPECT_EQ(QSgetInfo(model, ITEM_INFEASIBLESCENARIO, &scenario),
              one.infeasible == UNKNOWN ? ERR_NORESULT : 0);
    EXPECT_EQ(scenario, one.infeasible);
    if (one.status == STATUS_UNBOUNDED) {
      // With d = 1 known, -x falls without end, but over both outcomes x * d averages to 0. Only
      // the extra measures look at the scenarios singly, so without them the program has an
      // optimum.
      ASSERT_EQ(QSsetModelIntParameter(model, PAR_EXPECTEDVALUES, 0), 0);
      ASSERT_EQ(QSsolveSP(model, &status), 0);
      EXPECT_EQ(status, STATUS_OPTIMAL);
    }
  }
}

namespace {

struct WATCH {
  std::vector<int> locations;
  int stopAt = -1, equivalentColumns = 0;
};

// Notes each location it is called from. The -1 stops the solve, which then returns ERR_EQSTOPPED.
int watch(int model, int location, void* user) {
  WATCH& watch = *static_cast<WATCH*>(user);
  watch.locations.push_back(location);
  if (location == 18) (void)QSgetInfo(model, ITEM_COLUMNS, &watch.equivalentColumns);
  return location == watch.stopAt ? -1 : 0;
}

} // namespace

TEST(Stochastic, CallbacksAndLimitsHoldForAllOfTheWork) {
  LOADED model;
  loadNewspapers(model);
  WATCH seen;
  // The model is given the address of seen, so changing stopAt later steers the callback without
  // setting it again.
  ASSERT_EQ(QSsetCallback(model, watch, &seen), 0);
  solve(model);
  EXPECT_GT(seen.equivalentColumns, 0);
  for (int location : {17, 18, 19})
    EXPECT_EQ(std::count(seen.locations.begin(), seen.locations.end(), location), 1) << location;
  int status;
  for (int location : {17, 18, 19}) {
    seen.stopAt = location;
    EXPECT_EQ(QSsolveSP(model, &status), ERR_EQSTOPPED) << location;
  }
  // Otherwise the callback could end the solve before the iteration limit does.
  seen.stopAt = -1;
  EXPECT_EQ(QSsetModelStocIntParameter(model, PAR_STOCITERLIMIT, 0), 0);
  EXPECT_EQ(QSsolveSP(model, &status), ERR_ITERLIMIT);

  // A limit that is reached behind the solution leaves the solution, without measures.
  int iterations;
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_PRESOLVE, 0), 0); // it solves scenarios without iterations
  // Without the measures the count covers the solution alone. A limit of one more lets the
  // solution finish and then stops the work on the measures, which stay at 1e30.
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_EXPECTEDVALUES, 0), 0);
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_STOCITERLIMIT, -1), 0);
  ASSERT_EQ(QSsolveSP(model, &status), 0);
  ASSERT_EQ(QSgetInfo(model, ITEM_SIMPLEXITERS, &iterations), 0);
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_EXPECTEDVALUES, 1), 0);
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_STOCITERLIMIT, iterations + 1), 0);
  const MEASURES found = solve(model);
  EXPECT_NEAR(found.expected, 222, 1e-9);
  EXPECT_EQ(found.waitAndSee, 1e30);
  EXPECT_EQ(found.perfect, 1e30);
}
