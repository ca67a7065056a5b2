#include "platform/numerics/distributions.h"
#include "tests/persa/small_model.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <gtest/gtest.h>
#include <numeric>
#include <random>

using namespace persa;

namespace {

// A model with random parameters: their stages, and the stages that columns are given (-1: none).
struct STOCHASTICMODEL {
  SMALLMODEL core;
  int stages;
  std::vector<int> columnStage, parameterStage;
};

int load(LOADED& model, const STOCHASTICMODEL& from) {
  if (int error = model.load(from.core)) return error;
  if (int error = QSsetNumStages(model, from.stages)) return error;
  if (int error = QSloadVariableStages(model, from.columnStage.data())) return error;
  std::vector<int> stage = from.parameterStage;
  stage.push_back(-1);
  return QSloadStocParData(model, stage.data(), nullptr);
}

// Rows of a probability and a value for each parameter.
int addTable(int model, int stage, std::vector<int> parameter, const std::vector<std::vector<double>>& rows) {
  std::vector<int> begin, all;
  std::vector<double> probability, value;
  for (const std::vector<double>& row : rows) {
    begin.push_back(int(all.size()));
    all.insert(all.end(), parameter.begin(), parameter.end());
    probability.push_back(row[0]);
    value.insert(value.end(), row.begin() + 1, row.end());
  }
  all.push_back(-1);
  return QSaddDiscreteBlocks(model, stage, int(rows.size()), probability.data(), begin.data(), nullptr,
                             nullptr, all.data(), value.data(), 0);
}

int addNormal(int model, int parameter, double mean, double deviation) {
  const double values[] = {mean, deviation};
  return QSaddParamDistIndep(model, -1, -1, parameter, DIST_NORMAL, 2, values, 0);
}

int loadSizes(int model, std::vector<int> size) {
  size.push_back(-1);
  return QSloadSampleSizes(model, size.data());
}

struct OUTCOMES {
  std::vector<std::vector<double>> value; // of each scenario
  std::vector<double> probability;
};

OUTCOMES outcomesOf(int model, int parameters) {
  double scenarios = 0;
  EXPECT_EQ(QSgetStocInfo(model, ITEM_SCENARIOS, 0, &scenarios), 0);
  OUTCOMES all;
  for (int s = 0; s < int(scenarios); ++s) {
    all.value.emplace_back(parameters);
    all.probability.emplace_back();
    EXPECT_EQ(QSgetStocParOutcomes(model, s, all.value[s].data(), &all.probability[s]), 0);
  }
  return all;
}

const double ANY = 1e30;
const int UNKNOWN = -2;

// How many papers to print before the demand is known: columns SOLD, SCRAP, COPIES.
const STOCHASTICMODEL NEWSPAPERS{{-1,
                                  "CCC",
                                  {0, 0, 0},
                                  {ANY, ANY, ANY},
                                  10 * column(0) + column(1) - 6 * column(2),
                                  {column(0) <= parameter(0), column(0) + column(1) == column(2)}},
                                 2,
                                 {-1, -1, 0},
                                 {1}};

// Two orders, each decided before one of two demands is known: M1, M2, S2, S3, R2, R3.
const STOCHASTICMODEL THREESTAGES{
    {1,
     "CCCCCC",
     {0, 0, 0, 0, 0, 0},
     {ANY, ANY, ANY, ANY, ANY, ANY},
     10 * column(0) + 12 * column(1) + column(2) + column(3) + 20 * (column(4) + column(5)),
     {column(0) + column(4) == parameter(0) + column(2),
      column(2) + column(1) + column(5) == parameter(1) + column(3)}},
    3,
    {0, 1, -1, -1, -1, -1},
    {1, 2}};

} // namespace

