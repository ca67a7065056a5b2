// Solves a stochastic model and keeps what each of its scenarios does.
#pragma once

#include "engine/core/state.h"

// Solves the model that the library has, and names the function for a report. The answer is the library's
// code, or SOLVEREFUSED when there is nothing to solve, which has been reported.
[[nodiscard]] int SOLVESTOCHASTIC(ENGINESTATE& state, const char*& function);

// How many scenarios there would be if each table gave all of its outcomes. `drawn`: some stand for a
// distribution.
double SCENARIOSOFALL(const ENGINESTATE& state, bool& drawn);

// Reads the figures of the solve, and of a solved model the solutions of all scenarios; the first one is then
// loaded. What goes wrong is reported.
void STORESCENARIOSOLUTIONS(ENGINESTATE& state);
