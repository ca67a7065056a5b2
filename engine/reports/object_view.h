// The outline of the model: its sets with their attributes, its rows and its scalar variables, as the window
// program shows them in a tree.
#pragma once

#include "engine/core/state.h"

void BUILDOUTLINE(ENGINESTATE& state); // fills state.output.OBJVWENTRIES
