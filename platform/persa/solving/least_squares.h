// Sums of squares, as the objectives of most fits: no search is needed where they are least, nor for what
// linear rows and bounds make of that, and none would be as exact.
#pragma once

#include "platform/persa/local/nonlinear_program.h"

namespace persa {

// False: the problem is none of these, or it can't be told so.
[[nodiscard]] bool solveLeastSquares(PROGRAM& program, RESULT& result);

} // namespace persa
