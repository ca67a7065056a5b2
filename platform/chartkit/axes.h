// Scales: where a value stands, and which ones get a mark.
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "platform/chartkit/chartkit.h"

namespace chartkit {

struct Range {
  double low = INFINITY, high = -INFINITY;
  void add(double value) {
    if (!std::isfinite(value)) return;
    low = std::min(low, value);
    high = std::max(high, value);
  }
  void add(const std::vector<double>& values) {
    for (double value : values) add(value);
  }
  bool empty() const { return low > high; }
};

struct Scale {
  double low = 0, high = 1, step = 1;
  double place(double value, double from, double to) const {
    return from + (value - low) / (high - low) * (to - from);
  }
  std::vector<double> ticks() const;
};

enum Ends { ROUND, DATA }; // multiples of the step, or the data with room for its marks
// `zero`: the axis shows it in any case; else when it costs little.
Scale chooseScale(const Axis& axis, Range data, double pixels, Ends ends, bool zero);

std::string number(double value, int digits = 7); // "%g" without "-0"
std::string tickText(const Axis& axis, const Scale& scale, double value);
double widestNumber(const Axis& axis, const Scale& scale); // in pixels
// Ends at the data; longer numbers stand at fewer places.
Scale chooseAcross(Axis axis, const Range& data, double pixels);

} // namespace chartkit
