// Whether a point solves a row: one question, which all solvers ask in the same way.
#pragma once

#include <cmath>

namespace persa {

// A row's value, which its relation compares with 0, and the size of its terms: their sum without signs.
struct ROWVALUE {
  double value = 0, size = 0;
  void add(double term) {
    value += term;
    size += std::abs(term);
  }
};

// By how much a value is on the wrong side of 0. A row of type N states nothing.
inline double missed(char type, double value) {
  const double miss = type == 'L' ? value : type == 'G' ? -value : type == 'E' ? std::abs(value) : 0;
  return miss < 0 ? 0 : miss; // not-a-number stays what it is
}

inline constexpr double ROUNDING = 1e-14; // takes so much of a row's terms

// The same beyond what rounding takes. The point solves the row when this is within the tolerance.
inline double missed(char type, const ROWVALUE& row) {
  return missed(type, row.value) - ROUNDING * row.size;
}

} // namespace persa
