// An interior point method finds which bounds and rows hold. Newton's method finds the point where they do,
// to the last digit, and the prices there.
#pragma once

#include "platform/persa/local/local_search.h"

namespace persa {

class POLISH {
public:
  POLISH(LOCALSEARCH& search, SEARCHRESULT point);

  // From a point that a search has ended at: the same with all digits, or nothing.
  std::optional<SEARCHRESULT> run();

private:
  void choose();
  bool step();

  LOCALSEARCH& search;
  PROGRAM& program;
  const PROBLEM& problem;
  SEARCHRESULT point;
  std::vector<int> free, held; // columns, rows
  double moved = 0;            // by the last step, of the columns' sizes
};

} // namespace persa
