// Asks the user for the values that the model text leaves open with "?".
#pragma once

#include "engine/core/state.h"

// `which` 1 asks for data, any other value for starting values. The answer is 1 when the user cancelled.
int PROMPTVALUES(WORKSPACE& work, ENGINESTATE& state, int which);
int PROMPTONEVALUE(WORKSPACE& work, ENGINESTATE& state, int variable, int flag);
