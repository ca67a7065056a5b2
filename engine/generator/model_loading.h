// Hands the scalarised model to the solver library, and brings back what the library has made of it.
#pragma once

#include "engine/core/state.h"

// Both answer false when they have reported an error.
[[nodiscard]] bool LOADINSTRUCTIONS(ENGINESTATE& state); // the scalar store, with starting values
[[nodiscard]] bool LOADEXTRAS(ENGINESTATE& state);       // priorities, sets, counts, model class
