// The solution as the engine keeps it: value and reduced cost by variable, slack and dual price by row, both
// by the engine's own numbers.
#pragma once

#include <vector>

#include "engine/core/state.h"

// Copies the solution of the loaded model. False when memory is short, which has been reported. Dual prices
// of the rows that fixed variables come from the rows that use these variables.
[[nodiscard]] bool READSOLUTION(ENGINESTATE& state);

// Notes for each variable of the model that was solved whether it now has a value.
void NOTEANSWERS(ENGINESTATE& state);
// The same for one that could not even be generated.
void LOSEANSWERS(ENGINESTATE& state);
