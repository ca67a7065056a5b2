// The constraints that keep matrices of variables semidefinite: @POSD.
#pragma once

#include <string>

#include "engine/core/state.h"

enum { EXPAND_DONE = 0, EXPAND_NOMATRIX = 2 };
// Adds them behind the model's own constraints. EXPAND_NOMATRIX: the elements of one are neither a whole
// square nor one of its triangles.
[[nodiscard]] int EXPANDPOSD(ENGINESTATE& state);
// "@POSD( X)" for a constraint that has been added for it.
std::string POSDTEXT(const ENGINESTATE& state, int constraint);
