// The sizes that an objective's columns need: draws many points of all sizes, and goes on from the best ones
// in steps that are a share of each column, whatever its size is.
#pragma once

#include "platform/persa/local/nonlinear_program.h"

namespace persa {

class SIZESEARCH {
public:
  SIZESEARCH(MODEL& model, const PROBLEM& problem, const std::vector<int>& columns);

  void run();
  // The best point so far.
  std::vector<double> point;

  // Where an objective may have no end, the search may have found the way there.
  bool isLost();
  // How large a column's numbers are. Next to 0 that is told by what it takes to change something. Out of
  // sight it may be anything.
  double sizeOf(int column);
  double sizeOfObjective() { return program.evaluator.measured(-1, point.data()).size; }

private:
  struct CANDIDATE {
    double value;
    std::vector<double> x;
  };

  // Within the bounds that the column has, or that rows give it.
  double inRange(int j, double x) const {
    return std::clamp(x, program.lowest[j], std::max(program.lowest[j], program.highest[j]));
  }
  double costOf(const CANDIDATE& candidate) const;
  bool isGiven(int j) const;
  double valueAt(const std::vector<double>& x); // of points that solve the rows
  CANDIDATE drawn(int number);
  void settle(std::vector<double>& x, int column);
  void goOn(CANDIDATE& from);
  bool derive(const std::vector<double>& x, std::vector<double>& slope, std::vector<double>& bend);

  MODEL& model;
  const PROBLEM& problem;
  PROGRAM program;
  double stride;            // between draws
  std::vector<int> columns; // without those that the caller has given a start
};

} // namespace persa
