// The model as the solver library holds it, read back as a matrix by columns into state.gen.RB...
#pragma once

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

FAILURE GETSOLVERMODEL(ENGINESTATE& state);
void RLSREADBACKBLKS(ENGINESTATE& state);
