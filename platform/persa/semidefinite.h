#pragma once

#include <vector>

namespace persa {

// Whether a symmetric matrix, stored whole, has no negative eigenvalue. The matrix is overwritten.
bool isSemidefinite(std::vector<double>& matrix, int size);

} // namespace persa
