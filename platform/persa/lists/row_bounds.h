// Rows of a single column are its bounds. Written as these they are known to all that asks for a column's
// range: where searches begin, how far they go, and in which form a problem can be solved.
#pragma once

#include "platform/persa/lists/rewritten.h"

namespace persa {

class ROWBOUNDS : public REWRITTEN {
public:
  explicit ROWBOUNDS(const PROBLEM& problem);

  void restore(std::vector<double>&, double&) override {}
  void restore(RESULT& result) override;

private:
  // The row that a column's bound comes from; -1: it is the column's own.
  struct SOURCE {
    int row = -1;
    double factor = 0; // of the column
  };
  std::vector<SOURCE> lower, upper; // by column
};

} // namespace persa
