/*
 * Checks the sampler and histogram calls directly, without a model. A sampler lives in an
 * environment and needs its parameters before it can be evaluated. A histogram is asked for twice,
 * first for the number of bins and then for their contents.
 */
#include "platform/persa/persa9.h"

#include <gtest/gtest.h>

#include <vector>

using namespace persa;

TEST(Samplers, EvaluateADistribution) {
  int error, environment = QScreateEnvProdCode(0, &error);
  int sampler = QSsampCreate(environment, 811, &error);
  ASSERT_EQ(error, 0);
  double value = 0;
  EXPECT_EQ(QSsampEvalDistr(sampler, 2, 3, &value), ERR_VALUE) << "parameters are missing";
  const double parameters[] = {3, 2, 0.5}; // the third is surplus
  // A parameter beyond those that the distribution uses is accepted and changes nothing.
  for (int i = 0; i < 3; ++i) EXPECT_EQ(QSsampSetDistrParam(sampler, i, parameters[i]), 0);
  EXPECT_EQ(QSsampEvalDistr(sampler, 2, 3, &value), 0);
  EXPECT_DOUBLE_EQ(value, 0.5);
  EXPECT_EQ(QSsampEvalDistr(sampler, 3, 1.5, &value), ERR_VALUE);
  EXPECT_EQ(QSsampDelete(&sampler), 0);
  // Deleting takes the address of the handle and sets it to 0.
  EXPECT_EQ(sampler, 0);
  EXPECT_EQ(QSsampCreate(environment, 999, &error), 0);
  EXPECT_EQ(error, ERR_VALUE);
  EXPECT_EQ(QSdeleteEnv(&environment), 0);
}

TEST(Histogram, CountsInBinsOfItsOwnChoiceOrTheCallers) {
  const std::vector<double> values{1, 2, 2, 3, 4, 5, 7, 9};
  int bins = 0;
  // `bins` goes in and out: at 0 the call chooses a number, which then serves the next call.
  // Limits of 0 and 0 leave the range to the values.
  auto histogram = [&](double low, double high, int* frequency, double* cumulative, double* upper) {
    return QSgetHistogram(0, int(values.size()), values.data(), nullptr, low, high, &bins, frequency, nullptr,
                          cumulative, nullptr, nullptr, upper);
  };
  ASSERT_EQ(histogram(0, 0, nullptr, nullptr, nullptr), 0);
  ASSERT_EQ(bins, 4);
  int frequency[4];
  double cumulative[4], upper[4];
  ASSERT_EQ(histogram(0, 0, frequency, cumulative, upper), 0);
  // From 1 to 9 the bins are 2 wide: 1, 2, 2 | 3, 4 | 5 | 7, 9. The last one includes its upper
  // border.
  EXPECT_EQ(std::vector(frequency, frequency + 4), (std::vector{3, 2, 1, 2}));
  EXPECT_EQ(cumulative[3], 1);
  EXPECT_EQ(upper[3], 9);
  bins = 2;
  ASSERT_EQ(histogram(2, 4, frequency, cumulative, upper), 0);
  // Values outside 2 to 4 are not counted.
  EXPECT_EQ(std::vector(frequency, frequency + 2), (std::vector{2, 2}));
}

TEST(Histogram, HoldsValuesOnTheBordersOfItsBinsAndOfAnySize) {
  const struct {
    std::vector<double> values;
    int bins;
    std::vector<int> frequency; // none: refused
  } cases[] = {
      {{0.2, 0.3, 0.4, 0.5}, 3, {1, 1, 2}},
      {{0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9, 1}, 9, {1, 1, 1, 1, 1, 1, 1, 1, 2}},
      {{-0.3, -0.2, -0.1, 0}, 3, {1, 1, 2}},
      {{0, 0.2999999, 0.3, 0.6, 0.9}, 3, {2, 1, 2}},
      {{5, 5}, 2, {0, 2}},
      {{1e30, 1e30}, 2, {0, 2}},
      {{-1e16}, 1, {1}},
      {{0, 5e-324}, 2, {}},
      {{-1e308, 1e308}, 2, {}},
  };
  // In doubles 0.3 - 0.2 is a little less than 0.1, yet 0.3 belongs to the second bin, while
  // 0.2999999 must stay below a border at 0.3. Equal values all fall into the last bin. The
  // refused ranges are one too small to halve and one whose width overflows.
  for (const auto& c : cases) {
    int bins = c.bins;
    std::vector<int> frequency(bins);
    const int error = QSgetHistogram(0, int(c.values.size()), c.values.data(), nullptr, 0, 0, &bins,
                                     frequency.data(), nullptr, nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(error, c.frequency.empty() ? int{ERR_VALUE} : 0) << c.values[0];
    if (error != 0) frequency.clear();
    EXPECT_EQ(frequency, c.frequency) << c.values[0];
  }
}
