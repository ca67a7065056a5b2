// One chart of each type, with data as the engine hands them over.
#pragma once

#include "gui/charts/chart_data.h"

// `objects` hold the values one after the other; `perseries` of them form a series.
inline ChartData sample(ChartType type, const std::vector<std::vector<double>>& objects, int perseries = 1) {
  ChartData data;
  data.type = type;
  std::vector<double> values;
  std::vector<int> number, boundaries;
  for (std::size_t i = 0; i < objects.size(); ++i) {
    if (i % perseries == 0) boundaries.push_back(int(i));
    values.insert(values.end(), objects[i].begin(), objects[i].end());
    number.insert(number.end(), objects[i].size(), int(i) + 1);
  }
  boundaries.push_back(int(objects.size()));
  loadValues(data, std::move(values));
  (void)setObjects(data, number);
  (void)setSeries(data, boundaries);
  return data;
}
