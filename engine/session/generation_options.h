// Remembers the options that a generated model depends on, so that a change of one generates it again.
#pragma once

#include "engine/core/state.h"

void SAVEGENOPTS(ENGINESTATE& state);
bool GENOPTSCHANGED(const ENGINESTATE& state);
