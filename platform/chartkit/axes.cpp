/*
 * Chooses the range and step of a chart's axis and writes the numbers at its ticks. chooseScale
 * starts from the data, applies what the axis prescribes (NaN or a step of 0 leaves the choice to
 * it) and rounds the step to a handy number. chooseAcross repeats that with wider spacing until
 * the tick texts fit side by side.
 */
#include "platform/chartkit/axes.h"

#include <cstdio>

#include "platform/chartkit/themes.h"

namespace chartkit {

namespace {

// Pixels that stay free between marks and frame, and beside the outermost points.
constexpr double MARGIN = 5, ASIDE = 12;

// 250 gives 2 and 0.03 gives -2. The value has to be above 0.
int powerOf(double value) {
  return int(std::floor(std::log10(value)));
}

// The first of 1, 2, 2.5, 5 or 10 times a power of ten that isn't below least: 22 gives 25, 60
// gives 100. Zero, negative and endless values give 1.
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
  for (int i = 0; i < MOST; ++i) {
    // Multiplied, not added up, so that errors of rounding don't grow along the axis. With low 3
    // and step 2.5 the first is 2, the value 5.
    const double value = (first + i) * step;
    if (value > high + 1e-9 * step) break;
    found.push_back(std::fabs(value) < 1e-9 * step ? 0 : value);
  }
  return found;
}

Scale chooseScale(const Axis& axis, Range data, double pixels, Ends ends, bool zero) {
  pixels = std::max(pixels, 1.0);
  constexpr double LINE = 16;
  // On short axes both give way: 100 pixels allow a spacing of 25 at most and a margin of 5.
  const double spacing = std::min({double(axis.spacing), std::max(pixels / 4, LINE), pixels / 2}),
               margin = std::min(ends == DATA ? ASIDE : MARGIN, pixels / 20);
  if (!std::isnan(axis.low)) data.low = axis.low;
  if (!std::isnan(axis.high)) data.high = axis.high;
  if (data.empty()) data = {0, 1};
  // Data that begins near zero, seen from its size, gets zero too: 20 to 100 becomes 0 to 100,
  // while 30 to 100 stays. The next line does the same for negative data.
  if (zero || (data.low > 0 && data.low < 0.25 * data.high)) data.low = std::min(data.low, 0.0);
  if (zero || (data.high < 0 && data.high > 0.25 * data.low)) data.high = std::max(data.high, 0.0);
  // A range without width would give no step. All values at 50 become 45 to 55, all at 0 become -1
  // to 1; an end that is fixed doesn't move unless the range would stay empty.
  if (data.high - data.low <= 1e-12 * std::max(std::fabs(data.low), std::fabs(data.high))) {
    const double room = data.low == 0 ? 1 : std::fabs(data.low) * 0.1;
    if (std::isnan(axis.low) && !zero) data.low -= room;
    if (std::isnan(axis.high)) data.high += room;
    if (!(data.high > data.low)) data.high = data.low + room;
  }

  Scale scale{data.low, data.high, axis.step};
  if (ends == DATA) {
    // Measured so that the margin comes out right on the widened axis: 100 units on 424 pixels
    // with a margin of 12 get 3 on each side, and 3 of 106 units are 12 pixels.
    const double room = (data.high - data.low) * margin / (pixels - 2 * margin);
    if (std::isnan(axis.low)) scale.low -= room;
    if (std::isnan(axis.high)) scale.high += room;
    if (!(scale.step > 0)) scale.step = roundStep((scale.high - scale.low) * spacing / pixels);
    return scale;
  }
  // A longer axis may want a greater step, and so on; it ends soon.
  for (int round = 0; round < 5; ++round) {
    // With 300 pixels and a spacing of 50, data from 0 to 97 needs at least 16.2, so the step is
    // 20 and the axis ends at 100.
    scale.step = axis.step > 0 ? axis.step : roundStep((scale.high - scale.low) * spacing / pixels);
    double low = std::floor(data.low / scale.step + 1e-9) * scale.step,
           high = std::ceil(data.high / scale.step - 1e-9) * scale.step;
    if (!(high > low)) high = low + scale.step;
    const double room = (high - low) * margin / pixels;
    // Data too close to the frame gets one step more: in that example 99 would lead to 120. Zero
    // may lie on the frame itself.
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

// All numbers of an axis in the same form: with all their digits, or with powers of ten where they are very
// long or small. What lies below the step is rounding.
std::string tickText(const Axis& axis, const Scale& scale, double value) {
  constexpr int USUAL = 7, SMALLEST = -4, LONG = 10, MANY = 5, MOST = 16;
  const int step = powerOf(scale.step), top = powerOf(std::max(std::fabs(scale.low), std::fabs(scale.high)));
  // From the leading digit of the largest number to one place below that of the step, which a step
  // like 2.5 needs.
  const int digits = top - step + 2;
  const double unit = std::pow(10, step - 1);
  value = std::round(value / unit) * unit;
  // Decided by the scale and not by the value, so that the ticks of an axis agree.
  if (top < SMALLEST || top >= (digits > MANY ? MOST : LONG))
    return number(value, std::clamp(digits, USUAL, MOST)) + axis.unit;
  char text[60];
  const int decimals = std::max(1 - step, 0);
  int length = std::snprintf(text, sizeof text, "%.*f", decimals, value == 0 ? 0 : value);
  // Only zeros after the point may go: 5.0 becomes 5, but 100 has to stay.
  if (decimals > 0) {
    while (text[length - 1] == '0') --length;
    if (text[length - 1] == '.') --length;
  }
  return std::string(text, length) + axis.unit;
}

double widestNumber(const Axis& axis, const Scale& scale) {
  double widest = 0;
  for (double tick : scale.ticks())
    widest = std::max(widest, widthOf(labelFont(), shown(tickText(axis, scale, tick))));
  return widest;
}

// Takes the axis by value, as its spacing is widened here. After the last try the scale stands
// even if texts are still tight; a prescribed step isn't changed by this.
Scale chooseAcross(Axis axis, const Range& data, double pixels) {
  constexpr double BETWEEN = 10;
  constexpr int TRIES = 4;
  Scale scale = chooseScale(axis, data, pixels, DATA, false);
  for (int i = 0; i < TRIES; ++i) {
    const double room = widestNumber(axis, scale) + BETWEEN;
    if (scale.step / (scale.high - scale.low) * pixels >= room) break;
    axis.spacing = std::max(axis.spacing + 10, int(room));
    scale = chooseScale(axis, data, pixels, DATA, false);
  }
  return scale;
}

} // namespace chartkit
