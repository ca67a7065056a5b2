// What a chart statement orders, gathered whole before the host hears of it: half of a chart is none.
#pragma once

#include <optional>
#include <string>
#include <vector>

struct CHARTORDER {
  const char* word = "BAR";         // the chart's type
  std::optional<std::string> title; // none: the name of the model's file
  std::string xtitle, ytitle, ztitle;
  int bins = -1; // of a histogram
  std::vector<double> values;
  std::vector<int> objects;          // of each value, from 1; one without values has a number, too
  int count = 0;                     // of them
  std::vector<int> boundaries = {0}; // objects up to each series
  std::vector<std::string> legends, labels;

  int add(const std::vector<double>& more) { // the number of the new object
    values.insert(values.end(), more.begin(), more.end());
    objects.insert(objects.end(), more.size(), ++count);
    return count;
  }
};

[[nodiscard]] bool SHOWCHART(const CHARTORDER& order); // false: the host refuses it
