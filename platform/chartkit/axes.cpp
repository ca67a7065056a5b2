#include "platform/chartkit/axes.h"

#include <cstdio>

namespace chartkit {

namespace {

constexpr double MARGIN = 5; // pixels that stay free between marks and frame

double roundStep(double least) {
  if (!(least > 0) || !std::isfinite(least)) return 1;
  const double power = std::pow(10, std::floor(std::log10(least)));
  for (double factor : {1.0, 2.0, 2.5, 5.0})
    if (factor * power >= least * (1 - 1e-9)) return factor * power;
  return 10 * power;
}

} // namespace

std::vector<double> Scale::ticks() const {
  std::vector<double> found;
  constexpr int MOST = 200;
  const double first = std::ceil(low / step - 1e-9);
  for (int i = 0; i < MOST; i++) {
    const double value = (first + i) * step;
    if (value > high + 1e-9 * step) break;
    found.push_back(std::fabs(value) < 1e-9 * step ? 0 : value);
  }
  return found;
}

Scale chooseScale(const Axis& axis, Range data, double pixels, Ends ends, bool zero) {
  pixels = std::max(pixels, 1.0);
  if (!std::isnan(axis.low)) data.low = axis.low;
  if (!std::isnan(axis.high)) data.high = axis.high;
  if (data.empty()) data = {0, 1};
  if (zero || (data.low > 0 && data.low < 0.25 * data.high)) data.low = std::min(data.low, 0.0);
  if (zero || (data.high < 0 && data.high > 0.25 * data.low)) data.high = std::max(data.high, 0.0);
  if (data.high - data.low <= 1e-12 * std::max(std::fabs(data.low), std::fabs(data.high))) {
    const double room = data.low == 0 ? 1 : std::fabs(data.low) * 0.1;
    if (std::isnan(axis.low)) data.low -= room;
    if (std::isnan(axis.high)) data.high += room;
    if (!(data.high > data.low)) data.high = data.low + room;
  }

  Scale scale{data.low, data.high, axis.step};
  if (ends == DATA) {
    const double room = (data.high - data.low) * MARGIN / std::max(pixels - 2 * MARGIN, 1.0);
    if (std::isnan(axis.low)) scale.low -= room;
    if (std::isnan(axis.high)) scale.high += room;
    if (!(scale.step > 0)) scale.step = roundStep((scale.high - scale.low) * axis.spacing / pixels);
    return scale;
  }
  // A longer axis may want a greater step, and so on; it ends soon.
  for (int round = 0; round < 5; round++) {
    scale.step = axis.step > 0 ? axis.step : roundStep((scale.high - scale.low) * axis.spacing / pixels);
    double low = std::floor(data.low / scale.step + 1e-9) * scale.step,
           high = std::ceil(data.high / scale.step - 1e-9) * scale.step;
    if (!(high > low)) high = low + scale.step;
    const double room = (high - low) * MARGIN / pixels;
    if (data.low != 0 && data.low - low < room) low -= scale.step;
    if (data.high != 0 && high - data.high < room) high += scale.step;
    if (!std::isnan(axis.low)) low = axis.low;
    if (!std::isnan(axis.high)) high = axis.high;
    const bool settled = low == scale.low && high == scale.high;
    scale.low = low;
    scale.high = high;
    if (settled) break;
  }
  return scale;
}

std::string number(double value, int digits) {
  char text[40];
  std::snprintf(text, sizeof text, "%.*g", digits, value == 0 ? 0 : value);
  return text;
}

std::string tickText(const Axis& axis, const Scale& scale, double value) {
  // What lies below the step is rounding.
  const double unit = std::pow(10, std::floor(std::log10(scale.step)) - 1);
  return number(std::round(value / unit) * unit) + axis.unit;
}

} // namespace chartkit
