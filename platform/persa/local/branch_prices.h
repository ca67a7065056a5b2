// What it has cost so far to split columns.
#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

namespace persa {

class BRANCHPRICES {
public:
  explicit BRANCHPRICES(int columns) : below(columns), above(columns) {}

  // By what a part's bound has risen for each unit that it was thought to.
  void learn(int column, bool isAbove, double price) {
    for (PRICE* each : {&(isAbove ? above : below)[column], &all}) {
      each->sum += price;
      ++each->count;
    }
  }
  bool isKnown(int column, int times) const {
    return std::min(below[column].count, above[column].count) >= times;
  }
  // Both parts should get better: what counts is the product.
  double of(int column) const {
    const double usual = all.sum > 0 ? all.sum / all.count : 1;
    auto average = [&](const PRICE& price) {
      return std::max(1e-6 * usual, (price.sum + usual) / (price.count + 1));
    };
    return std::sqrt(average(below[column]) * average(above[column]));
  }

private:
  struct PRICE {
    double sum = 0;
    int count = 0;
  };
  std::vector<PRICE> below, above; // by column
  PRICE all;
};

} // namespace persa
