// Hands the scalarised model to the solver library, and brings back what the library has made of it.
#pragma once

#include "engine/core/state.h"

// Both answer false when they have reported an error.
bool LOADINSTRUCTIONS(ENGINESTATE& state); // the scalar store, with starting values
bool LOADEXTRAS(ENGINESTATE& state);       // priorities, sets, counts, model class
