// Solves the model that the generator has loaded into the solver library and brings the solution back.
#pragma once

#include "engine/core/state.h"

void SOLVEIT(ENGINESTATE& state);
