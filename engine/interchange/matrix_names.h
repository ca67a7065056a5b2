// The names that stand beside the generated model's matrix, as they are displayed but without blanks.
#pragma once

#include <string>
#include <vector>

#include "engine/core/state.h"

// One name for each column, or for each row; the first row is the objective, nameless where a model has none.
std::vector<std::string> GETNOPT(const ENGINESTATE& state, bool columns);