TEST(Stochastic, StagesFollowFromRandomRows) {
  struct CASE {
    const char* name;
    STOCHASTICMODEL model;
    std::vector<int> columns, rows;
  };
  // A chain of rows behind the random one; one that was given stage 2; and what nothing random leads to.
  const STOCHASTICMODEL chain{{1,
                               "CCCCCC",
                               std::vector<double>(6, 0),
                               std::vector<double>(6, ANY),
                               column(0) * parameter(0),
                               {column(0) >= column(1), column(1) >= column(2), column(2) >= parameter(0),
                                column(3) >= column(4), column(5) >= 1}},
                              3,
                              {-1, -1, -1, -1, 2, -1},
                              {1}};
  for (const CASE& one : {CASE{"newspapers", NEWSPAPERS, {1, 1, 0}, {1, 1}},
                          CASE{"three stages", THREESTAGES, {0, 1, 1, 2, 1, 2}, {1, 2}},
                          CASE{"chain", chain, {1, 1, 1, 2, 2, 0}, {1, 1, 1, 2, 0}}}) {
    SCOPED_TRACE(one.name);
    LOADED model;
    ASSERT_EQ(load(model, one.model), 0);
    std::vector<int> columns(one.columns.size()), rows(one.rows.size());
    EXPECT_EQ(QSgetVariableStages(model, columns.data()), 0);
    EXPECT_EQ(QSgetConstraintStages(model, rows.data()), 0);
    EXPECT_EQ(columns, one.columns);
    EXPECT_EQ(rows, one.rows);
  }
  LOADED model;
  STOCHASTICMODEL idle = NEWSPAPERS; // nothing is decided in the middle
  idle.stages = 3;
  idle.parameterStage = {2};
  EXPECT_EQ(load(model, idle), ERR_STAGEEMPTY);
}

TEST(Stochastic, RowsKeepTheirRandomParameters) {
  LOADED model;
  // Whatever number stands for the parameter while it has no value, this row must load.
  SMALLMODEL core{1, "C", {0}, {ANY}, column(0), {column(0) >= call(SC_LN, {parameter(0) - 5})}};
  ASSERT_EQ(model.load(core), 0);
  int words, numbers, begin[2], length[2];
  ASSERT_EQ(QSgetInfo(model, ITEM_WORDS, &words), 0);
  ASSERT_EQ(QSgetInfo(model, ITEM_NUMBERS, &numbers), 0);
  std::vector<int> code(words);
  std::vector<double> number(numbers);
  ASSERT_EQ(QSgetInstruct(model, nullptr, nullptr, nullptr, words, numbers, nullptr, code.data(),
                          number.data(), begin, length, nullptr, nullptr),
            0);
  const std::vector<int> row(code.begin() + begin[1], code.begin() + begin[1] + length[1]);
  EXPECT_EQ(row,
            (std::vector<int>{SC_PUSHVAR, 0, SC_PUSHRNDV, 0, SC_PUSHNUM, row[5], SC_MINUS, SC_LN, SC_MINUS}));
  EXPECT_EQ(number[row[5]], 5);
}

TEST(Stochastic, TablesGiveEveryOutcome) {
  LOADED model;
  ASSERT_EQ(load(model, THREESTAGES), 0);
  EXPECT_EQ(addTable(model, 1, {0}, {{0.25, 40}, {0.75, 80}}), 0);
  EXPECT_EQ(addTable(model, 2, {1}, {{0.5, 50}, {0.5, 90}}), 0);
  EXPECT_EQ(loadSizes(model, {2, 2, 2}), ERR_NOSAMPLING);
  OUTCOMES found = outcomesOf(model, 2);
  EXPECT_EQ(found.value, (std::vector<std::vector<double>>{{40, 50}, {40, 90}, {80, 50}, {80, 90}}));
  EXPECT_EQ(found.probability, (std::vector<double>{0.125, 0.125, 0.375, 0.375}));

  // Too many for the limit: both are sampled.
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_MAXSCENARIOS, 3), 0);
  EXPECT_EQ(loadSizes(model, {1, 1, 1}), 0);
  EXPECT_EQ(outcomesOf(model, 2).probability, std::vector<double>{1});
}

