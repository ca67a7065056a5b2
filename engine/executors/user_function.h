// The value of @USER: computed by the user's own function library, or asked for once a run.
#pragma once

#include "engine/core/state.h"

double USERPROMPT(ENGINESTATE& state, int count, const double arguments[]);
