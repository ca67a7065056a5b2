// Whether forms are convex.
#pragma once

#include <cstddef>
#include <utility>
#include <vector>

namespace persa {

// factor * first * second: a term of a quadratic form.
struct FORMENTRY {
  double factor;
  int first, second;
};

// The entries in groups that have no column in common.
std::vector<std::vector<int>> connected(const std::vector<FORMENTRY>& form);

// Whether a form is convex (side 1) or concave (side -1), but for rounding errors next to its own terms. Each
// pair of columns stands once.
bool isConvex(const std::vector<FORMENTRY>& form, int side);

// strength * (sum of factor * column)^2
struct BEND {
  double strength;
  std::vector<std::pair<int, double>> sum;
};

// What has to be added to side * a small form to make it convex. None where that can't be told.
std::vector<BEND> wrongBends(const std::vector<FORMENTRY>& form, int side);

// How much of each entry that is a square a convex form can spare and still be convex: in a small one the
// most that they can together.
std::vector<double> squaresToSpare(const std::vector<FORMENTRY>& form, int side);

// Whether a symmetric matrix, stored whole, has no negative eigenvalue, but for rounding errors next to its
// largest element. The matrix is overwritten.
bool isSemidefinite(std::vector<double>& matrix, int size, double rounding);

} // namespace persa
