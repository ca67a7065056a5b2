// Stochastic models for tests, some of them published, and what a solve answers.
#pragma once

#include "platform/numerics/distributions.h"
#include "tests/persa/small_model.h"

#include <gtest/gtest.h>

// A model with random parameters: their stages, and the stages that columns are given (-1: none).
struct STOCHASTICMODEL {
  SMALLMODEL core;
  int stages;
  // One entry per column and one per parameter, in the order of their numbers. Stages count from
  // 0, so with two stages the later one is 1.
  std::vector<int> columnStage, parameterStage;
};

inline int load(LOADED& model, const STOCHASTICMODEL& from) {
  if (int error = model.load(from.core)) return error;
  if (int error = QSsetNumStages(model, from.stages)) return error;
  if (int error = QSloadVariableStages(model, from.columnStage.data())) return error;
  std::vector<int> stage = from.parameterStage;
  // No length goes with this list; a -1 follows its last entry. The copy is needed because from is
  // const.
  stage.push_back(-1);
  return QSloadStocParData(model, stage.data(), nullptr);
}

// Rows of a probability and a value for each parameter.
inline int addTable(int model, int stage, std::vector<int> parameter,
                    const std::vector<std::vector<double>>& rows) {
  // Each row repeats the parameter list, so begin serves parameters and values alike. With
  // parameters 0, 1, 2 and three rows, begin is 0, 3, 6 and all holds 0, 1, 2 three times, then
  // -1. A row must have one entry more than there are parameters, the probability in front; a
  // shorter one would shift the values of the rows after it.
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

inline int addNormal(int model, int parameter, double mean, double deviation) {
  const double values[] = {mean, deviation};
  return QSaddParamDistIndep(model, -1, -1, parameter, DIST_NORMAL, 2, values, 0);
}

inline int loadSizes(int model, std::vector<int> size) {
  size.push_back(-1);
  return QSloadSampleSizes(model, size.data());
}

inline const double ANY = 1e30;

// How many papers to print before the demand is known: columns SOLD, SCRAP, COPIES.
inline const STOCHASTICMODEL NEWSPAPERS{{-1,
                                         "CCC",
                                         {0, 0, 0},
                                         {ANY, ANY, ANY},
                                         10 * column(0) + column(1) - 6 * column(2),
                                         {column(0) <= parameter(0), column(0) + column(1) == column(2)}},
                                        2,
                                        {-1, -1, 0},
                                        {1}};

// Two orders, each decided before one of two demands is known: M1, M2, S2, S3, R2, R3.
inline const STOCHASTICMODEL THREESTAGES{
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

inline void loadNewspapers(LOADED& model) {
  ASSERT_EQ(load(model, NEWSPAPERS), 0);
  // The mean demand is 67. Printing 60 is best: on average 58 are sold and 2 scrapped, which earns
  // 10 * 58 + 2 - 6 * 60 = 222.
  ASSERT_EQ(addTable(model, 1, {0}, {{0.2, 50}, {0.3, 60}, {0.3, 70}, {0.2, 90}}), 0);
  // Demand already has a table of its outcomes, so asking for samples must be refused.
  ASSERT_EQ(loadSizes(model, {2, 2}), persa::ERR_NOSAMPLING);
}

inline void loadFarmer(LOADED& model) {
  // Birge and Louveaux: land for wheat, corn and beet; sold and bought; yields.
  enum { W, C, B, SW, SC, SB, EXTRA, BW, BC, COLUMNS };
  auto x = [](int j) { return column(j); };
  // Buying costs more than selling brings, so trading wheat or corn back and forth gains nothing.
  // Beet over the limit of 6000 goes to EXTRA at 10 instead of 36.
  const FORMULA income = 170 * x(SW) + 150 * x(SC) + 36 * x(SB) + 10 * x(EXTRA) - 238 * x(BW) - 210 * x(BC);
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
  // One row is one kind of year: all three yields move together, 20 percent above or below the
  // middle row, as in 2.5 * 1.2 = 3. Separate tables would give 27 combinations instead of three.
  ASSERT_EQ(addTable(model, 1, {0, 1, 2}, {{third, 3, 3.6, 24}, {third, 2.5, 3, 20}, {third, 2, 2.4, 16}}),
            0);
}

inline void loadThreeStages(LOADED& model) {
  ASSERT_EQ(load(model, THREESTAGES), 0);
  // Separate tables for the two stages make four pairs of demands, each with probability 0.5 * 0.5
  // = 0.25.
  ASSERT_EQ(addTable(model, 1, {0}, {{0.5, 40}, {0.5, 80}}), 0);
  ASSERT_EQ(addTable(model, 2, {1}, {{0.5, 50}, {0.5, 90}}), 0);
}

// perfect is the gap between expected and waitAndSee, uncertainty the gap between mean and
// expected. For the newspapers, knowing the demand would earn 4 * 67 = 268, which is 46 more than
// 222; printing the mean of 67 earns 218.5, which is 3.5 less.
struct MEASURES {
  double expected, waitAndSee, perfect, mean, uncertainty;
};

inline MEASURES solve(int model) {
  int status = 0;
  EXPECT_EQ(QSsolveSP(model, &status), 0);
  EXPECT_EQ(status, persa::STATUS_OPTIMAL);
  // Set to zero first, since EXPECT lets the run go on after a failure; ASSERT would not compile
  // in a function that returns a value.
  MEASURES all{};
  for (auto [item, value] :
       {std::pair{persa::ITEM_EV, &all.expected}, std::pair{persa::ITEM_WS, &all.waitAndSee},
        std::pair{persa::ITEM_EVPI, &all.perfect}, std::pair{persa::ITEM_EM, &all.mean},
        std::pair{persa::ITEM_EVMU, &all.uncertainty}})
    EXPECT_EQ(QSgetStocInfo(model, item, 0, value), 0);
  return all;
}

inline void expectMeasures(const MEASURES& expected, const MEASURES& found, double tolerance) {
  EXPECT_NEAR(expected.expected, found.expected, tolerance);
  EXPECT_NEAR(expected.waitAndSee, found.waitAndSee, tolerance);
  EXPECT_NEAR(expected.perfect, found.perfect, tolerance);
  EXPECT_NEAR(expected.mean, found.mean, tolerance);
  EXPECT_NEAR(expected.uncertainty, found.uncertainty, tolerance);
}
