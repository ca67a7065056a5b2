#include "platform/persa/linear/rounding_cuts.h"

#include <OsiSolverInterface.hpp>

#include <cmath>
#include <memory>
#include <vector>

namespace persa {

namespace {

// Cgl's probing ends integers without an end at 1.2E10, and others accordingly. Rows rounded from there have
// lost their last digits.
constexpr double INVENTED = 1e6;

bool hasInventedEnds(const OsiSolverInterface& solver) {
  for (int j = 0; j < solver.getNumCols(); ++j)
    if (solver.isInteger(j) && solver.getColUpper()[j] >= INVENTED && solver.getColUpper()[j] < COIN_DBL_MAX)
      return true;
  return false;
}

std::vector<int> inequalities(const OsiSolverInterface& solver) {
  std::vector<int> rows;
  for (int i = 0; i < solver.getNumRows(); ++i)
    if (solver.getRowLower()[i] != solver.getRowUpper()[i]) rows.push_back(i);
  return rows;
}

// Only continuous columns link rows that are added up. So whole stocks count as such, which makes the cuts a
// little weaker.
void freeStocks(OsiSolverInterface& solver) {
  const CoinPackedMatrix& matrix = *solver.getMatrixByCol();
  for (int j = 0; j < solver.getNumCols(); ++j) {
    const CoinBigIndex begin = matrix.getVectorStarts()[j], end = begin + matrix.getVectorLengths()[j];
    bool isStock = solver.isInteger(j);
    for (CoinBigIndex k = begin; k < end && isStock; ++k) isStock = std::abs(matrix.getElements()[k]) == 1;
    if (isStock) solver.setContinuous(j);
  }
}

constexpr int MOSTROWS = 24, BESTCRITERION = 1, PREPROCESS = 1;

} // namespace

ROUNDINGCUTS::ROUNDINGCUTS(bool ofSums)
    : CglMixedIntegerRounding2(ofSums ? MOSTROWS : 1, true, BESTCRITERION, PREPROCESS), ofSums(ofSums) {}

void ROUNDINGCUTS::generateCuts(const OsiSolverInterface& solver, OsiCuts& cuts, CglTreeInfo info) {
  if (!ofSums && !hasInventedEnds(solver)) {
    CglMixedIntegerRounding2::generateCuts(solver, cuts, info);
    return;
  }
  // Cgl rounds sums wrongly as soon as one of their rows has a slack.
  const std::vector<int> others = ofSums ? inequalities(solver) : std::vector<int>();
  if (ofSums && solver.getNumRows() - int(others.size()) < 2) return;
  const std::unique_ptr<OsiSolverInterface> loose(solver.clone());
  if (ofSums) {
    loose->deleteRows(int(others.size()), others.data());
    freeStocks(*loose);
  }
  for (int j = 0; j < loose->getNumCols(); ++j) {
    if (!loose->isInteger(j)) continue;
    if (loose->getColUpper()[j] >= INVENTED) loose->setColUpper(j, COIN_DBL_MAX);
    // Beside an integer that begins above 0, Cgl sees few cuts of sums.
    if (ofSums && loose->getColLower()[j] > 0) loose->setColLower(j, 0);
  }
  CglMixedIntegerRounding2::generateCuts(*loose, cuts, info);
}

} // namespace persa
