// Single values of the state for a program around the engine that does not know its layout.
#pragma once

#include "engine/core/state.h"

// Direction 1 stores the value in the item with this code, 0 reads it; `real` or `whole` carries it. 0: done,
// 1: there is no such code (reading it gives -1 in both), or it can't have this value. Counts of the model
// and places in memory can only be read.
[[nodiscard]] int LINKTOTALM(ENGINESTATE& state, int direction, int code, double& real, int& whole);
