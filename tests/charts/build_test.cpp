/*
 * Checks how chart data becomes a laid out chart and then a painted one. Most tests send small
 * hand-made data through prepare and build by way of chartOf, then look at the numbers in the
 * chart or paint it on an image and examine pixels, tips or recorded texts. Others call the parts
 * below that directly: the choice of scales, the colours and the surface through scattered points.
 * Painting needs fonts, so the tests rely on a Qt application that exists before they run.
 */
#include <gtest/gtest.h>

#include <random>

#include "platform/chartkit/axes.h"
#include "platform/chartkit/scattered.h"
#include "platform/chartkit/themes.h"
#include "tests/charts/samples.h"
#include "tests/charts/texts.h"

using chartkit::Box;
using chartkit::Chart;

namespace {

// Goes through both steps, since build wants what prepare has made ready. The checks are EXPECT
// and not ASSERT because ASSERT returns without a value, which a function that returns a chart
// can't do. After a failure the chart therefore still comes back, and the caller's own checks may
// fail as well.
Chart chartOf(const ChartData& data, int width, int height) {
  ChartData ready;
  Chart chart;
  EXPECT_EQ(prepare(data, ready), CHART_FINE);
  EXPECT_EQ(build(ready, width, height, 96, chart), CHART_FINE);
  return chart;
}

// Compares the four numbers as one vector, so that a failure prints the whole box and not just the
// first side that differs.
void expectBox(const Box& box, int left, int top, int width, int height) {
  EXPECT_EQ((std::vector<int>{box.left, box.top, box.width, box.height}),
            (std::vector<int>{left, top, width, height}));
}

TEST(Layout, OfEachKind) {
  // Three objects make one series here: the x, the y and the z values. The points are (0,0) with
  // height 1, (1,0) with height 2 and (0,1) with height 3.
  const ChartData triples = sample(CONTOUR, {{0, 1, 0}, {0, 0, 1}, {1, 2, 3}}, 3);
  Chart contour = chartOf(triples, 800, 560);
  // The plot ends at 70 + 588 = 658, so the colour bar at 682 begins 24 to the right of it.
  expectBox(contour.plot, 70, 70, 588, 420);
  EXPECT_EQ(contour.colourbar.left, 682);

  Chart pie = chartOf(sample(PIE, {{1, 2}}), 600, 400);
  // Written as centre minus radius: the circle has the radius 114 around the middle of the 600 x
  // 400 window.
  expectBox(pie.plot, 300 - 114, 200 - 114, 228, 228);
  EXPECT_EQ(pie.captiony, 360);

  Chart radar = chartOf(sample(RADAR, {{1, 2, 3}}), 600, 400);
  // The centre lies at 215, that is 15 below the middle of the window, and the radius is 138.
  expectBox(radar.plot, 300 - 138, 215 - 138, 276, 276);
  EXPECT_EQ(radar.legendx, 540);

  // Only the type changes. Contour and surface take the same three objects.
  ChartData heights = triples;
  heights.type = SURFACE;
  Chart surface = chartOf(heights, 800, 560);
  // The box is centred in the window: 235 + 330 / 2 = 400 and 175 + 210 / 2 = 280.
  expectBox(surface.plot, 235, 175, 330, 210);
  EXPECT_EQ(surface.depth, 210);

  // The window is too small for its margins. The box has to come out empty, not with a negative
  // width or height.
  Chart tiny = chartOf(sample(CURVE, {{0, 1}, {0, 1}}, 2), 90, 100);
  expectBox(tiny.plot, 70, 70, 0, 0);
}

TEST(Layout, Network) {
  // Two nodes at (0,0) and (9,18) and one arc from node 1 to node 2. Arcs count the nodes from 1.
  ChartData data = sample(NETNODE, {{0, 9}, {0, 18}, {1}, {2}}, 4);
  setlabels(data, {"P", "Q"}, true);
  Chart chart = chartOf(data, 800, 560);
  // Both ranges grow by an eighteenth at each end, so that nodes don't sit on the border: 9 / 18 =
  // 0.5 for x and 18 / 18 = 1 for y.
  EXPECT_DOUBLE_EQ(chart.x.low, -0.5);
  EXPECT_DOUBLE_EQ(chart.x.high, 9.5);
  EXPECT_DOUBLE_EQ(chart.y.low, -1);
  EXPECT_DOUBLE_EQ(chart.y.high, 19);
  EXPECT_EQ(chart.layers[0].symbol, 11);
  EXPECT_DOUBLE_EQ(chart.layers[1].gap, 7.5);
  EXPECT_EQ(chart.layers[0].texts, (std::vector<std::string>{"P", "Q"}));
}

TEST(Layout, Bubbles) {
  // One object may hold whole bubbles in a row, each as x, y and size: (1,2,1) and (3,4,2).
  ChartData data = sample(BUBBLE, {{1, 2, 1, 3, 4, 2}});
  data.legends = {"L"};
  Chart chart = chartOf(data, 400, 300);
  // The diameter, not the area, follows the size: half the size gives half of 61.8.
  EXPECT_NEAR(chart.layers[0].diameters[0], 30.9, 0.05);
  EXPECT_NEAR(chart.layers[0].diameters[1], 61.8, 0.05);
  QImage image(400, 300, QImage::Format_RGB32);
  QPainter painter(&image);
  std::vector<chartkit::Spot> spots = chartkit::paint(painter, chart);
  // This has to be an ASSERT, because the next check reads the second spot.
  ASSERT_EQ(spots.size(), 2U);
  EXPECT_EQ(spots[1].tip, "L = (1,2,1)"); // the small one lies in front
  // Neither size is above zero, so there is no greatest bubble to measure the others by. The chart
  // still has to build, with its one layer.
  EXPECT_EQ(chartOf(sample(BUBBLE, {{1, 2, 0, 3, 4, -1}}), 400, 300).layers.size(), 1U);
  // In proportion the bubble would be 61.8 * 0.01 / 2, about 0.3 pixels wide. The least diameter
  // is 8.
  EXPECT_EQ(chartOf(sample(BUBBLE, {{1, 2, 0.01, 3, 4, 2}}), 400, 300).layers[0].diameters[0],
            8); // not a speck
}

// The spots come out of painting, so the chart is painted just to get at the tips. The image is
// declared before the painter because a painter has to end before the image it paints on.
std::vector<std::string> tipsOf(const Chart& chart) {
  QImage image(chart.width, chart.height, QImage::Format_RGB32);
  QPainter painter(&image);
  std::vector<std::string> tips;
  for (const chartkit::Spot& spot : chartkit::paint(painter, chart)) tips.push_back(spot.tip);
  return tips;
}

TEST(Tips, NameSeriesAndMember) {
  // The member comes from the brackets in the label, without its blanks, and a name that stands in
  // both legend and label is not said twice. If one of the two is empty the other stands alone,
  // and without either the value is the whole tip.
  const struct {
    const char *legend, *label, *tip;
    // Tells whether a label belongs to a value or to a position. With a single value the count of
    // labels is one either way, so the count can't tell.
    bool pervalue = true;
  } cases[] = {{"Make", "CHAIRS", "Make(CHAIRS) = 10"},
               {"MAKE", "MAKE( CHAIRS)", "MAKE(CHAIRS) = 10"},
               {"MAKE(CHAIRS)", "MAKE( CHAIRS)", "MAKE(CHAIRS) = 10"},
               {"SHIP", "SHIP( W1, C1)", "SHIP(W1,C1) = 10"},
               {"Z", "Z", "Z = 10"},
               {"", "CHAIRS", "CHAIRS = 10"},
               {"A", "", "A = 10"},
               {"Make", "January", "Make(January) = 10", false},
               {"", "", "10"}};
  for (ChartType type : {BAR, LINE, RADAR})
    for (const auto& c : cases) {
      ChartData data = sample(type, {{10}});
      setlabels(data, {c.label}, c.pervalue);
      data.legends = {c.legend};
      EXPECT_EQ(tipsOf(chartOf(data, 400, 300)), std::vector<std::string>{c.tip}) << c.label;
    }
  EXPECT_EQ(tipsOf(chartOf(sample(RADAR, {{5, NAN, 6, 7}}), 400, 300)),
            (std::vector<std::string>{"5", "6", "7"})); // what is missing has no place
}

TEST(Values, ThatAreMissingAreNamed) {
  const double none = NAN;
  // The second series has a place for each value but no number in any. Its layer stays, and its
  // name says why nothing is seen.
  ChartData data = sample(BAR, {{1, 2}, {none, none}}), ready;
  data.legends = {"Demand", "Make"};
  EXPECT_EQ(chartOf(data, 400, 300).layers[1].name, "Make (no values)");
  Chart chart;
  // No point is complete, as a coordinate or the height is missing in each. Only build finds that
  // out, after prepare has accepted the data, so chartOf with its two expectations of success
  // can't be used.
  for (const ChartData& points :
       {sample(SCATTER, {{1, 2}, {none, none}}, 2), sample(SURFACE, {{1, 2}, {3, 4}, {none, none}}, 3)}) {
    EXPECT_EQ(prepare(points, ready), CHART_FINE);
    EXPECT_EQ(build(ready, 400, 300, 96, chart), CHART_NOVALUES);
  }
}

TEST(Colours, CanBeToldApart) {
  for (chartkit::Theme theme : {chartkit::LIGHT, chartkit::DARK})
    for (int i = 0; i < 24; ++i)
      for (int j = 0; j < i; ++j) {
        // Compares each pair once, 24 * 23 / 2 = 276 pairs for a theme, by the distance between
        // the two colours in red, green and blue.
        const QColor a = chartkit::dataColour(theme, i), b = chartkit::dataColour(theme, j);
        EXPECT_GT(std::hypot(a.red() - b.red(), a.green() - b.green(), a.blue() - b.blue()), 30)
            << i << ' ' << j;
      }
}

// What users have: long names and numbers, many series, low and narrow windows.
TEST(Texts, CanAllBeRead) {
  auto names = [](const std::string& stem, int count) {
    std::vector<std::string> all;
    for (int i = 1; i <= count; ++i) all.push_back(stem + std::to_string(i));
    return all;
  };
  // Deals the values out to the objects in turn, so each gets the given length. The sine of a
  // square jumps about like noise but is the same in each run. A middle such as 1.2e9 makes
  // numbers that are long and differ only in their last digits.
  auto waves = [](int objects, int length, double middle = 0) {
    std::vector<std::vector<double>> all(objects);
    for (int i = 0; i < objects * length; ++i) all[i % objects].push_back(middle + 30 * std::sin(i * i));
    return all;
  };
  const std::string longname = "A member whose name takes the sixty characters allowed ";
  const struct {
    ChartData data;
    std::vector<std::string> labels;
  } cases[] = {
      {sample(BAR, waves(3, 12)), names(longname, 12)},
      {sample(LINE, waves(40, 12)), names("WEEK_", 12)},
      {sample(PIE, {std::vector<double>(300, 1)}), names("SHARE_", 300)},
      {sample(RADAR, waves(2, 200)), names("WEEK_", 200)},
      {sample(HISTO, waves(1, 500)), {}},
      {sample(CURVE, waves(2, 20, 1.2e9), 2), {}},
      {sample(CONTOUR, waves(3, 20, 1.2e9), 3), {}},
      {sample(NETARC, waves(4, 12), 4), names("CITY_", 24)},
  };
  // Each of the eight kinds of data goes into a usual, a low and a narrow window, which makes 24
  // charts.
  for (const auto& c : cases)
    for (auto [width, height] : {std::pair(800, 560), std::pair(530, 180), std::pair(300, 400)}) {
      ChartData data = c.data;
      data.labels = c.labels;
      data.legends = names("Series ", data.seriesCount());
      data.title = "Chart";
      data.xtitle = data.ytitle = "Thousands of pieces";
      // What can't be read comes back as text. Comparing it with an empty string makes a failure
      // print the findings themselves.
      EXPECT_EQ(unreadable(chartOf(data, width, height)).toStdString(), "")
          << CHARTKINDS[data.type].word << ' ' << width << " x " << height;
    }
}

// Half an interval says nothing.
TEST(Labels, OfBinsAreWholeOrLeftOut) {
  std::vector<double> values;
  for (int i = 0; i < 200; ++i) values.push_back(1000.5 + 300 * std::sin(i));
  for (auto [width, height] : {std::pair(800, 560), std::pair(420, 300), std::pair(300, 700)}) {
    const Chart chart = chartOf(sample(HISTO, {values}), width, height);
    // Stands in for the image and keeps the texts that are painted, so that they can be checked as
    // strings and not as pixels.
    TextRecorder recorder(width, height);
    QPainter painter(&recorder);
    chartkit::paint(painter, chart);
    painter.end();
    int bins = 0;
    for (const TextRecorder::Written& written : recorder.texts) {
      // The character is the ellipsis, the mark of a shortened text. No text in the chart may have
      // it, be it a bin or a title.
      EXPECT_FALSE(written.text.contains(QChar(0x2026))) << written.text.toStdString();
      bins += written.text.startsWith('[');
    }
    // Without this a chart that left out all its labels would pass.
    EXPECT_GT(bins, 1) << width << " x " << height;
  }
}

// Bars much finer than a pixel still show how far they reach.
TEST(Bars, ShowHoweverManyThereAre) {
  // More than a hundred bars share each column of pixels. The single 10 among the ones must not
  // get lost there.
  std::vector<double> values(100000, 1);
  values[50000] = 10;
  QImage image(800, 560, QImage::Format_RGB32);
  QPainter painter(&image);
  const Chart chart = chartOf(sample(BAR, {values}), 800, 560);
  chartkit::paint(painter, chart);
  // Greys, white and black have no saturation, so this tells bars from paper, lines and text.
  auto coloured = [&](int x, int y) { return image.pixelColor(x, y).saturation() > 100; };
  EXPECT_TRUE(coloured(200, 480));
  EXPECT_FALSE(coloured(200, 200));
  // Value 50000 of 100000 lies in the middle of the plot, near x = 400. Rounding may move it by a
  // column, hence three tries.
  EXPECT_TRUE(coloured(399, 200) || coloured(400, 200) || coloured(401, 200));
}

// Bars that are no whole number of pixels wide make no stripes.
TEST(Bars, OfAYearAreEven) {
  // Two series of 365 values are 730 bars, so in a window of 800 a bar has little more than one
  // pixel. Rounding each bar by itself would make some of them wider than others.
  const std::vector<double> load(365, 2), limit(365, 1);
  for (int width : {800, 1264}) {
    QImage image(width, 560, QImage::Format_RGB32);
    QPainter painter(&image);
    const Chart chart = chartOf(sample(BAR, {load, limit}), width, 560);
    chartkit::paint(painter, chart);
    // Along each of the two rows the pixels must equal the one at x = 100. The ASSERT stops at the
    // first that differs, where EXPECT could report hundreds.
    for (int y : {200, 450})
      for (int x = 100; x < width - 100; ++x)
        ASSERT_EQ(image.pixel(x, y), image.pixel(100, y)) << x << ' ' << y;
  }
}

TEST(Scales, AreRound) {
  using namespace chartkit;
  // ROUND carries the scale to ticks beyond the data: 100 to 112 in steps of 2 runs from 98 to
  // 114. DATA leaves the ends where the data ends, so 0 to 29 in steps of 5 has its last tick at
  // 25.
  const struct {
    double low, high;
    Ends ends;
    bool zero;
    const char* ticks;
  } cases[] = {
      {0, 60, ROUND, true, "0 10 20 30 40 50 60 70 "},
      {0.1, 0.3, ROUND, false, "0.075 0.1 0.125 0.15 0.175 0.2 0.225 0.25 0.275 0.3 0.325 "},
      {-3, -1, ROUND, false, "-3.25 -3 -2.75 -2.5 -2.25 -2 -1.75 -1.5 -1.25 -1 -0.75 "},
      {100, 112, ROUND, false, "98 100 102 104 106 108 110 112 114 "},
      {0, 29, DATA, false, "0 5 10 15 20 25 "},
      {0, 1.9e7, ROUND, true,
       "0 2000000 4000000 6000000 8000000 10000000 12000000 14000000 16000000 18000000 20000000 "},
      {0, 1.9e-4, ROUND, true,
       "0 0.00002 0.00004 0.00006 0.00008 0.0001 0.00012 0.00014 0.00016 0.00018 0.0002 "},
      {0, 1.9e10, ROUND, true, "0 2e+09 4e+09 6e+09 8e+09 1e+10 1.2e+10 1.4e+10 1.6e+10 1.8e+10 2e+10 "},
      {1.2e9, 1.2e9 + 3, DATA, false,
       "1200000000 1200000000.5 1200000001 1200000001.5 1200000002 1200000002.5 1200000003 "},
  };
  for (const auto& c : cases) {
    const Scale scale = chooseScale({}, {c.low, c.high}, 400, c.ends, c.zero);
    // Each text is followed by a blank, and so are the expected ones. Large numbers turn to
    // exponents, but not where that would hide the step: 1200000000.5 is written out.
    std::string ticks;
    for (double tick : scale.ticks()) ticks += tickText({}, scale, tick) + ' ';
    EXPECT_EQ(ticks, c.ticks);
  }
  // A single value has no range to divide. The scale still needs two ticks, for very large and
  // very small values too.
  for (double value : {0.0, 5.0, -3e300, 1e-300})
    EXPECT_GE(chooseScale({}, {value, value}, 400, ROUND, false).ticks().size(), 2U) << value;
}

TEST(ScatteredPoints, GiveASurfaceWithoutHoles) {
  using chartkit::sampleSurface;
  std::mt19937 random(7);
  std::uniform_real_distribution<double> place(0, 1);
  std::vector<double> x, y, z;
  for (int i = 0; i < 300; ++i) {
    x.push_back(place(random));
    y.push_back(place(random));
    // The heights lie on a plane, which straight interpolation between points meets exactly. That
    // is why the tolerance below can be as small as 1e-9.
    z.push_back(x.back() + 2 * y.back());
  }
  for (int round = 0; round < 2; ++round) { // the same points doubled change nothing
    // 41 samples from 0 to 1 are 1/40 apart, so column c stands at x = c / 40 and row r at y = r /
    // 40.
    const auto samples = sampleSurface(x, y, z, 0, 1, 0, 1, 41, 41);
    int inside = 0;
    for (int r = 0; r <= 40; ++r)
      for (int c = 0; c <= 40; ++c)
        if (double value = samples.at(c, r); !std::isnan(value)) {
          ++inside;
          EXPECT_NEAR(value, c / 40.0 + 2 * r / 40.0, 1e-9);
        }
    // Of the 41 * 41 = 1681 samples some near the border lie outside the points and are no number.
    // The limit leaves room for them.
    EXPECT_GT(inside, 1300);
    // Column 0 now stands at x = -1, far from any point. Nothing may be invented there.
    EXPECT_TRUE(std::isnan(sampleSurface(x, y, z, -1, 1, 0, 1, 41, 41).at(0, 20)));
    for (auto* values : {&x, &y, &z}) values->insert(values->end(), values->begin(), values->begin() + 300);
  }

  x.clear(), y.clear(), z.clear();
  // A regular grid of 50 x 50 points, where four neighbours lie on one circle and may be joined
  // across either diagonal.
  for (int i = 0; i < 2500; ++i) {
    x.push_back(i % 50);
    y.push_back(i / 50);
    z.push_back(std::sin(x.back() / 8) * std::cos(y.back() / 6));
  }
  // 99 samples from 0 to 49 are half a unit apart. Column c is x = c / 2, so x / 8 becomes c / 16
  // below, and y / 6 becomes r / 12. The surface is curved, so samples between the points are only
  // near it.
  const auto grid = sampleSurface(x, y, z, 0, 49, 0, 49, 99, 99);
  double worst = 0;
  for (int r = 0; r < 99; ++r)
    for (int c = 0; c < 99; ++c)
      worst = std::max(worst, std::fabs(grid.at(c, r) - std::sin(c / 16.0) * std::cos(r / 12.0)));
  EXPECT_LT(worst, 0.01); // and no hole, which would be no number
  EXPECT_FALSE(std::isnan(worst));

  // Points on one line, or three times the same place, enclose no area. The answer is then no
  // samples at all, not a grid filled with NAN.
  EXPECT_TRUE(sampleSurface({0, 1, 2, 3}, {0, 1, 2, 3}, {1, 2, 3, 4}, 0, 3, 0, 3, 9, 9).values.empty());
  EXPECT_TRUE(sampleSurface({1, 1, 1}, {2, 2, 2}, {1, 2, 3}, 0, 3, 0, 3, 9, 9).values.empty());
}

} // namespace
