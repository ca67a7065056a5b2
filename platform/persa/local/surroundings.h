// Better whole numbers around the best ones that are known: a few of these are free by turns and branched
// over, while the others stay. That takes less than to look for better ones anywhere, and leads farther than
// single steps.
#pragma once

#include "platform/persa/local/local_search.h"

namespace persa {

class SURROUNDINGS {
public:
  explicit SURROUNDINGS(LOCALSEARCH& search);

  // One turn. It has a point only if that is better.
  SEARCHRESULT branch(const SEARCHRESULT& best);

private:
  std::vector<int> chooseFree();
  void leaveStart();

  LOCALSEARCH& search;
  PROGRAM& program;
  const PROBLEM& problem;
  std::vector<int> whole;             // columns
  std::vector<std::vector<int>> rows; // by column
  double count;                       // of columns that are free
  int turns = 0, seed = 1;
};

} // namespace persa
