// IF, comparisons, logic and whole parts, written with integer columns: what is left can be proven about.
#pragma once

#include "platform/persa/model/model.h"

namespace persa {

struct CONDITIONS {
  // A condition that holds does so by a little: each point is one of the problem's own, with new columns
  // behind them.
  PROBLEM strict;
  // Both sides of a condition meet at its border: no point of the problem is better than the best one here.
  PROBLEM closed;
  // There are whole parts, or conditions that guard functions: proofs may take long, and points are hard to
  // find among the new columns.
  bool isHard = false;
};

// False: there are no conditions, or some that can't be written so.
[[nodiscard]] bool replaceConditions(MODEL& model, const PROBLEM& problem, CONDITIONS& result);

} // namespace persa
