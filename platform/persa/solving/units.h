// Units in which a problem's numbers are neither tiny nor huge. Searches begin around 1 and tell differences
// of a billionth; data in moles, farads or microseconds ask for other sizes, often far apart.
#pragma once

#include "platform/persa/lists/rewritten.h"
#include "platform/persa/local/local_search.h"

namespace persa {

// Rows of tiny terms that a point misses by much of these, though by less than a search may.
std::vector<int> missedRows(PROGRAM& program, const std::vector<double>& x);

// The best point of all sizes that the objective leads to, where its data ask for a look so far; else empty.
std::vector<double> searchAllSizes(LOCALSEARCH& local);

// For a problem with whole numbers, where a search ends that leaves these open; empty, unless that and the
// data ask for other units.
std::vector<double> searchWithoutIntegers(LOCALSEARCH& local);

class UNITS : public REWRITTEN {
public:
  // Those of the point; none if it is empty. The problem must outlive them.
  UNITS(PROGRAM& program, const std::vector<double>& point);

  // Whether units are far from 1.
  bool isOdd() const;
  // And data, too.
  bool isAskedFor() const;
  // Whether no column of the point is by far larger than its unit.
  bool fit(const std::vector<double>& x) const;
  void restore(std::vector<double>& x, double& objective) override;
  void restore(RESULT& result) override;

private:
  void moveFromZero(PROGRAM& program, const std::vector<double>& point);
  std::optional<PROBLEM> written(MODEL& model);

  const PROBLEM& whole;
  std::vector<double> unit, rowUnit; // by column, by row
};

} // namespace persa
