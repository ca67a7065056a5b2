// Units in which a problem's numbers are neither tiny nor huge. Searches begin around 1 and tell differences
// of a billionth; data in moles, farads or microseconds ask for other sizes, often far apart.
#pragma once

#include "platform/persa/lists/rewritten.h"

namespace persa {

class UNITS : public REWRITTEN {
public:
  UNITS(MODEL& model, const PROBLEM& whole);
  // In which the rows' terms count as 1 at a point, unless they are larger.
  UNITS(MODEL& model, const PROBLEM& whole, const std::vector<double>& x);

  void restore(std::vector<double>& x, double& objective) override;
  void restore(RESULT& result) override;

private:
  std::optional<PROBLEM> written(MODEL& model, const PROBLEM& whole);

  std::vector<double> unit, rowUnit; // by column, by row
};

} // namespace persa
