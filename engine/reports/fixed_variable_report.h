// The variables that generation has fixed, each with its value and the row that fixed it.
#pragma once

#include "engine/core/state.h"

void FIXEDVARREPORT(ENGINESTATE& state);
