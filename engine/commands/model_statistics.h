// The STATS command: figures of the generated model.
#pragma once

#include "engine/core/state.h"

void MODELSTATS(WORKSPACE& work, ENGINESTATE& state);
// 0: printed, 1: there is no generated model.
int MODELSTATSENTRY(WORKSPACE& work, ENGINESTATE& state, int unit);
