// The integral of a function that the model defines by a PROCEDURE.
#pragma once

#include "engine/core/state.h"

// The arguments as the machine holds them: procedure, variable x, its two limits, variable with the result;
// each by value, number and tag (TAG_...). status: 0, or the message as a run's.
// Not a number: the procedure leaves the result without a value.
double INTEGRALVALUE(ENGINESTATE& state, const double value[], const int number[], const int tag[],
                     int& status);
