// From the data as they were handed over to what the builders read.
#include <algorithm>
#include <cmath>
#include <functional>

#include "gui/charts/chart_data.h"
#include "platform/chartkit/axes.h"
#include "platform/persa/persa9.h"

namespace {

// From this magnitude on, prepare() treats a number as no value and replaces it by NaN.
constexpr double ENGINEINFINITY = 1e307;

bool isNetwork(const ChartData& data) {
  return data.coordinates() == 4;
}

bool isBounded(const ChartData& data) {
  return data.low > -INFINITY || data.high < INFINITY;
}

// Where each object begins, after its values have been put together.
void countObjects(ChartData& data) {
  // Starting from the end of the last series counts its trailing objects even if they have no
  // values; objectstart can then be read at every boundary of a series.
  int objects = data.series.empty() ? 0 : data.series.back();
  for (int object : data.object) objects = std::max(objects, object + 1);
  data.objectstart.assign(objects + 1, 0);
  // Counting one place to the right lets the running sum below yield the starts: objects {0, 0, 2}
  // give {0, 2, 0, 1}, then {0, 2, 2, 3}, with object 1 empty. This holds only when the values are
  // already sorted by object.
  for (int object : data.object) ++data.objectstart[object + 1];
  for (int i = 0; i < objects; ++i) data.objectstart[i + 1] += data.objectstart[i];
}

// Labels of networks belong to nodes, and stay where they are.
void keep(ChartData& data, const std::vector<std::size_t>& order) {
  std::vector<double> values;
  std::vector<int> objects;
  std::vector<std::string> labels;
  // The order lists old indexes, and those not in it are dropped. Labels per value have to go
  // through the same order, or they would end up at other values; where labels are too few, empty
  // ones fill up.
  const bool move = data.labelspervalue && !isNetwork(data);
  for (std::size_t i : order) {
    values.push_back(data.values[i]);
    objects.push_back(data.object[i]);
    if (move) labels.push_back(i < data.labels.size() ? data.labels[i] : "");
  }
  data.values = std::move(values);
  data.object = std::move(objects);
  if (move) data.labels = std::move(labels);
  countObjects(data);
}

void groupByObject(ChartData& data) {
  std::vector<std::size_t> order(data.values.size());
  for (std::size_t i = 0; i < order.size(); ++i) order[i] = i;
  // A stable sort, because the place of a value within its object is its position in the chart.
  // Objects {1, 0, 1} give the order 1, 0, 2.
  std::stable_sort(order.begin(), order.end(),
                   [&](std::size_t a, std::size_t b) { return data.object[a] < data.object[b]; });
  keep(data, order);
}

void split(const std::vector<double>& pairs, std::vector<double>& x, std::vector<double>& y) {
  for (std::size_t i = 0; i + 1 < pairs.size(); i += 2) {
    x.push_back(pairs[i]);
    y.push_back(pairs[i + 1]);
  }
}

// Nodes and arcs between them become segments: x and y of both ends.
ChartMessage expandNodes(ChartData& data) {
  if (data.type != NETNODE) return CHART_FINE;
  std::vector<double> values;
  std::vector<int> objects, series = {0};
  for (int g = 0; g < data.seriesCount(); ++g) {
    const int first = data.series[g], count = data.series[g + 1] - first;
    std::vector<double> x, y, from, to;
    // Four objects hold the x and y of the nodes and the from and to of the arcs. Two objects hold
    // the same as pairs. With any other count x stays empty and the series is refused below. Nodes
    // without arcs are accepted.
    if (count == 4) {
      x = data.valuesOfObjects(first, first + 1);
      y = data.valuesOfObjects(first + 1, first + 2);
      from = data.valuesOfObjects(first + 2, first + 3);
      to = data.valuesOfObjects(first + 3, first + 4);
    } else if (count == 2) {
      const std::vector<double> nodes = data.valuesOfObjects(first, first + 1),
                                arcs = data.valuesOfObjects(first + 1, first + 2);
      if (nodes.size() % 2 || arcs.size() % 2) return CHART_INCONSISTENT;
      split(nodes, x, y);
      split(arcs, from, to);
    }
    if (x.empty() || x.size() != y.size() || from.size() != to.size()) return CHART_INCONSISTENT;
    // Node numbers count from 1 and may be off by 1e-5: 2.000001 gives index 1, while 2.5, 0 and
    // NaN give -1.
    auto node = [&](double number) {
      constexpr double NEAR = 1e-5;
      const double whole = std::round(number);
      return std::fabs(number - whole) <= NEAR && whole >= 1 && whole <= double(x.size()) ? int(whole) - 1
                                                                                          : -1;
    };
    std::vector<double> ends[4];
    for (std::size_t i = 0; i < from.size(); ++i) {
      const int a = node(from[i]), b = node(to[i]);
      if (a < 0 || b < 0) return CHART_BADVALUE;
      const double point[] = {x[a], y[a], x[b], y[b]};
      for (int k = 0; k < 4; ++k) ends[k].push_back(point[k]);
    }
    // Each series becomes four objects: x and y of the start, then x and y of the end. Series 1
    // gets objects 4 to 7, and two series have the boundaries {0, 4, 8}. Appending in this order
    // leaves the values sorted by object, as countObjects() needs.
    for (int k = 0; k < 4; ++k) {
      values.insert(values.end(), ends[k].begin(), ends[k].end());
      objects.insert(objects.end(), ends[k].size(), 4 * g + k);
    }
    series.push_back(4 * (g + 1));
    // Kept apart from the segments, which no longer contain the nodes that no arc touches.
    data.nodex.push_back(std::move(x));
    data.nodey.push_back(std::move(y));
  }
  data.values = std::move(values);
  data.object = std::move(objects);
  data.series = std::move(series);
  countObjects(data);
  return CHART_FINE;
}

// Of series with one value a position, the first series decides for all.
ChartMessage filterPositions(ChartData& data, const std::function<bool(double)>& passes, bool filtering) {
  // A pie goes on even without bounds, as its zeros have to be dropped.
  if (!filtering && data.type != PIE) return CHART_FINE;
  const std::vector<double> first = data.valuesOfSeries(0);
  for (int g = 1; g < data.seriesCount(); ++g)
    if (data.valuesOfSeries(g).size() != first.size()) return CHART_LENGTHS;
  std::vector<std::size_t> order;
  std::vector<std::string> labels; // of the positions
  for (std::size_t i = 0; i < data.values.size() && !first.empty(); ++i) {
    // The series lie one after another with equal lengths, so the remainder is the position. With
    // two series of 3 values, value 4 is at position 1 and stays only if first[1] passes, whatever
    // its own size. This keeps the series aligned.
    const double value = first[i % first.size()];
    if (!passes(value) || (data.type == PIE && value == 0)) continue;
    order.push_back(i);
    if (i < first.size()) labels.push_back(i < data.labels.size() ? data.labels[i] : "");
  }
  // Labels per position are filtered here, as keep() moves only labels per value. Those of a
  // histogram belong to bins and stay.
  if (!data.labelspervalue && !data.labels.empty() && data.type != HISTO) data.labels = std::move(labels);
  keep(data, order);
  return CHART_FINE;
}

// Points stay when their x does.
ChartMessage filterPoints(ChartData& data, const std::function<bool(double)>& passes, int coordinates) {
  std::vector<std::size_t> order;
  for (int g = 0; g < data.seriesCount(); ++g) {
    const int first = data.series[g], count = data.series[g + 1] - first;
    const int begin = data.objectstart[first], values = data.objectstart[data.series[g + 1]] - begin;
    const int points = values / coordinates;
    // A series is either one object with its points written one after the other, or one object for
    // each coordinate, all equally long.
    bool fits = values % coordinates == 0 && (count == 1 || count == coordinates);
    for (int k = 0; fits && count > 1 && k < count; ++k)
      fits = data.objectstart[first + k + 1] - data.objectstart[first + k] == points;
    if (!fits) return CHART_INCONSISTENT;
    if (count == 1) {
      // The test looks at the x of the point for each k, so its coordinates stay or go together.
      // With 3 coordinates, point 1 is made of values 3, 4 and 5 from begin.
      for (int i = 0; i < points; ++i)
        for (int k = 0; k < coordinates && passes(data.values[begin + i * coordinates]); ++k)
          order.push_back(begin + i * coordinates + k);
    } else {
      // The same points are chosen from each coordinate, so the objects remain parallel. With 4
      // points, point 2 has its x at begin + 2, its y at begin + 6 and its z at begin + 10.
      for (int k = 0; k < coordinates; ++k)
        for (int i = 0; i < points; ++i)
          if (passes(data.values[begin + i])) order.push_back(begin + k * points + i);
    }
  }
  keep(data, order);
  return CHART_FINE;
}

ChartMessage filter(ChartData& data) {
  const bool filtering = isBounded(data);
  // Both bounds are included. NaN fails either comparison, so it is left out wherever this test is
  // applied, in a pie even without bounds.
  auto passes = [&](double value) { return value >= data.low && value <= data.high; };
  if (data.coordinates() == 1) return filterPositions(data, passes, filtering);
  if (!filtering) return CHART_FINE;
  return data.type == CURVE || isNetwork(data) ? CHART_NOBOUNDS
                                               : filterPoints(data, passes, data.coordinates());
}

// COST( A) and PRICE( A) stand at the same position, A; the parts of a pair keep their parentheses.
std::string categoryOf(std::string label) {
  // "COST( A)" loses its name, its parentheses and its spaces and becomes "A"; "SHIP( A, B)"
  // becomes "(A,B)".
  const std::size_t open = label.find('(');
  if (open != label.npos && open > 0) label.erase(0, open);
  if (label.find(',') == label.npos)
    label.erase(std::remove_if(label.begin(), label.end(), [](char c) { return c == '(' || c == ')'; }),
                label.end());
  std::erase(label, ' ');
  return label;
}

// A series of several attributes needs their names: its labels stay whole.
void findCategories(ChartData& data) {
  const int count = data.seriesCount(), objects = int(data.objectstart.size()) - 1;
  // As many series as objects means that each series is exactly one object. Returning early, here
  // or below, leaves categories empty.
  if (!data.labelspervalue || isNetwork(data) || count != objects || count < 1) return;
  std::vector<int> begins; // of the series that have values
  std::size_t length = 0;
  for (int g = 0; g < count; ++g) {
    const std::size_t values = data.valuesOfSeries(g).size();
    if (values == 0) continue;
    // Series without values are skipped; the others need equal lengths to share positions.
    if (!begins.empty() && values != length) return;
    length = values;
    begins.push_back(data.objectstart[data.series[g]]);
  }
  auto labelOf = [&](std::size_t place) { return place < data.labels.size() ? data.labels[place] : ""; };
  auto attributeOf = [](const std::string& label) {
    const std::size_t open = label.find('(');
    return open == label.npos ? "" : label.substr(0, open);
  };
  std::vector<std::string> categories(length);
  for (std::size_t p = 0; p < length; ++p)
    for (int begin : begins) {
      const std::string label = labelOf(begin + p), category = categoryOf(label);
      // Within a series each label must have the attribute of its first label. Across series only
      // the category has to agree with that of the first series, so COST( A) may meet PRICE( A)
      // but not PRICE( B).
      if (attributeOf(label) != attributeOf(labelOf(begin))) return;
      if (begin > begins[0] && category != categories[p]) return;
      categories[p] = category;
    }
  data.categories = std::move(categories);
}

// The ends of bins, rounded to parts of a bin, but so that no value changes its bin.
std::vector<std::string> textsOfEnds(const std::vector<double>& ends, std::vector<double> values) {
  // Sorted, so that lower_bound can tell how many values lie below an end. A rounded end is right
  // if that number stays the same: 0.123 may stand for 0.12345 unless a value lies from 0.123 up
  // to, but not including, 0.12345.
  std::sort(values.begin(), values.end());
  auto below = [&](double end) { return std::lower_bound(values.begin(), values.end(), end); };
  std::vector<std::string> rounded;
  // Starts with a hundredth of a bin and refines tenfold until every inner end is right. The
  // outermost ends separate no bins and are not checked. If no step will do, the coarsest texts
  // are used.
  for (int part = 100; part <= 100'000'000; part *= 10) {
    const chartkit::Scale scale{ends.front(), ends.back(), (ends[1] - ends[0]) / part};
    std::vector<std::string> texts;
    for (double end : ends) texts.push_back(tickText({}, scale, end));
    bool right = true;
    for (std::size_t i = 1; i + 1 < ends.size(); ++i)
      right = right && below(std::strtod(texts[i].c_str(), nullptr)) == below(ends[i]);
    if (right) return texts;
    if (rounded.empty()) rounded = std::move(texts);
  }
  return rounded; // values that lie on an end but for the last bits
}

ChartMessage countBins(ChartData& data) {
  if (data.type != HISTO) return CHART_FINE;
  if (data.seriesCount() != 1) return CHART_INCONSISTENT;
  std::vector<double> values;
  // Gaps are NaN by now; they would spoil the search for the least and greatest value below.
  std::copy_if(data.values.begin(), data.values.end(), std::back_inserter(values),
               [](double value) { return std::isfinite(value); });
  if (values.empty()) return CHART_NOVALUES;
  const int count = int(values.size());
  constexpr int MOST = 100000;
  const bool exactly = data.bins > 0;
  // Runs after the filter, so N counts only numbers within the bounds. prepare() has made sure
  // that legends[0] exists.
  if (data.countvalues) data.legends[0] += " (N=" + std::to_string(count) + ")";
  int bins = std::min(std::max(data.bins, 0), MOST);
  const auto [least, greatest] = std::minmax_element(values.begin(), values.end());
  // Equal values have no range to divide, so they get one bin without asking. A requested number
  // of bins skips both branches and is used as it is, up to MOST.
  if (!exactly && *least == *greatest)
    bins = 1;
  else if (!exactly) // asks how many there should be; the next call tells what is wrong
    (void)QSgetHistogram(0, count, values.data(), nullptr, 0, 0, &bins, nullptr, nullptr, nullptr, nullptr,
                         nullptr, nullptr);
  std::vector<int> frequency(bins);
  std::vector<double> share(bins), sum(bins), middle(bins), lower(bins), upper(bins);
  if (const int error = QSgetHistogram(0, count, values.data(), nullptr, 0, 0, &bins, frequency.data(),
                                       share.data(), sum.data(), middle.data(), lower.data(), upper.data()))
    return error == persa::ERR_MEMORY ? CHART_NOMEMORY : CHART_UNFORMATTED; // numbers too close or too far
  data.bins = bins;
  data.frequencies = std::move(frequency);
  if (!data.binlabels) return CHART_FINE;
  data.labels.clear();
  data.labelspervalue = false;
  // One more end than bins. For two bins with the texts 0, 5 and 10, the labels are "[0, 5)" and
  // "[5, 10]"; the last one is closed.
  std::vector<double> ends = {lower[0]};
  ends.insert(ends.end(), upper.begin(), upper.end());
  const std::vector<std::string> texts = textsOfEnds(ends, std::move(values));
  for (int i = 0; i < bins; ++i)
    data.labels.push_back('[' + texts[i] + ", " + texts[i + 1] + (i + 1 < bins ? ')' : ']'));
  return CHART_FINE;
}

} // namespace

