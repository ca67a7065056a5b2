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
  // A part of some list that is a value of its own.
  struct VALUE {
    std::vector<LISTNODE> nodes;
    std::vector<double> number; // that stand in it
    double at(const std::vector<double>& x) const;
    bool operator==(const VALUE&) const = default;
  };
  // A column to which data are added everywhere, or data times the same value, as the slope of a line: it
  // takes in what their middle comes to.
  struct SUM {
    int column;
    double middle;
    VALUE value;
  };
  // A column that is multiplied by powers whose exponents are data, or in proportion to them.
  struct FACTOR {
    int column;
    VALUE power; // its value in the middle of the data
  };
  class READER;

  std::vector<SUM> sums;
  std::vector<FACTOR> factors;
};

} // namespace persa
