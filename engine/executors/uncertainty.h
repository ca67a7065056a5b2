// Declarations of stochastic models: what is uncertain, what it follows, and when it becomes known.
#pragma once

#include <cmath>
#include <utility>

bool ISUNCERTAINTY(int opcode);

// The arguments, from the first to the last, that are the variables or rows which such a declaration is
// about; from 1 to 0: none.
std::pair<int, int> UNCERTAINPLACES(int opcode, int arguments);

inline bool ISWHOLE(double value) {
  return std::fabs(value - std::round(value)) <= 1e-6;
}
