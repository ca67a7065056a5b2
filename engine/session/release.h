// Discards what a generation built.
#pragma once

#include "engine/core/state.h"

// The blocks that a generation made for the model's sets.
void RLSGENBLOCKS(ENGINESTATE& state);

// The whole model, compiled and generated: every count and table is back at its empty value. false:
// there is no memory for the first of the next model's tables.
[[nodiscard]] bool RLSGENMODEL(ENGINESTATE& state);

// Closes the solver library.
void DELETEPERSA(ENGINESTATE& state);
