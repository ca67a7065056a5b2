// The commands BIP, which sets the bound on integer solutions, and RANGE.
#pragma once

#include "engine/core/state.h"

void DOBIP(WORKSPACE& work, ENGINESTATE& state);
void DORANGE(WORKSPACE& work, ENGINESTATE& state);
