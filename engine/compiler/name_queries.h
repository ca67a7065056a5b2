// The name of a scalar variable by its number; "" for a number that is none.
#pragma once

#include <string>

struct ENGINESTATE;
struct WORKSPACE;

std::string GTSCLR(WORKSPACE& work, const ENGINESTATE& state, int variable);
