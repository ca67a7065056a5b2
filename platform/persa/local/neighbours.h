// Better points near one that is known, on a way of single steps: a whole number is one more or less, another
// column goes from one of its ends to the other. Slopes and boxes may take long to tell of them. Some steps
// lose something or miss rows, or the way would end before the next hill.
#pragma once

#include "platform/persa/local/local_search.h"

namespace persa {

class NEIGHBOURS {
public:
  explicit NEIGHBOURS(LOCALSEARCH& search);

  // Until so many steps have gained nothing. True: there is a better point.
  bool improve(SEARCHRESULT& found, int patience);

private:
  struct MOVE {
    int column = -1;
    double by = 0, change = INFINITE;
  };
  double missOf(int row);
  MOVE bestMove(int step);
  bool leap(SEARCHRESULT& found);

  LOCALSEARCH& search;
  PROGRAM& program;
  const PROBLEM& problem;
  std::vector<int> columns;              // that may move
  std::vector<double> unit;              // by which each does
  std::vector<std::vector<int>> rows;    // by column
  std::vector<double> price, miss;       // of each row: the longer it is missed, the dearer
  std::vector<int> staysUntil;           // which step, by column
  std::vector<double> x, known;          // where the way has come to, and its best point
  double objective = 0, goal = INFINITE; // there, and what is better than the best; as of a minimum
  int seed = 1;
};

} // namespace persa
