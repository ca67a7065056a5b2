// The commands BIP, which sets the bound on integer solutions, and RANGE.
#pragma once

#include "engine/core/state.h"

void DOBIP(ENGINESTATE& state);
void DORANGE(ENGINESTATE& state);
