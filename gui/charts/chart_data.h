// What a chart shows, as the engine or the solution chart builder hands it over, and the way from there to a
// description that can be painted. Pure functions: no window, no engine.
#pragma once

#include <iterator>
#include <string>
#include <vector>

#include "platform/chartkit/chartkit.h"

enum ChartType { BAR, BUBBLE, CONTOUR, CURVE, HISTO, LINE, NETARC, NETNODE, PIE, RADAR, SCATTER, SURFACE };
// What charts of each type are called, and how many numbers make a point; 4 are the ends of an arc.
struct ChartKind {
  const char* word;
  int coordinates;
};
inline constexpr ChartKind CHARTKINDS[] = {{"BAR", 1},   {"BUBBLE", 3}, {"CONTOUR", 3}, {"CURVE", 2},
                                           {"HISTO", 1}, {"LINE", 1},   {"NETARC", 4},  {"NETNODE", 4},
                                           {"PIE", 1},   {"RADAR", 1},  {"SCATTER", 2}, {"SURFACE", 3}};
static_assert(std::size(CHARTKINDS) == SURFACE + 1);
int chartTypeOf(std::string word); // in any case; -1: none of them

enum [[nodiscard]] ChartMessage{
    CHART_FINE = -1,   CHART_INCONSISTENT, CHART_NOMEMORY, CHART_LENGTHS,
    CHART_UNFORMATTED, // there is nothing to show
    CHART_BADVALUE,    CHART_NOBOUNDS,
    CHART_NOVALUES,  // none of them is a number
    CHART_NONEWITHIN // the bounds
};
const char* chartMessageText(int message);

// The values of a chart belong to objects, the attributes that were charted; consecutive objects form series.
struct ChartData {
  ChartType type = LINE;
  std::string title, xtitle, ytitle, ztitle, source; // source: file or model it comes from
  std::string missing;                               // what isn't there, when the sender knows: a sentence
  std::vector<double> values;
  std::vector<int> object; // of each value, from 0
  std::vector<int> series; // first object of each series, then the number of objects
  std::vector<std::string> legends, labels;
  bool labelspervalue = false, fromBuilder = false, binlabels = true, shaded = true;
  bool countvalues = false;                // in the legend of a histogram
  double low = -INFINITY, high = INFINITY; // values outside are left out
  int bins = 0, digits = 8;

  // After preparation:
  std::vector<int> objectstart;        // first value of each object, then the number of values
  std::vector<std::string> categories; // one a position, when the labels allow it
  std::vector<int> frequencies;
  std::vector<std::vector<double>> nodex, nodey; // of each series

  int coordinates() const { return CHARTKINDS[type].coordinates; }
  int seriesCount() const { return int(series.size()) - 1; }
  std::vector<double> valuesOfObjects(int firstobject, int lastobject) const; // the last one is left out
  std::vector<double> valuesOfSeries(int number) const {
    return valuesOfObjects(series[number], series[number + 1]);
  }
};

void loadValues(ChartData& data,
                std::vector<double> values); // also forgets legends, labels, objects and series
[[nodiscard]] bool setObjects(ChartData& data,
                              const std::vector<int>& number); // from 1; false: one is below 1
[[nodiscard]] bool setSeries(ChartData& data, const std::vector<int>& boundaries); // false: they don't ascend
void setlabels(ChartData& data, std::vector<std::string> labels, bool pervalue);

ChartMessage prepare(const ChartData& given, ChartData& ready);
ChartMessage build(const ChartData& ready, int width, int height, int dpi, chartkit::Chart& chart);
