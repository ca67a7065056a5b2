/*
 * Looks up chart types and message texts, and fills a ChartData before it is prepared.
 * loadValues() puts all values into one object and one series and clears legends and labels, so
 * grouping and texts have to be set after it. The two setters that can refuse check their whole
 * argument first and leave the data as they were on false.
 */
#include "gui/charts/chart_data.h"

#include <algorithm>
#include <iterator>

int chartTypeOf(std::string word) {
  for (char& c : word)
    if (c >= 'a' && c <= 'z') c -= 'a' - 'A';
  auto found = std::find_if(std::begin(CHARTKINDS), std::end(CHARTKINDS),
                            [&](const ChartKind& kind) { return kind.word == word; });
  return found == std::end(CHARTKINDS) ? -1 : int(found - std::begin(CHARTKINDS));
}

// The texts stand in the order of ChartMessage from CHART_INCONSISTENT, which is 0; CHART_FINE is
// -1 and gives an empty text.
const char* chartMessageText(int message) {
  static constexpr const char* TEXTS[] = {
      "Data objects are not consistent with chart type.",
      "Insufficient memory to complete chart.",
      "Objects in a chart series must have identical lengths to specify a filter.",
      "Unable to format data for chart.",
      "An inadmissible data value was found for chart type.",
      "Bounds are not supported for this chart type.",
      "There are no values to show. Variables have none before the model is solved.",
      "No value lies within the bounds."};
  return message >= 0 && message < int(std::size(TEXTS)) ? TEXTS[message] : "";
}

// Needs objectstart, which preparation fills; until then the result is empty. With objectstart {0,
// 3, 5}, objects 1 to 2 give values 3 and 4.
std::vector<double> ChartData::valuesOfObjects(int firstobject, int lastobject) const {
  const int objects = int(objectstart.size()) - 1;
  if (firstobject < 0 || lastobject > objects || firstobject >= lastobject) return {};
  return {values.begin() + objectstart[firstobject], values.begin() + objectstart[lastobject]};
}

void loadValues(ChartData& data, std::vector<double> values) {
  data.values = std::move(values);
  data.object.assign(data.values.size(), 0);
  data.series = {0, 1};
  data.legends.clear();
  data.labels.clear();
}

bool setObjects(ChartData& data, const std::vector<int>& number) {
  if (number.size() != data.values.size() ||
      std::any_of(number.begin(), number.end(), [](int n) { return n < 1; }))
    return false;
  for (std::size_t i = 0; i < number.size(); ++i) data.object[i] = number[i] - 1;
  return true;
}

bool setSeries(ChartData& data, const std::vector<int>& boundaries) {
  // Equal neighbours are refused as well: {0, 2, 2} would hold a series without objects.
  if (boundaries.size() < 2 || boundaries[0] < 0 ||
      std::adjacent_find(boundaries.begin(), boundaries.end(), std::greater_equal<>()) != boundaries.end())
    return false;
  data.series = boundaries;
  return true;
}

void setlabels(ChartData& data, std::vector<std::string> labels, bool pervalue) {
  // Here the labels name the axes instead of points. With fewer labels than axes, the remaining
  // titles stay.
  if (data.fromBuilder && (data.coordinates() == 2 || data.coordinates() == 3)) {
    std::string* places[] = {&data.xtitle, &data.ytitle, &data.ztitle};
    const std::size_t count = std::min<std::size_t>(labels.size(), data.type == SURFACE ? 3 : 2);
    for (std::size_t i = 0; i < count; ++i) *places[i] = labels[i];
    return;
  }
  data.labelspervalue = pervalue && !labels.empty();
  data.labels = std::move(labels);
  if (data.coordinates() < 4) return;
  if (data.xtitle.empty()) data.xtitle = "X";
  if (data.ytitle.empty()) data.ytitle = "Y";
}
