// The name of a set's member as one text: the names of its parts with three blanks between them.
#pragma once

#include <string>

#include "engine/core/state.h"

std::string BUILDMEMBERNAME(const ENGINESTATE& state, int set, int member);
