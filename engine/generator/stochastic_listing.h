// What a trace tells about a stochastic model; without effect on an ordinary one, and without a trace.
#pragma once

#include "engine/core/state.h"

// Which stage variables and constraints belong to.
void PRINTSPSTAGES(ENGINESTATE& state);

// That, and everything else that the solver library is given.
void PRINTSPDATA(ENGINESTATE& state);
