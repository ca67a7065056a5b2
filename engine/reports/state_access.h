// Single values of the state for a program around the engine that does not know its layout.
#pragma once

#include "engine/core/state.h"

// Direction 1 stores the value in the item with this code, 0 reads it; `real` or `whole` carries it. Reading
// an unknown code gives -1 in both. Counts of the model and places in memory can be read only.
int LINKTOTALM(WORKSPACE& work, ENGINESTATE& state, int direction, int code, double& real, int& whole);
