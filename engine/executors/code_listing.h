// Lists compiled code as a trace, an instruction a line.
#pragma once

#include "engine/core/state.h"

void LISTCODE(ENGINESTATE& state, BLOCK<int> code, int first, int last);

// All expressions of the model, each with its place in the code.
void LISTSUBMODEL(ENGINESTATE& state);
