// The generated model as text of the modelling language, which compiles again.
#pragma once

#include "engine/core/state.h"

// `nonlinear`: only the rows that are not linear.
void FORMULATIONREPORT(ENGINESTATE& state, bool nonlinear);
