// IF, comparisons and logic, written with a 0/1 column for each condition: what is left can be proven about.
#pragma once

#include "platform/persa/model.h"

namespace persa {

struct CONDITIONS {
  // A condition that holds does so by a little: each point is one of the problem's own, with new columns
  // behind them.
  PROBLEM strict;
  // Both sides of a condition meet at its border: no point of the problem is better than the best one here.
  PROBLEM closed;
};

// False: there are no conditions, or they guard functions that have no value elsewhere.
bool replaceConditions(MODEL& model, const PROBLEM& problem, CONDITIONS& result);

} // namespace persa
