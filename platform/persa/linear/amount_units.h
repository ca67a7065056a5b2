// Units in which Cbc gets continuous columns. It knows no others than 1: to its tolerances a stock of
// billions is the same as one of thousands, its probing ends what has no end at 1.2E10, and cuts lose their
// last digits.
#pragma once

#include "platform/persa/model/model.h"

#include <optional>

namespace persa {

class AMOUNTUNITS {
public:
  // By the relaxation's point.
  AMOUNTUNITS(const PROBLEM& original, const double* point);

  // The problem in these units: the steps in which columns go by themselves, and powers of ten where large or
  // small ones go in none. Integers stay as they are; but large ones that are whole by themselves are
  // continuous in it. None: it is best as it stands.
  std::optional<PROBLEM> problem;

  // Takes a point of this problem back to the original. What need not be kept whole is no number in it.
  void restore(std::vector<double>& x) const;
  double counted(int column, double amount) const { return amount / unit[column]; }

private:
  bool freeWholeOnes(const std::vector<double>& size);
  void write();

  std::vector<double> unit;
  std::vector<int> freed;
};

} // namespace persa
