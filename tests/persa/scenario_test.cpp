/*
 * Checks how stages, random parameters and scenarios come out of a stochastic model. A test loads
 * a small model with the stage of each parameter, gives the parameters tables or normal
 * distributions, sets options and correlations, and then calls loadSizes, after which outcomesOf
 * reads the scenarios back. That order matters: a parameter needs its distribution before sizes
 * are loaded. Sizes are listed by stage, starting with stage 0. Refused calls belong to the
 * sequence too, because later steps of the same test count on their having left nothing behind.
 */
#include "tests/persa/stochastic_models.h"

#include <cmath>

using namespace persa;

namespace {

// Both lists run by scenario: value[s] has one number for each parameter, and probability[s]
// belongs to it.
struct OUTCOMES {
  std::vector<std::vector<double>> value; // of each scenario
  std::vector<double> probability;
};

// `parameters` must be the number of parameters in the model, as it sizes the buffer of each
// scenario. The checks are EXPECT_EQ because the fatal ASSERT macros cannot stand in a function
// that returns a value.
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

} // namespace

TEST(Stochastic, StagesFollowFromRandomRows) {
  // `columns` and `rows` are the stages expected after loading.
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
  // In the chain, parameter 0 of stage 1 stands in row 2. That puts column 2 in stage 1, then row
  // 1 through column 2, column 1, row 0 and column 0, so the stage travels against the order of
  // the rows and one pass from top to bottom would not find it. Column 4 was given stage 2 and
  // takes row 3 and column 3 along. Row 4 and column 5 touch nothing random and stay in stage 0.
  for (const CASE& one : {CASE{"newspapers", NEWSPAPERS, {1, 1, 0}, {1, 1}},
                          CASE{"three stages", THREESTAGES, {0, 1, 1, 2, 1, 2}, {1, 2}},
                          CASE{"chain", chain, {1, 1, 1, 2, 2, 0}, {1, 1, 1, 2, 0}}}) {
    SCOPED_TRACE(one.name);
    LOADED model;
    ASSERT_EQ(load(model, one.model), 0);
    // The buffers take their length from the expected lists, so a case must name a stage for every
    // column and row of its model.
    std::vector<int> columns(one.columns.size()), rows(one.rows.size());
    EXPECT_EQ(QSgetVariableStages(model, columns.data()), 0);
    EXPECT_EQ(QSgetConstraintStages(model, rows.data()), 0);
    EXPECT_EQ(columns, one.columns);
    EXPECT_EQ(rows, one.rows);
  }
  LOADED model;
  STOCHASTICMODEL idle = NEWSPAPERS; // nothing is decided in the middle
  // With the only parameter moved to stage 2, what depends on it moves along, and stage 1 is left
  // without a column.
  idle.stages = 3;
  idle.parameterStage = {2};
  EXPECT_EQ(load(model, idle), ERR_STAGEEMPTY);
}

TEST(Stochastic, RowsKeepTheirRandomParameters) {
  LOADED model;
  // Whatever number stands for the parameter while it has no value, this row must load.
  SMALLMODEL core{1, "C", {0}, {ANY}, column(0), {column(0) >= call(SC_LN, {parameter(0) - 5})}};
  ASSERT_EQ(model.load(core), 0);
  // Entry 0 is for the objective and entry 1 for the only row.
  int words, numbers, begin[2], length[2];
  ASSERT_EQ(QSgetInfo(model, ITEM_WORDS, &words), 0);
  ASSERT_EQ(QSgetInfo(model, ITEM_NUMBERS, &numbers), 0);
  std::vector<int> code(words);
  std::vector<double> number(numbers);
  ASSERT_EQ(QSgetInstruct(model, nullptr, nullptr, nullptr, words, numbers, nullptr, code.data(),
                          number.data(), begin, length, nullptr, nullptr),
            0);
  const std::vector<int> row(code.begin() + begin[1], code.begin() + begin[1] + length[1]);
  // The row is kept as left side minus right side, in postfix order. Where the 5 lies in the table
  // of numbers is left open: row[5] is compared with itself here and looked up in the next check.
  EXPECT_EQ(row,
            (std::vector<int>{SC_PUSHVAR, 0, SC_PUSHRNDV, 0, SC_PUSHNUM, row[5], SC_MINUS, SC_LN, SC_MINUS}));
  EXPECT_EQ(number[row[5]], 5);
}

