// What Clp says of a problem, and whether that holds for the problem as it was loaded. Here alone is decided
// what a linear problem may be called.
#pragma once

#include "platform/persa/model/model.h"

#include <ClpSimplex.hpp>

namespace persa {

// Doubts Clp's answer, and has it solve the problem a second time if nothing bears it out.
void confirm(ClpSimplex& clp);

// Whether an optimum is one: a corner, with prices that leave nothing to gain.
bool isOptimum(const ClpSimplex& clp);
bool isCorner(const ClpSimplex& clp);
bool hasGap(const ClpSimplex& clp);

// Where amounts go into billions, arithmetic leaves a millionth of what is 0, and a plan in which nothing is
// worth doing would seem to earn it. Makes it 0 again, by the basis of an optimum.
void settleRest(const PROBLEM& problem, const unsigned char* basis, std::vector<double>& x);

// Calls visit(row, column, value) for each entry of the matrix.
void eachEntry(const ClpSimplex& clp, auto visit) {
  const CoinPackedMatrix& matrix = *clp.matrix();
  for (int j = 0; j < clp.numberColumns(); ++j)
    for (CoinBigIndex k = matrix.getVectorFirst(j); k < matrix.getVectorLast(j); ++k)
      visit(matrix.getIndices()[k], j, matrix.getElements()[k]);
}

} // namespace persa
