// Limits that whole numbers miss by next to nothing. Clp and Cbc let a row be missed by as much as its size
// allows, each in a way of its own, and contradict each other over such points.
#pragma once

#include "platform/persa/model/model.h"

namespace persa {

// What the integers of a row may come to together, as a value that they do reach.
struct WHOLELIMIT {
  int row;
  char type; // L E G
  double end;
};

struct WHOLELIMITS {
  std::vector<WHOLELIMIT> found; // where another one is missed or met by next to nothing
  bool areClose = false;         // next to one of them is a value that misses it as little
  bool areMet = true;            // false: there is a row that no whole numbers meet
  double effort = 0;             // to find this out
};

// Of rows whose integers reach few values. What misses a row by more than the tolerance doesn't meet it.
WHOLELIMITS wholeLimits(const PROBLEM& problem, double tolerance);

// The same problem with these limits, behind its own rows where these also have continuous columns.
PROBLEM withLimits(PROBLEM problem, const std::vector<WHOLELIMIT>& limits);

} // namespace persa
