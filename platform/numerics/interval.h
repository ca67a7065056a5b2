// Ranges of numbers.
#pragma once

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>
#include <limits>
#include <numeric>

namespace persa {

inline constexpr double ENDLESS = std::numeric_limits<double>::infinity();

// What a proof has to reckon with in a sum, next to the numbers that were added up.
inline constexpr double ROUNDINGERROR = 1e-13;

struct INTERVAL {
  double low = -ENDLESS, high = ENDLESS;
  constexpr INTERVAL() = default;
  constexpr INTERVAL(double only) : low(only), high(only) {}
  constexpr INTERVAL(double low, double high) : low(low), high(high) {}
  double width() const { return high - low; }
  bool isEmpty() const { return !(low <= high); }
  int sign() const { return low >= 0 ? 1 : high <= 0 ? -1 : 0; }
  bool contains(double x) const { return low <= x && x <= high; }
};

inline INTERVAL operator+(INTERVAL a, INTERVAL b) {
  return {a.low + b.low, a.high + b.high};
}

inline INTERVAL operator-(INTERVAL a, INTERVAL b) {
  return {a.low - b.high, a.high - b.low};
}

inline INTERVAL operator*(double factor, INTERVAL range) {
  if (factor == 0) return 0;
  return factor > 0 ? INTERVAL{factor * range.low, factor * range.high}
                    : INTERVAL{factor * range.high, factor * range.low};
}

inline INTERVAL operator/(INTERVAL range, double divisor) {
  return divisor > 0 ? INTERVAL{range.low / divisor, range.high / divisor}
                     : INTERVAL{range.high / divisor, range.low / divisor};
}

inline INTERVAL operator*(INTERVAL a, INTERVAL b) {
  auto times = [](double x, double y) { return x == 0 || y == 0 ? 0 : x * y; };
  const double p = times(a.low, b.low), q = times(a.low, b.high), r = times(a.high, b.low),
               s = times(a.high, b.high);
  return {std::min({p, q, r, s}), std::max({p, q, r, s})};
}

// Everything, where the divisor may be 0 but for one of its ends.
inline INTERVAL operator/(INTERVAL a, INTERVAL b) {
  if (b.low <= 0 && b.high >= 0 && (b.low < 0) == (b.high > 0)) return {};
  return a * INTERVAL{b.high == 0 ? -ENDLESS : 1 / b.high, b.low == 0 ? ENDLESS : 1 / b.low};
}

// With room for errors of so much of each end.
inline INTERVAL widened(INTERVAL range, double share) {
  auto error = [&](double end) { return std::isfinite(end) ? share * std::abs(end) : 0; };
  return {range.low - error(range.low), range.high + error(range.high)};
}

// What a sum can be, and what the others leave for one of its parts.
class RANGESUM {
public:
  void add(INTERVAL part) {
    low.add(part.low);
    high.add(part.high);
  }
  INTERVAL all() const { return without(0); }
  INTERVAL without(INTERVAL part) const {
    const double error = ROUNDINGERROR * size();
    return {low.without(part.low, -error, -ENDLESS), high.without(part.high, error, ENDLESS)};
  }
  double size() const { return low.size + high.size; } // of the numbers that were added up

private:
  struct END {
    double sum = 0, size = 0;
    int open = 0; // parts without such an end
    void add(double end) {
      if (!std::isfinite(end)) return void(++open);
      sum += end;
      size += std::abs(end);
    }
    double without(double end, double error, double none) const {
      if (open > !std::isfinite(end)) return none;
      return sum - (std::isfinite(end) ? end : 0) + (size > 0 ? error : 0); // a sum of zeros has none
    }
  } low, high;
};

// The middle one of all numbers that can be represented between two, of which one may have no end.
inline double halfway(double a, double b) {
  auto place = [](int64_t bits) { return bits >= 0 ? bits : std::numeric_limits<int64_t>::min() - bits; };
  return std::bit_cast<double>(
      place(std::midpoint(place(std::bit_cast<int64_t>(a)), place(std::bit_cast<int64_t>(b)))));
}

} // namespace persa
