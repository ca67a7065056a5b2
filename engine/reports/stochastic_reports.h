// What the solution report of a stochastic model tells besides: the stages, the random variables, the chance
// constraints, and every scenario.
#pragma once

#include <string_view>

#include "engine/core/state.h"

// The stage of every random variable, column and row; an asterisk marks those that the model leaves out.
void STAGINGREPORT(ENGINESTATE& state);

// What each random variable follows, and what its sample is like.
void RVDISTREPORT(ENGINESTATE& state);

// In how many scenarios each chance-constraint set fails, and its rows.
void CCPSETSREPORT(ENGINESTATE& state);

// The solution of every scenario. `all` false lists only variables that are not zero and rows without slack;
// the pattern chooses names. False: the user wants no more, or what went wrong has been reported.
bool SCENARIOREPORTS(ENGINESTATE& state, bool all, std::string_view pattern);
