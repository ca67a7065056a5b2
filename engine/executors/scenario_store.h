// The solutions of a stochastic model's scenarios, of which one at a time stands in the solution arrays.
#pragma once

#include "engine/core/state.h"

// The number of the scenario, from 1, that a real names; 0: none.
int SCENARIONUMBER(const ENGINESTATE& state, double number);

// Makes the solution of a scenario the one that statements and reports see. False: a row can't be computed
// for its outcomes, and its number is ERRARG(1).
[[nodiscard]] bool GETSCENARIOOUTCOMES(ENGINESTATE& state, int scenario);

// A variable's values over the scenarios whose probability is known. One that is no part of the solution has
// the same value in all.
struct SCENARIOSTATISTICS {
  double mean, deviation, least, greatest;
};
SCENARIOSTATISTICS GETVARSOLUTION(const ENGINESTATE& state, int variable);
