// Cuts that round rows to what their whole numbers can come to.
#pragma once

#include <CglMixedIntegerRounding2.hpp>

namespace persa {

class ROUNDINGCUTS : public CglMixedIntegerRounding2 {
public:
  // Of single rows, or of sums of balances: that whole lots can't just meet the demand of several months
  // shows in none of them alone.
  explicit ROUNDINGCUTS(bool ofSums);
  CglCutGenerator* clone() const override { return new ROUNDINGCUTS(*this); }
  void generateCuts(const OsiSolverInterface& solver, OsiCuts& cuts, CglTreeInfo info) override;

private:
  bool ofSums;
};

} // namespace persa
