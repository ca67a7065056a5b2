// Solves a linear model with several methods at once; the first to finish wins.
#pragma once

#include "engine/core/state.h"

constexpr int SOLVEREFUSED = -1; // the options do not go together, which has been reported

// The options LCORES and LCORE1 to LCORE4 tell how many and which. The winner's copy becomes the loaded
// model. The answer is the library's code for it.
[[nodiscard]] int CONCURRENTSOLVE(ENGINESTATE& state);
