// Units in which a problem's numbers are neither tiny nor huge. Searches begin around 1 and tell differences
// of a billionth; data in moles, farads or microseconds ask for other sizes, often far apart.
#pragma once

#include "platform/persa/lists/rewritten.h"
#include "platform/persa/local/nonlinear_program.h"

namespace persa {

// Rows of tiny terms that a point misses by much of these, though by less than a search may.
std::vector<int> missedRows(PROGRAM& program, const std::vector<double>& x);

class UNITS : public REWRITTEN {
public:
  // The problem must outlive them. Units from the objective alone, which few columns leave the time for.
  explicit UNITS(PROGRAM& program);
  // From a point that misses tiny rows.
  UNITS(PROGRAM& program, const std::vector<double>& point);

  // Whether columns are far from 1, and data, too.
  bool isAskedFor() const;
  // Whether columns are.
  bool isOdd() const;

  void restore(std::vector<double>& x, double& objective) override;
  void restore(RESULT& result) override;

private:
  void moveFromZero(PROGRAM& program, const std::vector<double>& point);
  std::optional<PROBLEM> written(MODEL& model);

  const PROBLEM& whole;
  std::vector<double> unit, rowUnit; // by column, by row
};

} // namespace persa