TEST(Stochastic, SamplesFollowTheirDistributionAndSeed) {
  STOCHASTICMODEL from = NEWSPAPERS;
  from.core.rows.push_back(column(1) >= parameter(1) - parameter(2));
  from.parameterStage = {1, 1, 1};
  const int size = 2000;
  auto sample = [&](int seed, int threads, int kind, double correlation) {
    LOADED model;
    EXPECT_EQ(load(model, from), 0);
    EXPECT_EQ(addNormal(model, 0, 100, 20), 0);
    EXPECT_EQ(addNormal(model, 1, 5, 1), 0);
    EXPECT_EQ(addTable(model, 1, {2}, {{0.25, 0}, {0.75, 1}}), 0);
    const int first = 0, second = 1;
    EXPECT_EQ(QSloadCorrelationMatrix(model, 3, kind, 1, &first, &second, &correlation), 0);
    QSsetModelIntParameter(model, PAR_SAMPLESEED, seed);
    QSsetModelIntParameter(model, PAR_THREADS, threads);
    EXPECT_EQ(loadSizes(model, {2, size}), 0);
    return outcomesOf(model, 3);
  };
  const OUTCOMES found = sample(7, 1, CORRELATION_PEARSON, 0.6);
  ASSERT_EQ(found.value.size(), 2 * size); // the table gives both of its outcomes
  double mean[3] = {}, square[3] = {}, product = 0;
  for (size_t s = 0; s < found.value.size(); ++s) {
    const std::vector<double>& value = found.value[s];
    for (int r = 0; r < 3; ++r) {
      mean[r] += found.probability[s] * value[r];
      square[r] += found.probability[s] * value[r] * value[r];
    }
    product += found.probability[s] * (value[0] - 100) * (value[1] - 5);
  }
  EXPECT_NEAR(mean[0], 100, 0.1);
  EXPECT_NEAR(std::sqrt(square[0] - mean[0] * mean[0]), 20, 0.2);
  EXPECT_NEAR(product / 20, 0.6, 0.01);
  EXPECT_NEAR(mean[2], 0.75, 1e-12);

  EXPECT_EQ(found.value, sample(7, 4, CORRELATION_PEARSON, 0.6).value);
  EXPECT_NE(found.value, sample(8, 1, CORRELATION_PEARSON, 0.6).value);

  // Kendall's correlation: pairs in the same order less those in the other one.
  const OUTCOMES ranked = sample(7, 1, CORRELATION_KENDALL, -0.5);
  double order = 0, pairs = 0;
  for (int a = 0; a < size; ++a)
    for (int b = 0; b < a; ++b, ++pairs) {
      const std::vector<double>&first = ranked.value[a], &second = ranked.value[b];
      order += (first[0] < second[0]) == (first[1] < second[1]) ? 1 : -1;
    }
  EXPECT_NEAR(order / pairs, -0.5, 0.02);
}

