// The description of a chart for each type, at the size of its window.
#include <algorithm>
#include <cstdio>

#include "gui/charts/chart_data.h"

using chartkit::Chart;
using chartkit::Layer;

namespace {

constexpr int MARGIN = 70, ACROSS = 2 * MARGIN;

// The values of a series, split by coordinate: x and y for curves, a size or height as the third,
// and both ends of an arrow as x1, y1, x2, y2. Those beyond the number asked for stay empty.
struct Points {
  std::vector<double> coordinate[4];
};

std::string with(const char* text, int digits) { // "g" is followed by the number of digits
  std::string tip = text;
  // With 4 digits, "{value|g}" becomes "{value|g4}". The search goes on behind the mark just
  // found, so it ends.
  for (std::size_t at = tip.find("|g"); at != tip.npos; at = tip.find("|g", at + 2))
    tip.insert(at + 2, std::to_string(digits));
  return tip;
}

// In a window smaller than its margins the size would be negative; it becomes 0 instead.
chartkit::Box area(int left, int top, int width, int height) {
  return {left, top, std::max(width, 0), std::max(height, 0)};
}

// Starts from a new Chart, so that nothing of an earlier one remains. The plot set here is the one
// that curves, bubbles and networks keep; the other builders replace it.
void frame(const ChartData& data, int width, int height, Chart& chart) {
  chart = Chart();
  chart.width = width;
  chart.height = height;
  chart.shaded = data.shaded;
  chart.title = data.title;
  chart.x.title = data.xtitle;
  chart.y.title = data.ytitle;
  chart.z.title = data.ztitle;
  chart.plot = area(MARGIN, MARGIN, width - ACROSS, height - ACROSS);
}

// The points of a series: one value after the other in one object, or in as many objects with a value each,
// or an object for each coordinate. False: neither.
[[nodiscard]] bool pointsOf(const ChartData& data, int number, int coordinates, Points& points) {
  // series holds the first object of each series, and the entry after it is where that series
  // ends.
  const int first = data.series[number], count = data.series[number + 1] - first;
  const std::vector<double> values = data.valuesOfSeries(number);
  // As many values as objects is taken as one value in each. Six such objects with two coordinates
  // are three points; with just two objects, the way by coordinate below gives the same single
  // point.
  const bool single = int(values.size()) == count && count > coordinates && count % coordinates == 0;
  if (count == 1 || single) {
    if (values.size() % coordinates != 0) return false;
    // Values take turns: 1, 5, 2, 7 with two coordinates give x = 1, 2 and y = 5, 7.
    for (std::size_t i = 0; i < values.size(); ++i) points.coordinate[i % coordinates].push_back(values[i]);
    return true;
  }
  if (count != coordinates) return false;
  for (int k = 0; k < coordinates; ++k) {
    points.coordinate[k] = data.valuesOfObjects(first + k, first + k + 1);
    // The coordinates of a point share one index, so all lists must be equally long.
    if (points.coordinate[k].size() != points.coordinate[0].size()) return false;
  }
  return true;
}

// Among others that have a name, each series needs one.
std::string legendOf(const ChartData& data, int number) {
  const std::string own = number < int(data.legends.size()) ? data.legends[number] : "";
  const bool named = std::any_of(data.legends.begin(), data.legends.end(),
                                 [](const std::string& legend) { return !legend.empty(); });
  // With the legends "" and "Cost" the first of two series is called "Series 1". If no series has
  // a name, or there is only one, an empty name stays empty.
  return own.empty() && named && data.seriesCount() > 1 ? "Series " + std::to_string(number + 1) : own;
}

// What tips call the values of a series: by its name and the member, unless one of them says it all.
std::vector<std::string> tipNames(const ChartData& data, int number) {
  auto squeezed = [](std::string text) {
    std::erase(text, ' ');
    return text;
  };
  const std::string legend = legendOf(data, number), plain = squeezed(legend);
  // Where labels belong to values, those of this series begin at the place of its first object;
  // otherwise each series starts again at the first label.
  const std::size_t first = data.labelspervalue ? data.objectstart[data.series[number]] : 0;
  std::vector<std::string> names(data.valuesOfSeries(number).size());
  for (std::size_t i = 0; i < names.size(); ++i) {
    const std::string label = first + i < data.labels.size() ? squeezed(data.labels[first + i]) : "";
    const std::string member = i < data.categories.size() ? data.categories[i] : label;
    // With the legend "Cost", the members "A" and "(A)" both give "Cost(A) = ", while "COST(A)"
    // already has a name in front and gives "COST(A) = ". A label "Cost" adds nothing, so "Cost =
    // " is left. Blanks are ignored in these comparisons.
    const bool attribute = member.find('(') != member.npos && !member.starts_with('('); // is named, too
    std::string& name = names[i] = legend;
    if (legend.empty() || attribute)
      name = member;
    else if (!member.empty() && plain != label && plain != member)
      name += member.starts_with('(') ? member : '(' + member + ')';
    if (!name.empty()) name += " = ";
  }
  return names;
}

// Room for labels that don't fit side by side, and are turned by 45 degrees: below and on the left. Very long
// ones are shortened, so that the chart keeps most of its window, or lie flat when they must stay whole.
void placeLabels(Chart& chart) {
  const int widest = chartkit::widestLabel(chart.x.labels), count = int(chart.x.labels.size());
  // A text turned by 45 degrees is as high as its width divided by the root of 2: 200 becomes 141.
  const int turned = int(widest / 1.41421), most = chart.height / 5;
  const bool flat = count * (widest + 8) <= chart.width - ACROSS || (chart.x.whole && turned > most);
  // At a height of 500, labels 200 wide that don't fit get a depth of 100, a fifth of the window,
  // and the sides grow from 70 to 100, as turned labels also reach to the left. If they must stay
  // whole they lie flat, with a depth of 0.
  const int depth = flat ? 0 : std::min(turned, most), side = std::max(MARGIN, depth);
  chart.plot = area(side, MARGIN, chart.width - 2 * side, chart.height - depth - ACROSS);
}

ChartMessage buildPositions(const ChartData& data, Chart& chart) {
  // Several series with a label for each value have no common name for a position, so without
  // categories the axis gets no labels.
  if (!data.categories.empty())
    chart.x.labels = data.categories;
  else if (data.seriesCount() == 1 || !data.labelspervalue)
    chart.x.labels = data.labels;
  chart.x.shown = !chart.x.labels.empty();
  placeLabels(chart);
  const bool bars = data.type == BAR;
  for (int g = 0; g < data.seriesCount(); ++g) {
    Layer layer{
        .kind = bars ? Layer::BARS : Layer::LINE, .name = legendOf(data, g), .y = data.valuesOfSeries(g)};
    if (bars) layer.gap = 0.2;
    if (!bars) layer.symbol = 10;
    // These names end in " = " and come before the value in the tip, as field0.
    layer.extra = tipNames(data, g);
    chart.layers.push_back(std::move(layer));
  }
  chart.tip = with("{field0}{value|g}", data.digits);
  return CHART_FINE;
}

ChartMessage buildHistogram(const ChartData& data, Chart& chart) {
  constexpr int CUMULATIVE = 0x2A55FF;
  double sum = 0, largest = 0, before = 0;
  for (int count : data.frequencies) {
    sum += count;
    largest = std::max<double>(largest, count);
  }
  // Without any counts there is nothing to show, and the percentages below would divide by 0.
  if (!(sum > 0)) return CHART_UNFORMATTED;
  Layer line{.kind = Layer::LINE, .name = legendOf(data, 1)},
      bars{.kind = Layer::BARS, .name = legendOf(data, 0)};
  for (int count : data.frequencies) {
    // A running sum: counts of 2, 3 and 5 give 20, 50 and 100 percent.
    line.y.push_back(before += count * 100.0 / sum);
    bars.y.push_back(count);
  }
  line.colour = chartkit::EXACT | CUMULATIVE;
  line.symbol = 10;
  line.right = bars.values = true;
  // The layers are copied here; what is set on line or bars afterwards doesn't reach the chart.
  chart.layers = {line, bars};
  chart.x.labels = data.labels;
  chart.x.whole = true;
  placeLabels(chart);
  if (chart.x.title.empty() && chart.y.title.empty() && data.binlabels) {
    chart.x.title = "Bin Ranges";
    chart.y.title = "Frequency";
  }
  chart.y.low = 0;
  chart.y.high = 1.2 * largest;
  // The axis has chart.y.high steps of 1. For a largest count of 5 that is 6, and they are used
  // only if 6 times the spacing is less than the height of the plot.
  if (chart.y.high * chart.y.spacing < chart.plot.height) chart.y.step = 1; // there are no halves
  chart.right = {.low = 0, .high = 100, .step = 10, .unit = "%"};
  chart.legendreversed = true;
  chart.tip = with(data.labels.empty() ? "{value|g}" : "{xLabel} = {value|g}", data.digits);
  return CHART_FINE;
}

ChartMessage buildCurves(const ChartData& data, Chart& chart) {
  chart.tip = with("{dataSetName} = ({x|g},{value|g})", data.digits);
  const bool lines = data.type == CURVE;
  for (int g = 0; g < data.seriesCount(); ++g) {
    Points points;
    // The series before this one stay in the chart, and build() hands the message on.
    if (!pointsOf(data, g, 2, points)) return CHART_INCONSISTENT;
    chart.layers.push_back({.kind = lines ? Layer::LINE : Layer::POINTS,
                            .name = legendOf(data, g),
                            .x = std::move(points.coordinate[0]),
                            .y = std::move(points.coordinate[1]),
                            .symbol = lines ? 0 : 10});
  }
  return CHART_FINE;
}

// Turns sizes into diameters, so that the largest bubble covers a twentieth of the window at most.
double bubbleScale(const std::vector<Points>& series, const Chart& chart) {
  double largest = -1e30;
  for (const Points& points : series)
    for (double size : points.coordinate[2])
      if (std::isfinite(size)) largest = std::max(largest, size);
  // Without a positive size the scale doesn't matter, as such bubbles get a diameter of 0, but the
  // division below must not meet a 0.
  if (!(largest > 0)) return 1;
  // In a window of 800 by 600 a largest size of 10 gives a scale of about 12.4, and so a diameter
  // of about 124.
  return std::sqrt(0.05 * chart.width * chart.height / (6.2832 * largest * largest * 0.25));
}

ChartMessage buildBubbles(const ChartData& data, Chart& chart) {
  constexpr double SMALLEST = 8; // can still be seen, and found with the mouse
  chart.tip = with("{dataSetName} = ({x|g},{value|g},{field0})", data.digits);
  // All series are read before the first layer is made, because one scale, taken from the largest
  // size among them, serves them all.
  std::vector<Points> series(data.seriesCount());
  ChartMessage message = CHART_FINE;
  for (int g = 0; g < data.seriesCount() && message == CHART_FINE; ++g)
    if (!pointsOf(data, g, 3, series[g])) {
      message = CHART_INCONSISTENT;
      // Drops the series that failed; those before it are still drawn, and the message is returned
      // with them.
      series.resize(g);
    }
  const double scale = bubbleScale(series, chart);
  for (std::size_t g = 0; g < series.size(); ++g) {
    Layer layer{.kind = Layer::POINTS,
                .name = legendOf(data, int(g)),
                .x = series[g].coordinate[0],
                .y = series[g].coordinate[1]};
    for (double size : series[g].coordinate[2]) {
      char text[40];
      std::snprintf(text, sizeof text, "%.*g", data.digits, size);
      layer.extra.push_back(text);
      // At a scale of 12.4 a size of 0.5 would be 6.2 across and is raised to 8. Zero, negative
      // and NaN sizes fail the comparison and get 0.
      layer.diameters.push_back(size > 0 ? std::max(size * scale, SMALLEST) : 0);
    }
    chart.layers.push_back(std::move(layer));
  }
  return message;
}

ChartMessage buildNetwork(const ChartData& data, Chart& chart) {
  chart.tip = with("({x|g},{value|g})", data.digits);
  // A window of 800 by 600 gives 12. The product is formed as long long, so that it can't overflow
  // an int.
  const int symbol = std::clamp(int(static_cast<long long>(chart.width) * chart.height / 40000), 3, 20);
  std::vector<Layer> arrows;
  // Runs on through all series, as the labels stand in one list for all nodes.
  std::size_t label = 0;
  // The first finite node replaces these bounds; if low is still above high at the end, there was
  // none.
  double low[2] = {INFINITY, INFINITY}, high[2] = {-INFINITY, -INFINITY};
  for (int g = 0; g < data.seriesCount(); ++g) {
    Points points;
    if (!pointsOf(data, g, 4, points)) return CHART_INCONSISTENT;
    auto& [x1, y1, x2, y2] = points.coordinate;
    Layer nodes{.kind = Layer::POINTS, .name = legendOf(data, g), .symbol = symbol};
    if (data.type == NETNODE) {
      nodes.x = data.nodex[g];
      nodes.y = data.nodey[g];
    } else {
      // Without nodes of their own, the ends of the arrows serve: first all starts of the series,
      // then all ends, and labels are taken in that order. A node where several arrows meet is in
      // the list once for each.
      nodes.x = x1;
      nodes.x.insert(nodes.x.end(), x2.begin(), x2.end());
      nodes.y = y1;
      nodes.y.insert(nodes.y.end(), y2.begin(), y2.end());
    }
    for (std::size_t i = 0; i < nodes.x.size(); ++i, ++label) {
      nodes.texts.push_back(label < data.labels.size() ? data.labels[label] : "");
      const double at[] = {nodes.x[i], nodes.y[i]};
      for (int k = 0; k < 2; ++k)
        if (std::isfinite(at[k])) {
          low[k] = std::min(low[k], at[k]);
          high[k] = std::max(high[k], at[k]);
        }
    }
    // Arrows wait in a list of their own until all nodes are in the chart, so that layer g holds
    // the nodes of series g. The gap is half the symbol and 2 more: 8 for a symbol of 12.
    arrows.push_back({.kind = Layer::ARROWS,
                      .x = x1,
                      .y = y1,
                      .endx = x2,
                      .endy = y2,
                      .colour = g,
                      .linewidth = 2,
                      .gap = symbol * 0.5 + 2});
    chart.layers.push_back(std::move(nodes));
  }
  chart.layers.insert(chart.layers.end(), arrows.begin(), arrows.end());
  chartkit::Axis* axes[] = {&chart.x, &chart.y};
  for (int k = 0; k < 2; ++k) {
    if (low[k] > high[k]) low[k] = 0, high[k] = 1;
    // An eighteenth on either side: nodes from 0 to 36 get an axis from -2 to 38. If all share one
    // coordinate, 1 is added instead, or the axis would have no length.
    const double room = high[k] > low[k] ? (high[k] - low[k]) / 18 : 1;
    axes[k]->low = low[k] - room;
    axes[k]->high = high[k] + room;
  }
  return CHART_FINE;
}

ChartMessage buildPie(const ChartData& data, Chart& chart) {
  if (data.seriesCount() != 1) return CHART_INCONSISTENT;
  constexpr int SMALLEST = 20;
  // A window of 900 by 700 gives a radius of 200 around (450, 335), so the pie ends at 535, above
  // the caption at 630.
  const int radius = std::max(SMALLEST, std::min(chart.width / 3, 2 * chart.height / 7));
  const int x = chart.width / 2, y = 9 * chart.height / 20 + 20;
  chart.plot = area(x - radius, y - radius, 2 * radius, 2 * radius);
  chart.caption = legendOf(data, 0);
  chart.captionx = x;
  chart.captiony = 9 * chart.height / 10;
  chart.layers = {{.kind = Layer::SLICES,
                   .y = data.values,
                   .texts = data.categories.empty() ? data.labels : data.categories}};
  chart.tip = with(data.labels.empty() ? "{percent|g}%" : "{label} = {percent|g}%", data.digits);
  return CHART_FINE;
}

ChartMessage buildRadar(const ChartData& data, Chart& chart) {
  constexpr int SMALLEST = 20;
  // The first series sets the number of spokes, and the others must have as many values, since
  // value i belongs to spoke i.
  const std::size_t spokes = data.valuesOfSeries(0).size();
  for (int g = 1; g < data.seriesCount(); ++g)
    if (data.valuesOfSeries(g).size() != spokes) return CHART_INCONSISTENT;
  // At 800 by 600 this is three quarters of 285, so 213. The centre lies 15 below the middle of
  // the window.
  const int radius = 3 * std::max(SMALLEST, std::min(chart.width / 2, chart.height / 2) - 15) / 4;
  chart.plot = area(chart.width / 2 - radius, chart.height / 2 + 15 - radius, 2 * radius, 2 * radius);
  chart.legendx = 9 * chart.width / 10;
  chart.legendy = chart.height / 10;
  chart.legenddown = true;
  chart.x.labels = data.categories.empty() ? data.labels : data.categories;
  for (int g = 0; g < data.seriesCount(); ++g)
    chart.layers.push_back({.kind = Layer::SPOKES,
                            .name = legendOf(data, g),
                            .y = data.valuesOfSeries(g),
                            .extra = tipNames(data, g)});
  chart.tip = with("{field0}{value|g}", data.digits);
  return CHART_FINE;
}

ChartMessage buildHeights(const ChartData& data, int dpi, Chart& chart) {
  const int width = chart.width, height = chart.height;
  Points points;
  if (data.seriesCount() != 1 || !pointsOf(data, 0, 3, points)) return CHART_INCONSISTENT;
  constexpr int BAR = 12;
  if (data.type == CONTOUR) {
    // Three quarters of an inch on the right are kept for the colour bar, which begins a quarter
    // of an inch from the plot: at 96 dpi, 72 and 24.
    chart.plot = area(MARGIN, MARGIN, width - 3 * dpi / 4 - ACROSS, height - ACROSS);
    chart.colourbar = {MARGIN + chart.plot.width + dpi / 4, MARGIN, BAR, chart.plot.height};
  } else {
    const int across = std::max(0, width - ACROSS), up = std::max(0, height - ACROSS);
    chart.plot = area(width / 2 - across / 4, height / 2 - up / 4, across / 2, up / 2);
    chart.depth = up / 2;
    // Because of the 533, the bar never begins less than 222 to the left of the middle, even in a
    // narrow window.
    chart.colourbar = {width / 2 - 5 * std::max(across, 533) / 12, height / 2 - up / 4, BAR, up / 2};
    const bool unlabelled =
        std::all_of(data.labels.begin(), data.labels.end(), [](const std::string& l) { return l.empty(); });
    if (data.series[1] - data.series[0] == 1 && unlabelled) {
      chart.caption = legendOf(data, 0);
      chart.captionx = 13 * width / 16;
      chart.captiony = 17 * height / 20;
    }
  }
  chart.colours.title = legendOf(data, 0);
  chart.layers = {{.kind = data.type == CONTOUR ? Layer::CONTOUR : Layer::SURFACE,
                   .x = std::move(points.coordinate[0]),
                   .y = std::move(points.coordinate[1]),
                   .z = std::move(points.coordinate[2])}};
  return CHART_FINE;
}

// CONTOUR and the surface come under default, and so would any new type that gets no case here.
ChartMessage buildKind(const ChartData& ready, int dpi, Chart& chart) {
  switch (ready.type) {
  case BAR:
  case LINE: return buildPositions(ready, chart);
  case HISTO: return buildHistogram(ready, chart);
  case CURVE:
  case SCATTER: return buildCurves(ready, chart);
  case BUBBLE: return buildBubbles(ready, chart);
  case NETARC:
  case NETNODE: return buildNetwork(ready, chart);
  case PIE: return buildPie(ready, chart);
  case RADAR: return buildRadar(ready, chart);
  default: return buildHeights(ready, dpi, chart);
  }
}

// Looks for one point whose coordinates are all finite at the same index. An empty list means that
// the layer doesn't use that coordinate; one that is too short leaves the point unknown. With x =
// 1, NaN and y = NaN, 2 there is no such point.
bool hasValues(const Layer& layer) {
  auto known = [](const std::vector<double>& values, std::size_t i) {
    return values.empty() || (i < values.size() && std::isfinite(values[i]));
  };
  for (std::size_t i = 0; i < layer.y.size(); ++i)
    if (known(layer.x, i) && known(layer.y, i) && known(layer.z, i) && known(layer.diameters, i)) return true;
  return false;
}

} // namespace

// frame() has to come first, as it replaces the chart and sets the width and height that the
// builders read.
ChartMessage build(const ChartData& ready, int width, int height, int dpi, Chart& chart) {
  frame(ready, width, height, chart);
  const ChartMessage message = buildKind(ready, dpi, chart);
  bool any = false;
  for (Layer& layer : chart.layers)
    if (hasValues(layer))
      any = true;
    else if (!layer.name.empty())
      layer.name += " (no values)";
  // A message from the builder goes before CHART_NOVALUES.
  return message == CHART_FINE && !any ? CHART_NOVALUES : message;
}
