/*
 * Checks what prepare makes of raw data before a chart is built from it. It applies the bounds,
 * refuses what fits no chart, finds the members that series share and counts the bins of a
 * histogram. The tests hand it small data and compare the values, labels, categories and
 * frequencies in the result, or the message it returns. One test goes on to build, to see that the
 * bins arrive in the chart.
 */
#include <gtest/gtest.h>

#include "tests/charts/samples.h"

namespace {

using Values = std::vector<double>;
using Texts = std::vector<std::string>;

TEST(Preparation, LeavesOutWhatTheBoundsExclude) {
  // The first object is what the bounds look at. Only 1.5 lies between 1 and 2, so the second
  // position stays, and the other series keeps its 20 there, not for its own value.
  ChartData bars = sample(BAR, {{0.5, 1.5, 2.5}, {10, 20, 30}}), ready;
  setlabels(bars, {"X( A)", "X( B)", "X( C)", "Y( A)", "Y( B)", "Y( C)"}, true);
  bars.low = 1;
  bars.high = 2;
  EXPECT_EQ(prepare(bars, ready), CHART_FINE);
  EXPECT_EQ(ready.values, (Values{1.5, 20}));
  EXPECT_EQ(ready.categories, Texts{"B"});

  // Three labels for three positions, not six for the values. They come back as labels, where the
  // six above gave categories.
  setlabels(bars, {"A", "B", "C"}, false); // of the positions
  EXPECT_EQ(prepare(bars, ready), CHART_FINE);
  EXPECT_EQ(ready.labels, Texts{"B"});
  // Lies between 1.5 and 2.5, so no position is left.
  bars.low = 2.1;
  bars.high = 2.2;
  EXPECT_EQ(prepare(bars, ready), CHART_NONEWITHIN);

  // A zero has no slice and is left out without any bounds. Its label has to go with it, or ROPE
  // would be called STOVE.
  ChartData pie = sample(PIE, {{3, 0, 2}});
  setlabels(pie, {"TENT", "STOVE", "ROPE"}, false);
  EXPECT_EQ(prepare(pie, ready), CHART_FINE);
  EXPECT_EQ(ready.values, (Values{3, 2}));
  EXPECT_EQ(ready.labels, (Texts{"TENT", "ROPE"}));

  pie = sample(PIE, {{3, -1, 2}});
  // Without this bound a negative value is refused. The bounds therefore have to be applied before
  // the values are judged.
  pie.low = 0; // without the value that has no share
  EXPECT_EQ(prepare(pie, ready), CHART_FINE);
  EXPECT_EQ(ready.values, (Values{3, 2}));

  ChartData points = sample(SCATTER, {{1, 5, 2}, {7, 8, 9}}, 2);
  // Judged by x alone: the point (5,8) goes as a whole.
  points.high = 3;
  EXPECT_EQ(prepare(points, ready), CHART_FINE);
  EXPECT_EQ(ready.values, (Values{1, 2, 7, 9}));
}

TEST(Preparation, RefusesWhatFitsNoChart) {
  // A low of 0 sets a bound and minus infinity sets none. Series of 4 and 5 values are fine by
  // themselves, but a bound picks positions for all series at once, so then the lengths must
  // agree. The arc to node 3 is refused because there are only two nodes.
  const struct {
    ChartData data;
    double low;
    int message;
  } cases[] = {
      {sample(BAR, {{1, 2, 3, 4}, {1, 2, 3, 4, 5}}), 0, CHART_LENGTHS},
      {sample(BAR, {{1, 2, 3, 4}, {1, 2, 3, 4, 5}}), -INFINITY, CHART_FINE},
      {sample(CURVE, {{1, 2}, {3, 4}}, 2), 0, CHART_NOBOUNDS},
      {sample(SCATTER, {{1, 2, 3, 4, 5}}), 0, CHART_INCONSISTENT},
      {sample(HISTO, {{1, 2}, {3, 4}}), -INFINITY, CHART_INCONSISTENT},
      {sample(PIE, {{1, -2}}), -INFINITY, CHART_BADVALUE},
      {sample(PIE, {{0, 0}}), -INFINITY, CHART_UNFORMATTED},
      {sample(NETNODE, {{0, 1}, {0, 1}, {1}, {3}}, 4), -INFINITY, CHART_BADVALUE},
      {sample(NETNODE, {{0, 1}, {0, 1}, {1}}, 3), -INFINITY, CHART_INCONSISTENT},
      {sample(LINE, {{NAN, 1e307}}), -INFINITY, CHART_NOVALUES},
      {ChartData(), -INFINITY, CHART_NOVALUES},
  };
  for (const auto& c : cases) {
    ChartData data = c.data, ready;
    data.low = c.low;
    EXPECT_EQ(prepare(data, ready), c.message) << CHARTKINDS[data.type].word;
    // The result is used again as the first try left it. Nothing in it may change the answer.
    EXPECT_EQ(prepare(data, ready), c.message) << "at the second try";
  }
}

TEST(Preparation, FindsWhatSeriesHaveInCommon) {
  ChartData data = sample(BAR, {{1, 2}, {3, 4}}), ready;
  setlabels(data, {"COST( A)", "COST( B)", "PRICE( A)", "PRICE( B)"}, true);
  EXPECT_EQ(prepare(data, ready), CHART_FINE);
  EXPECT_EQ(ready.categories, (Texts{"A", "B"}));
  // The members must agree at each position. B against E is enough to give up the categories
  // altogether.
  setlabels(data, {"COST( A)", "COST( B)", "PRICE( A)", "PRICE( E)"}, true);
  EXPECT_EQ(prepare(data, ready), CHART_FINE);
  EXPECT_TRUE(ready.categories.empty());
  setlabels(data, {"COST( A)", "PRICE( A)", "COST( A)", "PRICE( A)"}, true); // two attributes in each series
  EXPECT_EQ(prepare(data, ready), CHART_FINE);
  EXPECT_TRUE(ready.categories.empty());
  // A member with several indices keeps its brackets and loses the blanks.
  setlabels(data, {"X( A, C)", "X( B, C)", "Y( A, C)", "Y( B, C)"}, true);
  EXPECT_EQ(prepare(data, ready), CHART_FINE);
  EXPECT_EQ(ready.categories, (Texts{"(A,C)", "(B,C)"}));

  // The empty series owns none of the labels, so both belong to the second, which names the
  // categories alone.
  data = sample(BAR, {{}, {1, 2}}); // nothing is known of the first
  setlabels(data, {"X( A)", "X( B)"}, true);
  EXPECT_EQ(prepare(data, ready), CHART_FINE);
  EXPECT_EQ(ready.categories, (Texts{"A", "B"}));
}

TEST(Preparation, CountsBins) {
  ChartData data = sample(HISTO, {{0, 0, 0, 1, 1, 2, 3, 8}}), ready;
  EXPECT_EQ(prepare(data, ready), CHART_FINE);
  // Four bins of width 2 from 0 to 8. A value on a border belongs to the bin above it, so 2 counts
  // in the second. Only the last bin includes its upper end, or the 8 would be lost.
  EXPECT_EQ(ready.frequencies, (std::vector<int>{5, 2, 0, 1}));
  EXPECT_EQ(ready.labels, (Texts{"[0, 2)", "[2, 4)", "[4, 6)", "[6, 8]"}));
  chartkit::Chart chart;
  EXPECT_EQ(build(ready, 800, 560, 96, chart), CHART_FINE);
  // The running share in percent: 5 of 8 is 62.5, 7 of 8 is 87.5, and the empty bin adds nothing.
  EXPECT_EQ(chart.layers[0].y, (Values{62.5, 87.5, 87.5, 100}));
  EXPECT_DOUBLE_EQ(chart.y.high, 6);
  EXPECT_EQ(chart.x.title + chart.y.title, "Bin RangesFrequency");
}

TEST(Preparation, MakesEqualBinsFromTheLeastToTheGreatestValue) {
  const struct {
    Values values;
    // Zero leaves the number of bins to prepare, which takes 3 for four values and 4 for five.
    // Equal values get one bin around them, 4.5 to 5.5 for the fives.
    int bins;
    const char* labels;
  } cases[] = {
      {{0.2, 0.3, 0.4, 0.5}, 0, "[0.2, 0.3) [0.3, 0.4) [0.4, 0.5] "},
      {{-11.7, 3, 4, 5.5, 14.2}, 0, "[-11.7, -5.225) [-5.225, 1.25) [1.25, 7.725) [7.725, 14.2] "},
      {{123456, 123461}, 0, "[123456, 123458.5) [123458.5, 123461] "},
      {{1, 100}, 3, "[1, 34) [34, 67) [67, 100] "},
      {{3, 1200000, 2000000}, // the third bin ends at 1200001.2
       5,
       "[3, 400002) [400002, 800002) [800002, 1200001) [1200001, 1600001) [1600001, 2000000] "},
      {{1, 2, 8}, 7, "[1, 2) [2, 3) [3, 4) [4, 5) [5, 6) [6, 7) [7, 8] "},
      {{0, 0.7, 1}, 3, "[0, 0.3333) [0.3333, 0.6667) [0.6667, 1] "},
      {{5, 5, 5}, 0, "[4.5, 5.5] "},
      {{1e30, 1e30}, 0, "[9.99e+29, 1.001e+30] "},
  };
  for (const auto& c : cases) {
    ChartData data = sample(HISTO, {c.values}), ready;
    data.bins = c.bins;
    ASSERT_EQ(prepare(data, ready), CHART_FINE);
    std::string labels;
    for (const std::string& label : ready.labels) labels += label + ' ';
    EXPECT_EQ(labels, c.labels);
    // Each value has to land in exactly one bin, even where rounding moves a border such as 0.3 or
    // 0.4 beside the value that lies on it.
    int sum = 0;
    for (int frequency : ready.frequencies) sum += frequency;
    EXPECT_EQ(sum, int(c.values.size())) << c.labels;
  }
}

} // namespace
