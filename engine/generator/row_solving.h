// Solves a row for the only variable in it that has no value yet.
#pragma once

#include "engine/core/bounds.h"
#include "engine/core/state.h"
#include "platform/numerics/interval.h"

// How much a row's value changes with the variable.
struct SLOPE {
  persa::INTERVAL range{0, 0};
  bool steep = false; // 0 at single points at most
};
SLOPE SYMXEC(ENGINESTATE& state, int row, BOUNDS bounds);

enum class ROOT {
  FOUND,     // the variable has the only value that it can take
  NONE,      // it can't take any
  UNDEFINED, // nor has the row a value anywhere
  OPEN       // there may be several, or they are hard to find: that is the solver's task
};
ROOT SECSLV(ENGINESTATE& state, int row, int variable);

// Whether a row that is missed holds within the last digits of a variable's value.
[[nodiscard]] bool HOLDSNEARBY(ENGINESTATE& state, int row, int variable);
