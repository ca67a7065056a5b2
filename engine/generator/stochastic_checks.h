// Whether what a model says about uncertainty fits together.
#pragma once

#include "engine/core/state.h"

// Raises a message for the first thing that doesn't, and answers false.
bool SPCHECK(WORKSPACE& work, ENGINESTATE& state);

// The outcomes of a table, whether they stand in the statements or in attributes. False: an attribute has an
// element without a value.
struct OUTCOMES {
  std::vector<double> probability, value; // value: outcome after outcome
};
bool READOUTCOMES(WORKSPACE& work, const ENGINESTATE& state, const SPDISTRIBUTION& table, OUTCOMES& outcomes);
