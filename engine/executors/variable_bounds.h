// How a model narrows the bounds of its variables.
#pragma once

#include "engine/core/bounds.h"
#include "engine/messages/numbers.h"

// Narrows a variable's bounds; those that it has from the start are replaced. 0 and minus infinity free it.
// A failure changes nothing.
FAILURE SETVARBOUNDS(ENGINESTATE& state, int variable, double lower, double upper);
