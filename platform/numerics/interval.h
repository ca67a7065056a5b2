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

// The middle one of all numbers that can be represented between two, of which one may have no end.
inline double halfway(double a, double b) {
  auto place = [](int64_t bits) { return bits >= 0 ? bits : std::numeric_limits<int64_t>::min() - bits; };
  return std::bit_cast<double>(
      place(std::midpoint(place(std::bit_cast<int64_t>(a)), place(std::bit_cast<int64_t>(b)))));
}

} // namespace persa
