// Sums of squares that are least where no bound or row is in the way, as those of most fits: no search is
// needed for them, and none would be as exact.
#pragma once

#include "platform/persa/local/nonlinear_program.h"

namespace persa {

// False: the problem is none of these.
[[nodiscard]] bool solveLeastSquares(PROGRAM& program, RESULT& result);

} // namespace persa
