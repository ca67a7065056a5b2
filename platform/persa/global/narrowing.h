// Bounds drawn closer by what rows and terms say about each other's columns.
#pragma once

#include "platform/persa/global/simple_terms.h"

namespace persa {

// Bounds of every column, of which a point within a box has to keep.
struct BOUNDS {
  std::vector<double> lower, upper;
  INTERVAL of(int column) const { return {lower[column], upper[column]}; }
  // False: nothing is left.
  bool cut(int column, INTERVAL to, bool isInteger);
};

// Keeps every point of the problem whose objective is at most `cutoff`. Goes through all rows and terms at
// most `rounds` times, as long as it helps. False: there is no such point.
bool narrow(const SIMPLEPROBLEM& simple, BOUNDS& bounds, double cutoff, int rounds);

// Makes coefficients of 0/1 columns, by which they switch rows off, as small as the other columns allow.
void shrinkSwitches(SIMPLEPROBLEM& simple);

// Finds the columns that are 0 where a 0/1 column is.
void findSwitches(SIMPLEPROBLEM& simple);

// The whole numbers next to a bound, and room for rounding errors.
double roundedUp(double bound);
double roundedDown(double bound);

} // namespace persa