TEST(Stochastic, RefusesWhatContradictsItself) {
  LOADED model;
  int status;
  EXPECT_EQ(QSsetNumStages(model, 2), ERR_NOTNOW);
  ASSERT_EQ(model.load(NEWSPAPERS.core), 0);
  EXPECT_EQ(QSsolveSP(model, &status), ERR_NOTNOW); // nothing says that it is stochastic
  ASSERT_EQ(QSsetNumStages(model, 2), 0);
  EXPECT_EQ(QSsolveSP(model, &status), ERR_NOTNOW); // nor what is random
  STOCHASTICMODEL from = THREESTAGES;
  from.core.rows.push_back(column(2) >= parameter(2));
  from.parameterStage = {1, 2, 1};
  ASSERT_EQ(load(model, from), 0);
  EXPECT_EQ(addTable(model, 1, {0}, {{0.5, 40}, {0.4, 80}}), ERR_VALUE);
  EXPECT_EQ(addTable(model, 1, {0, 1}, {{1, 40, 50}}), ERR_VALUE); // of two stages
  EXPECT_EQ(addNormal(model, 0, 100, -1), ERR_VALUE);
  EXPECT_EQ(addNormal(model, 3, 100, 1), ERR_INDEX);
  EXPECT_EQ(addNormal(model, 0, 100, 0), 0);
  EXPECT_EQ(addNormal(model, 0, 100, 1), ERR_VALUE);
  EXPECT_EQ(addNormal(model, 1, 100, 1), 0);
  EXPECT_EQ(loadSizes(model, {2, 2, 2}), ERR_VALUE); // one has no distribution
  EXPECT_EQ(addNormal(model, 2, 100, 1), 0);
  const int first[] = {0, 0}, second[] = {2, 1};
  const double value[] = {0.5, 0.5};
  EXPECT_EQ(QSloadCorrelationMatrix(model, 3, CORRELATION_PEARSON, 2, first, second, value), ERR_CORRELATION);
  EXPECT_EQ(QSloadCorrelationMatrix(model, 3, CORRELATION_PEARSON, 1, first, second, value), 0);
  EXPECT_EQ(loadSizes(model, {2, 2, 2}), ERR_FEWSAMPLES);
  EXPECT_EQ(loadSizes(model, {2, 2000000000, 2000000000}), ERR_MEMORY);
  EXPECT_EQ(loadSizes(model, {2, 3, 2}), 0);
}

namespace {

struct MEASURES {
  double expected, waitAndSee, perfect, mean, uncertainty;
};

MEASURES solve(int model) {
  int status = 0;
  EXPECT_EQ(QSsolveSP(model, &status), 0);
  EXPECT_EQ(status, STATUS_OPTIMAL);
  MEASURES all{};
  for (auto [item, value] : {std::pair{ITEM_EV, &all.expected}, std::pair{ITEM_WS, &all.waitAndSee},
                             std::pair{ITEM_EVPI, &all.perfect}, std::pair{ITEM_EM, &all.mean},
                             std::pair{ITEM_EVMU, &all.uncertainty}})
    EXPECT_EQ(QSgetStocInfo(model, item, 0, value), 0);
  return all;
}

void expectMeasures(const MEASURES& expected, const MEASURES& found, double tolerance) {
  EXPECT_NEAR(expected.expected, found.expected, tolerance);
  EXPECT_NEAR(expected.waitAndSee, found.waitAndSee, tolerance);
  EXPECT_NEAR(expected.perfect, found.perfect, tolerance);
  EXPECT_NEAR(expected.mean, found.mean, tolerance);
  EXPECT_NEAR(expected.uncertainty, found.uncertainty, tolerance);
}

void loadNewspapers(LOADED& model) {
  ASSERT_EQ(load(model, NEWSPAPERS), 0);
  ASSERT_EQ(addTable(model, 1, {0}, {{0.2, 50}, {0.3, 60}, {0.3, 70}, {0.2, 90}}), 0);
  ASSERT_EQ(loadSizes(model, {2, 2}), ERR_NOSAMPLING);
}

} // namespace

TEST(Stochastic, Newspapers) {
  LOADED model;
  loadNewspapers(model);
  expectMeasures({222, 268, 46, 218.5, 3.5}, solve(model), 1e-6);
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
  EXPECT_EQ(QSgetPrimalSolution(model, x), 0);
  expectNear({50, 10, 60}, {x, x + 3}, 1e-9, "first scenario");
  int status;
  EXPECT_EQ(QSoptimize(model, 0, &status), ERR_NOTNOW); // without outcomes there is nothing to solve
}