TEST(Stochastic, TablesGiveEveryOutcome) {
  LOADED model;
  ASSERT_EQ(load(model, THREESTAGES), 0);
  // Each entry of a table is a probability followed by the values of the listed parameters.
  EXPECT_EQ(addTable(model, 1, {0}, {{0.25, 40}, {0.75, 80}}), 0);
  EXPECT_EQ(addTable(model, 2, {1}, {{0.5, 50}, {0.5, 90}}), 0);
  // Two tables of two outcomes make 4 scenarios without any sampling. The status says so, yet the
  // scenarios are there: the first has probability 0.25 * 0.5 = 0.125, and the later stage changes
  // fastest.
  EXPECT_EQ(loadSizes(model, {2, 2, 2}), ERR_NOSAMPLING);
  OUTCOMES found = outcomesOf(model, 2);
  EXPECT_EQ(found.value, (std::vector<std::vector<double>>{{40, 50}, {40, 90}, {80, 50}, {80, 90}}));
  EXPECT_EQ(found.probability, (std::vector<double>{0.125, 0.125, 0.375, 0.375}));

  // Too many for the limit: both are sampled.
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_MAXSCENARIOS, 3), 0);
  EXPECT_EQ(loadSizes(model, {1, 1, 1}), 0);
  EXPECT_EQ(outcomesOf(model, 2).probability, std::vector<double>{1});

  // Stages without a size of their own share what is allowed, the first gets more.
  EXPECT_EQ(loadSizes(model, {2, 2, 2}), 0);
  // Four scenarios exceed the limit of 3, so stage 1 keeps both outcomes and stage 2 gets a single
  // sample: 2 * 1 = 2. What that sample is depends on the draw, so only parameter 0 is compared.
  OUTCOMES shared = outcomesOf(model, 2);
  ASSERT_EQ(shared.value.size(), 2);
  EXPECT_EQ(shared.value[0][0], 40);
  EXPECT_EQ(shared.value[1][0], 80);
  EXPECT_EQ(shared.probability, (std::vector<double>{0.25, 0.75}));

  // A size is meant for the tables of its stage alone.
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_MAXSCENARIOS, -1), 0);
  // Stage 1 is cut to one sample while stage 2, with size 0, keeps its whole table: 1 * 2
  // scenarios.
  EXPECT_EQ(loadSizes(model, {0, 1, 0}), 0);
  EXPECT_EQ(outcomesOf(model, 2).probability.size(), 2);

  // On demand all are sampled that have more outcomes.
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_SAMPLECONTINUOUS, 0), 0);
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_SAMPLESIZE, 1), 0);
  EXPECT_EQ(loadSizes(model, {1, 1, 1}), 0);
  EXPECT_EQ(outcomesOf(model, 2).probability.size(), 1);
  // Five samples are more than the two outcomes of stage 1, so its table stays whole. Stage 2 has
  // no size of its own and falls back to PAR_SAMPLESIZE: 2 * 1 scenarios.
  EXPECT_EQ(loadSizes(model, {0, 5, 0}), 0);
  EXPECT_EQ(outcomesOf(model, 2).probability.size(), 2);
}

