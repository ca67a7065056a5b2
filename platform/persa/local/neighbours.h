// Better whole numbers next to a point: one more or less of one column, or a unit that moves from one to
// another, as a lot between two shares. Slopes and boxes may take long to tell of them.
#pragma once

#include "platform/persa/local/local_search.h"

namespace persa {

class NEIGHBOURS {
public:
  explicit NEIGHBOURS(LOCALSEARCH& search);

  // Goes from one point to the next as long as that gains something; the other columns stay. True: it did.
  bool descend(SEARCHRESULT& found);

private:
  bool move(SEARCHRESULT& found, int column, double by, int other, double otherBy);
  bool holds(const std::vector<double>& x, int column) const;

  LOCALSEARCH& search;
  PROGRAM& program;
  const PROBLEM& problem;
  std::vector<int> whole;             // columns that may move
  std::vector<std::vector<int>> rows; // by column
  double work = 0;                    // left, in columns looked at
};

} // namespace persa