TEST(Stochastic, FarmerBetweenGoodAndBadYears) {
  // Birge and Louveaux: land for wheat, corn and beet; sold and bought; yields.
  enum { W, C, B, SW, SC, SB, EXTRA, BW, BC, COLUMNS };
  auto x = [](int j) { return column(j); };
  const FORMULA income = 170 * x(SW) + 150 * x(SC) + 36 * x(SB) + 10 * x(EXTRA) - 238 * x(BW) - 210 * x(BC);
  LOADED model;
  ASSERT_EQ(
      load(model, {{-1,
                    std::string(COLUMNS, 'C'),
                    std::vector<double>(COLUMNS, 0),
                    std::vector<double>(COLUMNS, ANY),
                    income - 150 * x(W) - 230 * x(C) - 260 * x(B),
                    {x(W) + x(C) + x(B) <= 500, x(SB) <= 6000, parameter(0) * x(W) + x(BW) - x(SW) >= 200,
                     parameter(1) * x(C) + x(BC) - x(SC) >= 240, x(SB) + x(EXTRA) <= x(B) * parameter(2)}},
                   2,
                   {0, 0, 0, -1, -1, 1, -1, -1, -1},
                   {1, 1, 1}}),
      0);
  const double third = 1.0 / 3;
  ASSERT_EQ(addTable(model, 1, {0, 1, 2}, {{third, 3, 3.6, 24}, {third, 2.5, 3, 20}, {third, 2, 2.4, 16}}),
            0);
  expectMeasures({108390, 115405.556, 7015.556, 107240, 1150}, solve(model), 1e-3);
  double plan[COLUMNS], objective;
  ASSERT_EQ(QSgetPrimalSolution(model, plan), 0);
  expectNear({170, 80, 250}, {plan, plan + 3}, 1e-6, "land");

  // The first scenario, and the equivalent, as ordinary models.
  int error, status, alone = QSgetScenarioModel(model, 0, &error);
  EXPECT_EQ(QSoptimize(alone, 0, &status), 0);
  EXPECT_EQ(QSgetInfo(alone, ITEM_OBJECTIVE, &objective), 0);
  EXPECT_NEAR(objective, 167666.667, 1e-3);
  int equivalent = QSgetDeteqModel(model, 0, &error);
  EXPECT_EQ(QSoptimize(equivalent, 0, &status), 0);
  EXPECT_EQ(QSgetInfo(equivalent, ITEM_OBJECTIVE, &objective), 0);
  EXPECT_NEAR(objective, 108390, 1e-3);
  char name[256];
  EXPECT_EQ(QSgetVariableNamej(equivalent, 3, name), 0);
  EXPECT_STREQ(name, "C4_SN1");
  EXPECT_EQ(QSgetVariableNamej(equivalent, 3 + 6, name), 0);
  EXPECT_STREQ(name, "C4_SN2");
}

TEST(Stochastic, ThreeStages) {
  LOADED model;
  ASSERT_EQ(load(model, THREESTAGES), 0);
  ASSERT_EQ(addTable(model, 1, {0}, {{0.5, 40}, {0.5, 80}}), 0);
  ASSERT_EQ(addTable(model, 2, {1}, {{0.5, 50}, {0.5, 90}}), 0);
  expectMeasures({1570, 1370, 200, 1e30, 1e30}, solve(model), 1e-6);
  double x[6];
  ASSERT_EQ(QSgetPrimalSolution(model, x), 0);
  EXPECT_NEAR(x[0], 90, 1e-9);
}

TEST(Stochastic, NewspapersWithSampledDemand) {
  STOCHASTICMODEL from = NEWSPAPERS;
  from.core.objective = 11 * column(0) + column(1) - 6 * column(2);
  MEASURES first{};
  for (int run = 0; run < 2; ++run) {
    LOADED model;
    ASSERT_EQ(load(model, from), 0);
    ASSERT_EQ(addNormal(model, 0, 100, 20), 0);
    ASSERT_EQ(loadSizes(model, {2, 500}), 0);
    const MEASURES found = solve(model);
    double x[3];
    ASSERT_EQ(QSgetPrimalSolution(model, x), 0);
    EXPECT_NEAR(found.expected, 420.2, 0.5);
    EXPECT_NEAR(x[2], 100, 1);
    if (run == 0) first = found;
    EXPECT_EQ(found.expected, first.expected);
  }
}

