// How far objective coefficients and right-hand sides may move before the basis changes.
#pragma once

#include "engine/core/state.h"

void RANGEREPORT(ENGINESTATE& state);
