#include "platform/persa/linear/balance_cuts.h"

#include <CglMixedIntegerRounding2.hpp>
#include <OsiSolverInterface.hpp>

#include <memory>
#include <vector>

namespace persa {

// Cgl's own generator adds rows up when it is told to, but is wrong as soon as one has a slack.
void BALANCECUTS::generateCuts(const OsiSolverInterface& solver, OsiCuts& cuts, CglTreeInfo info) {
  std::vector<int> others;
  for (int i = 0; i < solver.getNumRows(); ++i)
    if (solver.getRowLower()[i] != solver.getRowUpper()[i]) others.push_back(i);
  if (solver.getNumRows() - int(others.size()) < 2) return;
  const std::unique_ptr<OsiSolverInterface> balances(solver.clone());
  balances->deleteRows(int(others.size()), others.data());

  // Only continuous columns link rows that are added up. So whole stocks count as such, which makes the cuts
  // a little weaker.
  const CoinPackedMatrix& matrix = *balances->getMatrixByCol();
  for (int j = 0; j < balances->getNumCols(); ++j) {
    const CoinBigIndex begin = matrix.getVectorStarts()[j], end = begin + matrix.getVectorLengths()[j];
    bool isStock = balances->isInteger(j);
    for (CoinBigIndex k = begin; k < end && isStock; ++k) isStock = std::abs(matrix.getElements()[k]) == 1;
    if (isStock) balances->setContinuous(j);
  }
  constexpr int MOSTROWS = 24, BESTCRITERION = 1, PREPROCESS = 1;
  CglMixedIntegerRounding2 rounding(MOSTROWS, true, BESTCRITERION, PREPROCESS);
  rounding.generateCuts(*balances, cuts, info);
}

} // namespace persa
