// Prints the scalar instruction lists for a trace.
#pragma once

#include "engine/core/state.h"

void DUMPSCALARMODEL(ENGINESTATE& state);
