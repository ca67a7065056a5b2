#include "engine/executors/integrals.h"

#include <algorithm>
#include <cmath>

#include "engine/core/solution_values.h"
#include "engine/executors/XECUTES_P.h"
#include "engine/executors/held_variables.h"
#include "engine/messages/numbers.h"

// Simpson's rule, with the interval halved until the estimate settles. A few points may all lie where a wave
// or the tail of a density is 0, so that the first estimates agree on nothing.
double INTEGRALVALUE(ENGINESTATE& state, const double value[], const int number[], const int tag[],
                     int& status) {
  auto limit = [&](int i) { return tag[i] == TAG_NUMBER || tag[i] == TAG_VAR; };
  status = MSG_INTEGRALUSE;
  if (tag[0] != TAG_PROC || tag[1] != TAG_VAR || !limit(2) || !limit(3) || tag[4] != TAG_VAR) return -1;

  constexpr int FIRSTTEST = 6; // with 65 points
  const double a = value[2], width = value[3] - a;
  status = 0;
  HELDVARIABLES held(state);
  auto f = [&](double x) {
    if (status) return 0.0;
    held.put(number[1], x);
    status = XECUTESECTION(state, number[0]);
    // The procedure may give its result another name.
    if (status == 0 && ints(state, state.vars.VARSTATE)[number[4]] < VS_ASK) status = MSG_INTEGRALUSE;
    return READVALUE(state, number[4]);
  };
  const double ends = f(a) + f(a + width);
  double older = 0, newest = f(a + width / 2), estimate = 0;
  double divisor = 6, points = 1;
  for (int round = 1; round <= 12 && !status && !std::isnan(ends + newest); ++round) {
    const double previous = estimate;
    estimate = (ends + 2 * older + 4 * newest) / divisor;
    const double size = std::max(std::fabs(estimate), std::fabs(previous));
    if (round >= FIRSTTEST && size > 0 && std::fabs(estimate - previous) <= 1e-8 * size) break;
    if (round == 12) break;
    divisor *= 2;
    points *= 2;
    older += newest;
    newest = 0;
    for (double i = 1; i <= points && !status; ++i) newest += f(a + (2 * i - 1) * width / (2 * points));
  }
  return status ? 0 : std::isnan(ends + newest) ? NAN : width * estimate;
}
