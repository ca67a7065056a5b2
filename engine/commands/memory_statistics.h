// The MEM command: how much of the work area the model uses.
#pragma once

#include "engine/core/state.h"

void PRINTMEMSTATS(ENGINESTATE& state);
