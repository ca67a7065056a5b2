// Type and bounds of the solver's columns.
#pragma once

#include "engine/core/state.h"

// Fills VARTYPECHAR, COLLOWER and COLUPPER, with a spare column behind the last, and counts the integer ones.
void BUILDVTYPEARRAY(ENGINESTATE& state);
