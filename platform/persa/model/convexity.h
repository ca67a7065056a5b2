// Whether forms are convex.
#pragma once

#include <vector>

namespace persa {

// Whether a symmetric matrix, stored whole, has no negative eigenvalue, but for rounding errors next to its
// largest element. The matrix is overwritten.
bool isSemidefinite(std::vector<double>& matrix, int size, double rounding = 1e-10);

} // namespace persa