namespace {

// Chance constraints need a single stage.
void loadChance(LOADED& model, const SMALLMODEL& core, int parameters) {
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
    EXPECT_NEAR(by, std::max(0.0, demand - found.expected), 1e-6);
    failed += fails;
  }
  EXPECT_EQ(failed, 10);
}

// The best point of each choice of scenarios that must hold tells what is right.
TEST(Stochastic, ChanceConstraintsAreRightOverRandomCoefficients) {
  constexpr int MODELS = 30, SCENARIOS = 6, COLUMNS = 3, ROWS = 2, PARAMETERS = ROWS * (COLUMNS + 1);
  std::mt19937 random(1);
  for (int run = 0; run < MODELS; ++run) {
    SCOPED_TRACE(run);
    const double probability = (1 + random() % 6) / 6.0;
    std::vector<std::vector<double>> table;
    for (int s = 0; s < SCENARIOS; ++s) {
      table.push_back({1.0 / SCENARIOS});
      for (int r = 0; r < PARAMETERS; ++r)
        table[s].push_back(r < ROWS ? 20 + random() % 80 : random() % 10 - 1.0);
    }
    auto rowOf = [&](int row, auto value) {
      FORMULA sum = -value(row);
      for (int j = 0; j < COLUMNS; ++j) sum = sum + value(ROWS + row * COLUMNS + j) * column(j);
      return RELATION{'G', sum};
    };
    SMALLMODEL core{1, "CCC", {0, 0, 0}, {ANY, ANY, ANY}, 5 * column(0) + 6 * column(1) + 7 * column(2), {}};
    double right = INFINITY;
    for (int holds = 0; holds < 1 << SCENARIOS; ++holds) {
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
      if (status == STATUS_OPTIMAL) right = std::min(right, objective);
    }
    for (int i = 0; i < ROWS; ++i) core.rows.push_back(rowOf(i, parameter));
    LOADED model;
    loadChance(model, core, PARAMETERS);
    std::vector<int> all(PARAMETERS);
    std::iota(all.begin(), all.end(), 0);
    ASSERT_EQ(addTable(model, 0, all, table), 0);
    ASSERT_EQ(QSaddChanceConstraint(model, 'G', ROWS, all.data(), probability, 0), 0);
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

TEST(Stochastic, TellsWhyThereIsNoAnswer) {
  // One column of stage 0, and a parameter that takes two values.
  struct CASE {
    const char* name;
    FORMULA objective;
    RELATION row;
    double low, high;
    int status, infeasible;
  };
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
    QSgetInfo(model, ITEM_INFEASIBLESCENARIO, &scenario);
    EXPECT_EQ(scenario, one.infeasible);
    if (one.status == STATUS_UNBOUNDED) {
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

int watch(int model, int location, void* user) {
  WATCH& watch = *static_cast<WATCH*>(user);
  watch.locations.push_back(location);
  if (location == 18) QSgetInfo(model, ITEM_COLUMNS, &watch.equivalentColumns);
  return location == watch.stopAt ? -1 : 0;
}

} // namespace

TEST(Stochastic, CallbacksAndLimitsHoldForAllOfTheWork) {
  LOADED model;
  loadNewspapers(model);
  WATCH seen;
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
  seen.stopAt = -1;
  EXPECT_EQ(QSsetModelStocIntParameter(model, PAR_STOCITERLIMIT, 0), 0);
  EXPECT_EQ(QSsolveSP(model, &status), ERR_ITERLIMIT);

  // A limit that is reached behind the solution leaves the solution, without measures.
  int iterations;
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_PRESOLVE, 0), 0); // it solves scenarios without iterations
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
