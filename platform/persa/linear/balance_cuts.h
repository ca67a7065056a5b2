// Cuts by rounding over several equations at once. The stocks of consecutive periods need them: that whole
// lots can't just meet the demand of a while shows only when its balances are added up.
#pragma once

#include <CglCutGenerator.hpp>

namespace persa {

class BALANCECUTS : public CglCutGenerator {
public:
  CglCutGenerator* clone() const override { return new BALANCECUTS(*this); }
  void generateCuts(const OsiSolverInterface& solver, OsiCuts& cuts, CglTreeInfo info) override;
};

} // namespace persa