TEST(Stochastic, SamplesFollowTheirDistributionAndSeed) {
  STOCHASTICMODEL from = NEWSPAPERS;
  from.core.rows.push_back(column(1) >= parameter(1) - parameter(2));
  from.parameterStage = {1, 1, 1};
  const int size = 2000;
  // Each call loads a model of its own, so that two results can differ only through the arguments.
  // The correlation ties parameters 0 and 1; parameter 2 stays independent.
  auto sample = [&](int seed, int threads, int kind, double correlation) {
    LOADED model;
    EXPECT_EQ(load(model, from), 0);
    EXPECT_EQ(addNormal(model, 0, 100, 20), 0);
    EXPECT_EQ(addNormal(model, 1, 5, 1), 0);
    EXPECT_EQ(addTable(model, 1, {2}, {{0.25, 0}, {0.75, 1}}), 0);
    const int first = 0, second = 1;
    EXPECT_EQ(QSloadCorrelationMatrix(model, 3, kind, 1, &first, &second, &correlation), 0);
    EXPECT_EQ(QSsetModelIntParameter(model, PAR_SAMPLESEED, seed), 0);
    EXPECT_EQ(QSsetModelIntParameter(model, PAR_THREADS, threads), 0);
    EXPECT_EQ(loadSizes(model, {2, size}), 0);
    return outcomesOf(model, 3);
  };
  const OUTCOMES found = sample(7, 1, CORRELATION_PEARSON, 0.6);
  ASSERT_EQ(found.value.size(), 2 * size); // the table gives both of its outcomes
  // Sums weighted by probability: the variance is the mean square less the squared mean, and
  // `product` is the covariance around the true means 100 and 5.
  double mean[3] = {}, square[3] = {}, product = 0;
  for (size_t s = 0; s < found.value.size(); ++s) {
    const std::vector<double>& value = found.value[s];
    for (int r = 0; r < 3; ++r) {
      mean[r] += found.probability[s] * value[r];
      square[r] += found.probability[s] * value[r] * value[r];
    }
    product += found.probability[s] * (value[0] - 100) * (value[1] - 5);
  }
  // Independent draws would not do: the error of their mean would be about 20 / sqrt(2000) = 0.45.
  // The tolerance of 0.1 asks for samples spread evenly over the distribution.
  EXPECT_NEAR(mean[0], 100, 0.1);
  EXPECT_NEAR(std::sqrt(square[0] - mean[0] * mean[0]), 20, 0.2);
  EXPECT_NEAR(product / 20, 0.6, 0.01);
  EXPECT_NEAR(mean[2], 0.75, 1e-12);

  // The number of threads must not change the samples, but the seed must.
  EXPECT_EQ(found.value, sample(7, 4, CORRELATION_PEARSON, 0.6).value);
  EXPECT_NE(found.value, sample(8, 1, CORRELATION_PEARSON, 0.6).value);

  // Kendall's correlation: pairs in the same order less those in the other one.
  const OUTCOMES ranked = sample(7, 1, CORRELATION_KENDALL, -0.5);
  double order = 0, pairs = 0;
  for (int a = 0; a < size; ++a)
    for (int b = 0; b < a; ++b, ++pairs) {
      const std::vector<double>&first = ranked.value[a], &second = ranked.value[b];
      // At -0.5 a quarter of the pairs agree in order and three quarters do not: 0.25 - 0.75.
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
  // The probabilities add up to 0.9 only. Parameter 0 must still be free afterwards, as it gets
  // its distribution below.
  EXPECT_EQ(addTable(model, 1, {0}, {{0.5, 40}, {0.4, 80}}), ERR_VALUE);
  EXPECT_EQ(addTable(model, 1, {0, 1}, {{1, 40, 50}}), ERR_VALUE); // of two stages
  EXPECT_EQ(addNormal(model, 0, 100, -1), ERR_VALUE);
  EXPECT_EQ(addNormal(model, 3, 100, 1), ERR_INDEX);
  // A deviation of 0 is accepted, and from then on the parameter is taken, so a second
  // distribution is refused.
  EXPECT_EQ(addNormal(model, 0, 100, 0), 0);
  EXPECT_EQ(addNormal(model, 0, 100, 1), ERR_VALUE);
  EXPECT_EQ(addNormal(model, 1, 100, 1), 0);
  EXPECT_EQ(loadSizes(model, {2, 2, 2}), ERR_VALUE); // one has no distribution
  EXPECT_EQ(addNormal(model, 2, 100, 1), 0);
  // The first pair lies within stage 1. The second joins parameter 0 of stage 1 to parameter 1 of
  // stage 2, which is refused; passing a count of 1 leaves it out.
  const int first[] = {0, 0}, second[] = {2, 1};
  const double value[] = {0.5, 0.5};
  EXPECT_EQ(QSloadCorrelationMatrix(model, 3, CORRELATION_PEARSON, 2, first, second, value), ERR_CORRELATION);
  EXPECT_EQ(QSloadCorrelationMatrix(model, 3, CORRELATION_PEARSON, 1, first, second, value), 0);
  // Two samples are too few for the two correlated parameters of stage 1; the last call shows that
  // three are enough.
  EXPECT_EQ(loadSizes(model, {2, 2, 2}), ERR_FEWSAMPLES);
  // These sizes ask for 4e18 scenarios, which must end in an error and not in an overflow.
  EXPECT_EQ(loadSizes(model, {2, 2000000000, 2000000000}), ERR_MEMORY);
  EXPECT_EQ(loadSizes(model, {2, 3, 2}), 0);
}
