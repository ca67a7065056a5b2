// Hands the engine's options to the solver library as its parameters.
#pragma once

#include "engine/core/state.h"

void SETSOLVERPARAMS(ENGINESTATE& state);
// Limits of time and steps, for every model. Bit 0 of `mode` set: for the debugger, which works on the
// infeasible model itself.
void SETSTOCPARAMS(ENGINESTATE& state, int mode);
// Reports a code other than 0 once; `flag` tells whether that has happened.
void CHKAPIERR(ENGINESTATE& state, int code, int& flag);
