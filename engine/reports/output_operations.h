// What the output statements of DATA sections write after each solve.
#pragma once

#include "engine/core/state.h"

void RUNOUTPUTOPS(WORKSPACE& work, ENGINESTATE& state);
