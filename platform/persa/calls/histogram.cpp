// Counts values in bins of equal width.
#include "platform/persa/model/registry.h"

#include <algorithm>
#include <cmath>
#include <limits>

using namespace persa;

namespace {

// Room around equal values, however great they are.
double roomAround(double value) {
  return std::max(0.5, std::fabs(value) / 1000);
}

// The bin that holds a value. One on an edge, as far as rounding tells, belongs to the bin above.
int binOf(double value, double low, double width, int bins) {
  constexpr double ROUNDING = 8 * std::numeric_limits<double>::epsilon();
  const double place = (value - low) / width, edge = std::round(place);
  const double near = ROUNDING * (std::max(std::fabs(low), std::fabs(value)) / width);
  return int(std::min(std::fabs(place - edge) <= near ? edge : std::floor(place), bins - 1.0));
}

} // namespace

int QSgetHistogram(int, int count, const double* value, const double* weight, double low, double high,
                   int* bins, int* frequency, double* share, double* cumulative, double* middle,
                   double* lower, double* upper) {
  if (count < 1 || !value || !bins || std::isnan(low) || std::isnan(high) || low > high) return ERR_INDEX;
  if (*bins < 1) {
    *bins = int(std::ceil(std::log2(count))) + 1;
    if (!frequency && !share && !cumulative && !middle && !lower && !upper) return 0;
  }
  if (low == high) {
    auto [least, greatest] = std::minmax_element(value, value + count);
    low = *least, high = *greatest;
    if (const double room = roomAround(low); low == high) low -= room, high += room;
  }
  return guarded([&]() -> int {
    const int n = *bins;
    const double width = (high - low) / n;
    if (!(width > 0) || !std::isfinite(width)) return ERR_VALUE;
    std::vector<int> members(n);
    std::vector<double> weights(n);
    double total = 0, sum = 0;
    for (int i = 0; i < count; ++i) {
      if (!(value[i] >= low && value[i] <= high)) continue;
      const int bin = binOf(value[i], low, width, n); // the last one holds its upper edge too
      double w = weight ? weight[i] : 1;
      ++members[bin];
      weights[bin] += w;
      total += w;
    }
    for (int i = 0; i < n; ++i) {
      double part = total != 0 ? weights[i] / total : 0, from = low + i * width;
      sum += part;
      if (frequency) frequency[i] = members[i];
      if (share) share[i] = part;
      if (cumulative) cumulative[i] = sum;
      if (middle) middle[i] = from + width / 2;
      if (lower) lower[i] = from;
      if (upper) upper[i] = i == n - 1 ? high : from + width;
    }
    return 0;
  });
}
