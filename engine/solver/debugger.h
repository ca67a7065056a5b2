// Finds out why a model is infeasible or unbounded: the DEBUG command and @DEBUG.
#pragma once

#include <vector>

#include "engine/core/state.h"

// Generates and solves the model, or the submodels, and prints a smallest set of rows and bounds that cannot
// hold together, or of variables that grow without end.
void DODEBUG(ENGINESTATE& state, bool wholemodel, const std::vector<int>& submodels);
