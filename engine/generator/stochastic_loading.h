// Hands the solver library what is uncertain in the generated model and when it becomes known.
#pragma once

#include "engine/core/state.h"

// Without effect on an ordinary model. False: what went wrong has been reported.
[[nodiscard]] bool LOADUNCERTAINTY(ENGINESTATE& state);
