// Fills in the pieces in braces of a message's text.
#pragma once

#include <string>
#include <vector>

#include "engine/core/state.h"

// The lines of a text of the catalogue, with the arguments that the state holds.
std::vector<std::string> MESSAGELINES(ENGINESTATE& state, const char* text);
