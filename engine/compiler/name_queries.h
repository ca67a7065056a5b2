// Names of the compiled model by their numbers; "" for a number that is none.
#pragma once

#include <string>

struct ENGINESTATE;
struct WORKSPACE;

std::string GTSCLR(WORKSPACE& work, const ENGINESTATE& state, int variable);   // a scalar variable
std::string GTROWN(WORKSPACE& work, const ENGINESTATE& state, int constraint); // a named constraint
