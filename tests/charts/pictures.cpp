// Paints all twelve types with ordinary and with unkind data into build/pictures: somebody has to look at
// them. Given words choose the pictures that have one in their names.
#include <QDir>
#include <QElapsedTimer>
#include <QGuiApplication>

#include <cstdio>
#include <random>

#include "tests/charts/samples.h"
#include "tests/charts/texts.h"

namespace {

// One generator with a fixed seed serves all the data, so a run can be compared with the one
// before. A new call in the middle of main changes the random data of the pictures after it. Data
// is made even for pictures that are not chosen, so a chosen one looks the same as in a full run.
std::mt19937 randomness(3);

std::vector<double> noise(int count, double low, double high) {
  std::vector<double> values(count);
  for (double& value : values) value = std::uniform_real_distribution<double>(low, high)(randomness);
  return values;
}

// Counts from 1. The last part goes behind the number, to close a bracket for example: "SHARE( M"
// and ")" give "SHARE( M1)".
std::vector<std::string> names(const char* stem, int count, const std::string& more = "") {
  std::vector<std::string> all;
  for (int i = 1; i <= count; ++i) all.push_back(stem + std::to_string(i) + more);
  return all;
}

// The words from the command line. Without any, everything is painted.
std::vector<std::string> chosen;

// A word may stand anywhere in the name: "radar" also chooses "low-radar" and "radar-gap".
bool isChosen(const std::string& name) {
  return chosen.empty() || std::any_of(chosen.begin(), chosen.end(),
                                       [&](const std::string& word) { return name.find(word) != name.npos; });
}

// Look 0 is light and shaded, 1 light and plain, 2 dark and shaded, 3 dark and plain. save adds a
// picture to each of the four, so they stay equally long and in the same order.
std::vector<QImage> sheets[4]; // by look: with and without shading, light and dark

// Twelve pictures on a sheet.
void saveSheets() {
  // A place of 640 x 448 has the proportions of the usual 800 x 560 picture, which therefore fills
  // it.
  constexpr int ACROSS = 3, DOWN = 4, WIDTH = 640, HEIGHT = 448;
  for (int look = 0; look < 4; ++look)
    for (std::size_t first = 0; first < sheets[look].size(); first += ACROSS * DOWN) {
      QImage sheet(ACROSS * WIDTH, DOWN * HEIGHT, QImage::Format_RGB32);
      // A new QImage holds undefined pixels, and the last sheet may have empty places.
      sheet.fill(Qt::gray);
      QPainter painter(&sheet);
      // Fills the sheet row by row: picture 7 goes to column 1 and row 2, at (640, 896). The
      // second condition ends a sheet that is not full. Pictures of another shape keep their
      // proportions, and the 4 pixels taken off leave a grey line between neighbours.
      for (std::size_t i = 0; i < ACROSS * DOWN && first + i < sheets[look].size(); ++i)
        painter.drawImage(QPoint(int(i) % ACROSS * WIDTH, int(i) / ACROSS * HEIGHT),
                          sheets[look][first + i].scaled(WIDTH - 4, HEIGHT - 4, Qt::KeepAspectRatio,
                                                         Qt::SmoothTransformation));
      // The second number is that of the sheet: with 14 pictures the last two go to sheet 1 of
      // each look.
      sheet.save(QString("sheet-%1-%2.png").arg(look).arg(first / (ACROSS * DOWN)));
    }
}

// Prepares the data once, then builds and paints it in the four looks, and at last tries it in
// further window sizes. The data is a copy because a missing title is filled in with the name.
void save(ChartData data, const char* name, int width = 800, int height = 560) {
  if (!isChosen(name)) return;
  if (data.title.empty()) data.title = name;
  ChartData ready;
  // Refused data gives a line with the number of the message and no picture. The run goes on with
  // the next one.
  if (int message = prepare(data, ready); message != CHART_FINE)
    return void(std::printf("%s: %d\n", name, message));
  for (int look = 0; look < 4; ++look) {
    // Shading belongs to the data and has to be set before build, so the chart is built anew for
    // each look. The theme is only given to paint.
    ready.shaded = look % 2 == 0;
    chartkit::Chart chart;
    (void)build(ready, width, height, 96, chart);
    QImage image(width, height, QImage::Format_RGB32);
    QPainter painter(&image);
    // Started after prepare and build, so the time printed is that of painting alone.
    QElapsedTimer clock;
    clock.start();
    chartkit::paint(painter, chart, look < 2 ? chartkit::LIGHT : chartkit::DARK);
    // One look is enough for the report, which keeps it to one line for a picture.
    if (look == 0)
      std::printf("%-28s %4lld ms %s\n", name, static_cast<long long>(clock.elapsed()),
                  qPrintable(unreadable(chart)));
    image.save(QString("%1-%2.png").arg(name).arg(look));
    sheets[look].push_back(image);
  }
  // These sizes leave no image behind. The texts are checked in each, and a line appears only
  // where something can't be read. The data is still without shading here, as the last look left
  // it.
  for (const QSize& size : {QSize(240, 160), QSize(320, 240), QSize(530, 180), QSize(300, 700),
                            QSize(1500, 300), QSize(1900, 1000)}) {
    chartkit::Chart chart;
    (void)build(ready, size.width(), size.height(), 96, chart);
    if (const QString found = unreadable(chart); !found.isEmpty())
      std::printf("  %d x %d: %s\n", size.width(), size.height(), qPrintable(found));
  }
}

// Scattered points on a landscape with a hill of height 3 at (2,3), a hollow of depth 1.7 at (6,5)
// and a gentle rise to the east. At (2,3) that gives 3 - 0.01 + 0.1, about 3.09. A picture of it
// can thus be judged by eye. Each call draws new points.
ChartData heights(ChartType type, int count) {
  std::vector<double> x = noise(count, 0, 9), y = noise(count, 0, 8), z;
  for (int i = 0; i < count; ++i)
    z.push_back(3 * std::exp(-(std::pow(x[i] - 2, 2) + std::pow(y[i] - 3, 2)) / 3) -
                1.7 * std::exp(-(std::pow(x[i] - 6, 2) + std::pow(y[i] - 5, 2)) / 4) + x[i] / 20);
  ChartData data = sample(type, {x, y, z}, 3);
  data.legends = {"Metres"};
  data.xtitle = "East";
  data.ytitle = "North";
  data.ztitle = "Metres";
  return data;
}

} // namespace

