// The solver log and the file of solver parameters.
#pragma once

#include <string_view>

#include "engine/core/state.h"

void DOPARAMFILE(ENGINESTATE& state); // the SOLVERPAR command
void DOSOLVERLOG(ENGINESTATE& state); // the SOLVERLOG command
bool SETPARAMFILE(ENGINESTATE& state, std::string_view name);
// 0 done, 1 the file cannot be written, 2 the library refused.
int SETSOLVERLOG(ENGINESTATE& state, std::string_view name);
int ATTACHSOLVERLOG(ENGINESTATE& state);
// A run's log takes the place of the last one with its first line, so that people can follow it.
void BEGINSOLVERLOG(ENGINESTATE& state);
void ADDTOSOLVERLOG(ENGINESTATE& state, std::string_view line);
void ENDSOLVERLOG(ENGINESTATE& state); // tells if not all could be written
