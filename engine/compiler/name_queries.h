// The name of a scalar variable by its number; "" for a number that is none.
#pragma once

#include <string>

struct ENGINESTATE;

std::string GTSCLR(const ENGINESTATE& state, int variable);
