// Sums of products of two columns.
#pragma once

#include <cstddef>
#include <vector>

namespace persa {

// factor * first * second
struct FORMENTRY {
  double factor;
  int first, second;
};

// The entries in groups that have no column in common.
std::vector<std::vector<int>> connected(const std::vector<FORMENTRY>& form);

// Whether a form is convex (side 1) or concave (side -1).
bool isConvex(const std::vector<FORMENTRY>& form, int side);

} // namespace persa
