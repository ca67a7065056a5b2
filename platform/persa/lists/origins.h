// Data counted from their middle. Years and map coordinates are large numbers next to what they differ by,
// and searches lose their way there: a growth from 10 to 23 in the years 2020 to 2023 begins with 1E-246 in
// the year 0.
#pragma once

#include "platform/persa/lists/list_tree.h"
#include "platform/persa/lists/rewritten.h"

namespace persa {

class ORIGINS : public REWRITTEN {
public:
  ORIGINS(MODEL& model, const PROBLEM& whole);

  void restore(std::vector<double>& x, double& objective) override;
  void restore(RESULT& result) override;

private:
  // A column that is compared with data, which all are about as large.
  struct PLACE {
    int column;
    double middle;
  };
  // A column that is multiplied by powers whose exponents are data, or in proportion to them.
  struct FACTOR {
    int column;
    std::vector<LISTNODE> power;
    std::vector<double> number; // that stand in it
    int data;                   // which of them
    // Its value in the middle of the data.
    double at(const std::vector<double>& x) const;
  };
  class READER;

  std::vector<PLACE> places;
  std::vector<FACTOR> factors;
};

} // namespace persa
