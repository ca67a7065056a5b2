// The solver log and the file of solver parameters.
#pragma once

#include <string_view>

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

void DOPARAMFILE(ENGINESTATE& state); // the SOLVERPAR command
void DOSOLVERLOG(ENGINESTATE& state); // the SOLVERLOG command
[[nodiscard]] bool SETPARAMFILE(ENGINESTATE& state, std::string_view name);
FAILURE SETSOLVERLOG(ENGINESTATE& state, std::string_view name);
FAILURE ATTACHSOLVERLOG(ENGINESTATE& state);
// A run's log takes the place of the last one with its first line, so that people can follow it.
void BEGINSOLVERLOG(ENGINESTATE& state);
void ADDTOSOLVERLOG(ENGINESTATE& state, std::string_view line);
void ENDSOLVERLOG(ENGINESTATE& state); // tells if not all could be written
