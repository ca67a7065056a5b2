// Asks the user for the values that the model text leaves open with "?".
#pragma once

#include "engine/core/state.h"

enum { PROMPT_DATA = 1, PROMPT_START = 2 }; // `which` values: data, or starting values
// The answer is 1 when the user cancelled.
int PROMPTVALUES(WORKSPACE& work, ENGINESTATE& state, int which);
int PROMPTONEVALUE(WORKSPACE& work, ENGINESTATE& state, int variable, int which);
