// The data source that the database link holds open.
#pragma once

#include <string_view>

#include "engine/core/state.h"

bool SAMEDBSOURCE(WORKSPACE& work, const ENGINESTATE& state, std::string_view source); // case counts
