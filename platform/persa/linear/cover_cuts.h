// Cuts that tell how many of a row's 0/1 columns can be 1 together.
#pragma once

#include <CglKnapsackCover.hpp>

namespace persa {

// Cgl sometimes counts a column twice, and so cuts off optimal points. Where it may use further rows, that
// let only one of several columns be 1, it does so more often. So it hears of none, and a cut must follow
// from a single row.
class COVERCUTS : public CglKnapsackCover {
public:
  CglCutGenerator* clone() const override { return new COVERCUTS(*this); }
  void refreshSolver(OsiSolverInterface*) override {}
  void generateCuts(const OsiSolverInterface& solver, OsiCuts& cuts, CglTreeInfo info) override;
};

} // namespace persa