ChartMessage prepare(const ChartData& given, ChartData& ready) {
  ready = given;
  if (given.values.empty() || given.seriesCount() < 1) return CHART_NOVALUES;
  // The negated comparison also catches NaN, for which every comparison is false.
  for (double& value : ready.values)
    if (!(std::fabs(value) < ENGINEINFINITY)) value = NAN;
  if (std::all_of(ready.values.begin(), ready.values.end(), [](double value) { return std::isnan(value); }))
    return CHART_NOVALUES;
  // One legend more than there are series: a histogram has a single series and puts its cumulative
  // curve into legends[1]. The line below and countBins() index without checking and need this
  // size.
  ready.legends.resize(std::max<std::size_t>(given.legends.size(), given.seriesCount() + 1));
  if (given.type == HISTO && !ready.legends[0].empty()) ready.legends[1] = "Cumulative Percent";
  // Must come before the steps, which read objects through objectstart.
  groupByObject(ready);
  // The order matters. Nodes become segments before the filter looks at the type's four
  // coordinates, and bins are counted only from what the filter leaves. The check after each step
  // reports an empty result as the bounds' doing before countBins() could call it a lack of
  // values.
  for (auto step : {expandNodes, filter, countBins})
    if (ChartMessage message = step(ready); message != CHART_FINE)
      return message;
    else if (ready.values.empty() && isBounded(ready))
      return CHART_NONEWITHIN;
  // A pie of zeros only is empty here and cannot be shown. Negative values are judged after the
  // filter, so one that the bounds exclude does no harm.
  if (given.type == PIE) { // of what the bounds and zeros have left
    if (ready.values.empty()) return CHART_UNFORMATTED;
    if (*std::min_element(ready.values.begin(), ready.values.end()) < 0) return CHART_BADVALUE;
  }
  // The labels of a histogram describe bins, not positions shared by series.
  if (ready.type != HISTO) findCategories(ready);
  return CHART_FINE;
}
