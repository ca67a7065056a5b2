// Discards what a generation built.
#pragma once

#include "engine/core/state.h"

// The blocks that a generation made for the model's sets.
void RLSGENBLOCKS(ENGINESTATE& state);

// The whole model, compiled and generated: every count and table is back at its empty value. The answer is 0,
// or the status of a block request that failed.
int RLSGENMODEL(ENGINESTATE& state);

// Closes the solver library: 1 when an environment was deleted.
int DELETEPERSA(ENGINESTATE& state);
