#include "platform/numerics/ranking.h"
#include <algorithm>
#include <numeric>
#include <utility>
#include <vector>

namespace {

// The partition decides the order of equal elements, which users see as their ranks: it is part of the
// result, and std::sort would leave another one. The pivot is the first element; equal ones stop both scans.
template <typename LESS>
void QUICKSORT(int* item, int count, LESS less) {
  while (count > 1) {
    int pivot = item[0];
    int low = 0, high = count, examined;
    for (;;) {
      while (low + 1 < count && less(item[low + 1], pivot)) ++low;
      examined = low + 1;
      do --high;
      while (high > 0 && less(pivot, item[high]));
      if (examined >= high) break;
      std::swap(item[examined], item[high]);
      low = examined;
    }
    std::swap(item[0], item[low]);
    // The smaller part by recursion keeps the depth logarithmic.
    if (low < count - examined) {
      QUICKSORT(item, low, less);
      item += examined;
      count -= examined;
    } else {
      QUICKSORT(item + examined, count - examined, less);
      count = low;
    }
  }
}

} // namespace

void RANKVALUES(std::span<const double> keys, int columns, std::span<const double> ties,
                std::span<double> ranks) {
  auto less = [&](int a, int b) {
    if (keys[a] != keys[b]) return keys[a] < keys[b];
    for (int t = 0; t < columns; ++t) {
      double first = ties[std::size_t(a) * columns + t], second = ties[std::size_t(b) * columns + t];
      if (first != second) return first < second;
    }
    return false;
  };
  std::vector<int> order(keys.size());
  std::iota(order.begin(), order.end(), 0);
  std::sort(order.begin(), order.end(), less);
  // Only equal elements need the slower sort, which takes quadratic time when the keys are in order already.
  auto equal = [&](int a, int b) { return !less(a, b); };
  if (std::adjacent_find(order.begin(), order.end(), equal) != order.end()) {
    std::iota(order.begin(), order.end(), 0);
    QUICKSORT(order.data(), int(order.size()), less);
  }
  for (std::size_t position = 0; position < order.size(); ++position)
    ranks[order[position]] = double(position + 1);
}
