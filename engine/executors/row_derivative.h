// The derivative of a generated row with respect to one of its variables, at the current values.
#pragma once

#include "engine/core/state.h"

// 0 done, 1 the row cannot be computed there. The variable keeps its value.
int NUMDERIV(WORKSPACE& work, ENGINESTATE& state, int row, int variable, double& derivative);
