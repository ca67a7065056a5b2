// The value of @USER: computed by the user's own function library, or asked for once a run. When there is
// no answer, it is not-a-number, and POLLINTERRUPT says to stop.
#pragma once

#include "engine/core/state.h"

double USERPROMPT(ENGINESTATE& state, int count, const double arguments[]);