int main(int count, char** arguments) {
  qputenv("QT_QPA_PLATFORM", "offscreen");
  QGuiApplication application(count, arguments);
  // Comes after the application is made, because Qt takes the options it knows out of count and
  // arguments. What is left are the words.
  chosen.assign(arguments + 1, arguments + count);
  QDir().mkpath("pictures");
  // From here on the images and sheets are saved by their bare names.
  QDir::setCurrent("pictures");

  // The third series is the sum of the first two, 20 + 8 = 28 for the stools. The zeros test bars
  // without height.
  ChartData bars = sample(BAR, {{60, 0, 20, 42, 13}, {0, 25, 8, 14, 31}, {60, 25, 28, 56, 44}});
  bars.labels = {"Chairs", "Tables", "Stools", "Benches", "Shelves"};
  bars.legends = {"Make", "Buy", "Demand"};
  bars.xtitle = "Product";
  bars.ytitle = "Pieces";
  save(bars, "bar");
  ChartData line = bars;
  line.type = LINE;
  save(line, "line");
  // This variable stays a radar for the narrow and low windows further down, until its type is set
  // back there.
  line.type = RADAR;
  save(line, "radar", 600, 400);
  // The values add up to 100, so they can be read as percentages. The five smallest come last,
  // side by side, where their names have least room.
  ChartData pie = sample(PIE, {{43, 27, 13, 9, 3.2, 1.9, 1.1, 1, 0.8}});
  pie.labels = {"Labour", "Timber", "Energy", "Transport", "Paint", "Glue", "Screws", "Boxes", "Tape"};
  pie.legends = {"COST"};
  save(pie, "pie", 600, 400);
  std::vector<double> returns;
  for (int i = 0; i < 200; ++i) returns.push_back(std::normal_distribution<double>(2, 5)(randomness));
  ChartData histogram = sample(HISTO, {returns});
  histogram.legends = {"Histogram of RETURN (N=200)"};
  save(histogram, "histogram");
  std::vector<std::vector<double>> waves;
  // Each series puts two objects into the list, x and then y. The steps of 0.5 are exact in
  // binary, so each curve has 59 points from 0 to 29. The curves lie 6 apart but swing by 8, so
  // they cross.
  for (int s = 0; s < 8; ++s) {
    std::vector<double> x, y;
    for (double t = 0; t < 29.5; t += 0.5) {
      x.push_back(t);
      y.push_back(6 * s + 8 * std::sin(t / 4 + s / 3.0));
    }
    waves.push_back(x);
    waves.push_back(y);
  }
  ChartData curves = sample(CURVE, waves, 2);
  curves.legends = names("Series ", 8);
  save(curves, "curve");
  ChartData scatter =
      sample(SCATTER, {noise(40, 0, 100), noise(40, 20, 60), noise(40, 30, 90), noise(40, 0, 40)}, 2);
  scatter.legends = {"North", "South"};
  save(scatter, "scatter");
  ChartData bubbles = sample(BUBBLE,
                             {noise(12, 0, 1000), noise(12, 290, 370), noise(12, 1, 20), noise(12, 0, 1000),
                              noise(12, 290, 370), noise(12, 1, 20)},
                             3);
  bubbles.legends = {"Region 1", "Region 2"};
  bubbles.xtitle = "Distance";
  save(bubbles, "bubble");
  std::vector<double> from, to;
  // Links each city from the second on to one of at most five before it, so the network hangs
  // together: city 10 gets a road from one of 5 to 9.
  for (int i = 2; i <= 24; ++i) {
    // The lower bound is cut off at 1, the first node, as i - 5 would be below it for the first
    // cities.
    from.push_back(std::uniform_int_distribution<int>(std::max(1, i - 5), i - 1)(randomness));
    to.push_back(i);
  }
  ChartData network = sample(NETNODE, {noise(24, 0, 100), noise(24, 0, 60), from, to}, 4);
  setlabels(network, names("City ", 24), true);
  network.legends = {"Roads"};
  save(network, "network");
  save(heights(CONTOUR, 400), "contour");
  save(heights(SURFACE, 400), "surface");

  // What users have: long names, many series, few points, gaps.
  std::vector<double> load, limit(365, 80);
  // The slow wave takes 2 * pi * 58, about 364 days, so the load goes once up and down in the year
  // and drops below the limit of 80 for a part of it.
  for (int day = 0; day < 365; ++day)
    load.push_back(100 + 40 * std::sin(day / 58.0) + 10 * std::sin(day * 0.9));
  ChartData year = sample(BAR, {load, limit});
  year.labels = names("", 365);
  year.legends = {"Load", "Limit"};
  save(year, "year");
  save(year, "year-wide", 1264, 560);
  year = sample(BAR, {load});
  save(year, "year-one-series");
  // The same 60 days three times: bars of one group must come out equally high.
  year =
      sample(BAR, std::vector<std::vector<double>>(3, std::vector<double>(load.begin(), load.begin() + 60)));
  save(year, "year-60-days");
  ChartData places = sample(BAR, {noise(150, 60, 100), noise(150, 20, 50), noise(150, 40, 90)});
  places.labels = names("P", 150);
  places.legends = {"Demand", "Made", "Bought"};
  save(places, "bar-150-members", 900, 560);
  ChartData missing = bars;
  missing.type = RADAR;
  // The values of the series follow each other in one list, five for each. Number 1 is the second
  // member of the first series, number 7 the third member of the second.
  missing.values[1] = missing.values[7] = NAN;
  save(missing, "radar-missing", 600, 400);
  save(line, "narrow-radar", 240, 500);
  save(pie, "narrow-pie", 240, 500);
  std::vector<std::vector<double>> steps(24);
  // Lines a million apart that rise by half a million never meet, so the 24 colours can be
  // compared one above the other.
  for (int i = 0; i < 24; ++i) steps[i] = {i * 1e6, i * 1e6 + 5e5};
  ChartData colours = sample(LINE, steps);
  colours.legends = names("Region ", 24);
  save(colours, "colours-lines");
  // Equal slices put each colour next to the one that follows it.
  colours = sample(PIE, {std::vector<double>(24, 1)});
  colours.labels = names("Month ", 24);
  save(colours, "colours-pie");
  ChartData weeks = sample(LINE, {noise(40, 100, 200), noise(40, 200, 300)});
  weeks.labels = names("WEEK_", 40);
  weeks.legends = {"NORTH", "SOUTH"};
  save(weeks, "line-40-labels");
  // Bars go below zero too, so long labels meet bars on both sides of the axis.
  ChartData longnames = sample(BAR, {noise(12, -50, 100), noise(12, -50, 100)});
  longnames.labels = names("A member whose name takes the sixty characters allowed ", 12);
  longnames.legends = {std::string(60, 'N'), std::string(60, 'M')};
  longnames.title = std::string(120, 'T');
  save(longnames, "bar-long-names");
  std::vector<std::vector<double>> many;
  // Each line has a band 5 high that begins 1 above the last one, so neighbours overlap.
  for (int i = 0; i < 40; ++i) many.push_back(noise(12, i, i + 5));
  ChartData forty = sample(LINE, many);
  forty.legends = names("Series ", 40);
  save(forty, "line-40-series");
  save(sample(BAR, {{5}}), "bar-one-value");
  save(sample(LINE, {{5, 5, 5, 5}}), "line-all-equal");
  // 1e307 counts as missing, just like NAN. The 7 therefore stands alone behind a gap, with no
  // neighbour to draw a line to.
  save(sample(LINE, {{1, 2, 1e307, 4, 5, NAN, 7}}), "line-gaps");
  save(sample(CURVE, {noise(100000, 0, 1), noise(100000, 0, 1)}, 2), "curve-100000");
  save(sample(SCATTER, {noise(100000, 0, 1), noise(100000, 0, 1)}, 2), "scatter-100000");
  save(heights(CONTOUR, 100000), "contour-100000");
  save(heights(SURFACE, 100000), "surface-100000");
  ChartData slices = sample(PIE, {noise(40, 1, 10)});
  slices.labels = names("Slice with a longer name ", 40);
  save(slices, "pie-40-slices");
  save(sample(SCATTER, {{1}, {2}}, 2), "scatter-one-point", 300, 200);
  // The same numbers are shown as line, bars and radar, so the three can be compared at each
  // length.
  for (int length : {1000, 10000, 100000}) {
    ChartData jagged = sample(LINE, {noise(length, -50, 100), noise(length, 0, 200), noise(length, 0, 9)});
    jagged.legends = {"North", "South", "East"};
    save(jagged, ("line-jagged-" + std::to_string(length)).c_str());
    jagged.type = BAR;
    save(jagged, ("bar-" + std::to_string(length)).c_str());
    jagged.type = RADAR;
    save(jagged, ("radar-" + std::to_string(length)).c_str());
  }
  // The values spread over 500 and 40 only, at a height of 1.2e9. The axes need all ten digits to
  // tell their ticks apart.
  ChartData large = sample(CURVE, {noise(20, 1.2e9, 1.2e9 + 500), noise(20, 1.2e9, 1.2e9 + 40)}, 2);
  large.xtitle = "Cost of everything that was bought";
  large.ytitle = "Revenue";
  save(large, "curve-long-numbers");
  ChartData far = heights(CONTOUR, 400);
  // The list holds x, y and height alike, so both axes and the colour bar get long numbers.
  for (std::size_t i = 0; i < far.values.size(); ++i) far.values[i] = far.values[i] * 12345 + 1.2e9;
  save(far, "contour-long-numbers");
  far.type = SURFACE;
  save(far, "surface-long-numbers");
  ChartData billions = bars;
  // Turns the bars downwards: 60 becomes -7407407340. The zeros become minus zero.
  for (double& value : billions.values) value *= -123456789;
  save(billions, "bar-billions");
  ChartData sliver = sample(PIE, {noise(300, 1, 10)});
  sliver.labels = names("SHARE( M", 300, ")");
  save(sliver, "pie-300-slices");
  ChartData wheel = sample(RADAR, {noise(200, 1, 10)});
  wheel.labels = names("WEEK", 200);
  save(wheel, "radar-200-spokes");
  forty.type = BAR;
  save(forty, "bar-40-series");
  forty.type = RADAR;
  save(forty, "radar-40-series");
  // Six objects of five sevens are three series of pairs or two of triples. Every point lies in
  // one place, and the scales have no range of their own.
  std::vector<std::vector<double>> alike(6, std::vector<double>(5, 7));
  save(sample(SCATTER, alike, 2), "scatter-all-equal");
  save(sample(BUBBLE, alike, 3), "bubble-all-equal");
  save(sample(BUBBLE, {{1}, {2}, {3}}, 3), "bubble-one-point");
  // A complete grid of 3 x 2 points, all at height 5: there is an area but no range of heights to
  // colour.
  save(sample(CONTOUR, {{1, 2, 3, 1, 2, 3}, {1, 1, 1, 2, 2, 2}, {5, 5, 5, 5, 5, 5}}, 3), "contour-all-equal");
  save(sample(SURFACE, {{1, 2, 3, 1, 2, 3}, {1, 1, 1, 2, 2, 2}, {5, 5, 5, 5, 5, 5}}, 3), "surface-all-equal");
  save(sample(RADAR, {{5, 5, NAN, 5}}), "radar-gap");
  save(sample(HISTO, {{5, 5, 5, 5}}), "histogram-all-equal");
  save(sample(PIE, {{5}}), "pie-one-slice");
  std::vector<double> falling;
  // Falls from 1000 to about 2, so a few large slices are followed by a long tail of thin ones.
  for (int i = 1; i <= 60; ++i) falling.push_back(1000 / std::pow(i, 1.5));
  ChartData parts = sample(PIE, {falling});
  parts.labels = names("PART_", 60);
  save(parts, "pie-60-falling");
  parts = sample(PIE, {std::vector<double>(100, 1)});
  parts.labels = names("PART_", 100);
  save(parts, "pie-100-equal");
  std::vector<std::vector<double>> diagonal(3);
  for (int i = 1; i <= 7; ++i)
    for (int k = 0; k < 3; ++k) diagonal[k].push_back(k == 0 ? i * 0.1 : k == 1 ? i * 0.3 : i * i);
  save(sample(CONTOUR, diagonal, 3), "contour-on-a-line");
  save(sample(SURFACE, diagonal, 3), "surface-on-a-line");
  std::vector<double> even;
  // Evenly spread values from 0.0202 to 20.2, so the bins should come out almost equally high.
  for (int i = 1; i <= 1000; ++i) even.push_back(20.2 * i / 1000);
  save(sample(HISTO, {even}), "histogram-even");
  save(sample(HISTO, {{1, 2, 2, 5}}), "histogram-few");
  // With nothing but zeros there is no greatest value to set the radius by.
  save(sample(RADAR, {{0, 0, 0, 0, 0}}), "radar-zeros");
  save(sample(SURFACE, {{1}, {2}, {3}}, 3), "surface-one-point");
  save(sample(CURVE, {{1}, {2}}, 2), "curve-one-point");
  save(sample(CURVE, {{5, 5, 5}, {2, 2, 2}}, 2), "curve-one-place");
  save(sample(RADAR, {{5}}), "radar-one-value");
  // Drawn once, so that curve, scatter and bubbles show the same places.
  std::vector<double> x = noise(10000, 0, 1), y = noise(10000, 0, 1);
  save(sample(CURVE, {x, y}, 2), "curve-tangled-10000");
  save(sample(SCATTER, {x, y}, 2), "scatter-10000");
  save(sample(BUBBLE, {x, y, noise(10000, 0, 1)}, 3), "bubble-10000");
  save(sample(NETARC, {noise(10000, 0, 1), noise(10000, 0, 1), noise(10000, 0, 1), noise(10000, 0, 1)}, 4),
       "network-10000");
  save(sample(PIE, {noise(10000, 1, 2)}), "pie-10000");
  std::vector<double> many10000 = noise(10000, 1, 2);
  save(sample(HISTO, {many10000}), "histogram-10000");
  longnames.type = RADAR;
  save(longnames, "radar-long-names");
  longnames = sample(PIE, {noise(12, 1, 3)});
  longnames.labels = names("A member whose name takes the sixty characters allowed ", 12);
  save(longnames, "pie-long-names");
  // The network keeps these long names until the short ones are put back for the low window.
  setlabels(network, names("A member whose name takes the sixty characters allowed ", 24), true);
  save(network, "network-long-names");

  // Low and small windows.
  save(bars, "low-bar", 530, 180);
  save(line, "low-radar", 530, 180);
  // Back from radar to line. The order of these saves matters, as they share the variable.
  line.type = LINE;
  save(line, "low-line", 530, 180);
  save(pie, "low-pie", 530, 180);
  save(histogram, "low-histogram", 530, 180);
  save(curves, "low-curve", 530, 180);
  save(bubbles, "low-bubble", 530, 180);
  save(heights(CONTOUR, 400), "low-contour", 530, 180);
  save(heights(SURFACE, 400), "low-surface", 530, 180);
  setlabels(network, names("City ", 24), true);
  save(network, "low-network", 530, 180);
  save(bars, "small-bar", 240, 160);
  save(curves, "small-curve", 240, 160);
  // Has to come last, for the sheets take only pictures that have been saved before.
  saveSheets();
}
