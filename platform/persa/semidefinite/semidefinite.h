// Rows that want a symmetric matrix of columns to have no negative eigenvalue.
#pragma once

#include "platform/persa/model/model.h"

namespace persa {

// The rows that want a matrix of columns to be semidefinite, and whether all else is linear.
int countMatrices(const PROBLEM& problem, bool& isLinearElse);

// Solves a problem that has such rows; false: it has none. With linear rows and continuous columns beside
// them the optimum is proven.
[[nodiscard]] bool solveSemidefinite(MODEL& model, const PROBLEM& problem, RESULT& result, int& error);

} // namespace persa
