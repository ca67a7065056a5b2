// Asks the user for the values that the model text leaves open with "?".
#pragma once

#include "engine/core/state.h"

enum { PROMPT_DATA = 1, PROMPT_START = 2 }; // `which` values: data, or starting values

// Whoever is about to read such values calls this first; each is asked for once. False: the user cancelled,
// which has been reported.
[[nodiscard]] bool PROMPTVALUES(ENGINESTATE& state, int which);
