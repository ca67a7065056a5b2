// Whether what a model says about uncertainty fits together.
#pragma once

#include <algorithm>

#include "engine/core/state.h"

// Raises a message for the first thing that doesn't, and answers false.
[[nodiscard]] bool SPCHECK(ENGINESTATE& state);

// The outcomes of a table, whether they stand in the statements or in attributes; none for any other
// distribution. False: an attribute has an element without a value.
struct OUTCOMES {
  std::vector<double> probability, value; // value: outcome after outcome
  int possible() const {
    return int(probability.size() - std::count(probability.begin(), probability.end(), 0));
  }
};
[[nodiscard]] bool READOUTCOMES(const ENGINESTATE& state, const SPDISTRIBUTION& table, OUTCOMES& outcomes);
