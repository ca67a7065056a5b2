/*
 * Yields the value of @USER from the first source that has one: the loaded user function, the
 * answer already held for this run, or a question at the prompt. The user function is called anew
 * each time with the arguments of that call, while the outcome of the prompt is kept in state.host
 * and serves later calls whatever their arguments.
 */
#include "engine/executors/user_function.h"

#include <cmath>
#include <vector>

#include "engine/core/option_state.h"
#include "engine/executors/user_library.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/input.h"
#include "engine/session/output.h"
#include "platform/numerics/formatted.h"

namespace {

void explain(ENGINESTATE& state, int count, const double arguments[]) {
  int unit = state.io.OUTFILE;
  const char* TEXT[] = {
      "  Call To @USER Function",
      "  ----------------------",
      "  The  @USER function may be replaced by a function of your",
      "  own design.  This  provides  you  with the ability to add",
      "  your own custom functions to the TALMO language. For more",
      "  information, please see the TALMO documentation.",
  };
  WRITEBLANKLINES(state, unit, 1);
  for (const char* line : TEXT) WRITELINE(state, unit, line);
  WRITEAPART(state, unit, "   Number of arguments:" + FMTFIXED(count, 4));
  WRITELINE(state, unit, "  Argument Values:");
  for (int i = 0; i < count; ++i) {
    // 0.1500E+01: the digits begin behind the point.
    double x = arguments[i], magnitude = std::fabs(x);
    // 1.5 has the logarithm 0.18, so its exponent is 1 and its mantissa 0.15. Zero has no
    // logarithm and gets 0 for both.
    int exponent = magnitude > 0 ? int(std::floor(std::log10(magnitude))) + 1 : 0;
    double mantissa = magnitude > 0 ? std::round(magnitude / std::pow(10.0, exponent) * 1e4) / 1e4 : 0;
    // Rounding to four digits can carry up to 1: 0.99996 gives 1.0000 with exponent 0 and is
    // written as 0.1000E+01.
    if (mantissa >= 1) {
      mantissa /= 10;
      ++exponent;
    }
    const std::string digits = FORMATTED("%s%.4fE%+03d", x < 0 ? "-" : "", mantissa, exponent);
    WRITELINE(state, unit, "   " + FLUSHRIGHT(digits, 12));
  }
  WRITEBLANKLINES(state, unit, 1);
  PRINTB();
}

} // namespace

double USERPROMPT(ENGINESTATE& state, int count, const double arguments[]) {
  if (state.host.MYUSERFN) {
    // The function takes a pointer through which it could write, so it works on a copy and the
    // caller's constant arguments stay as they are.
    std::vector<double> copy(arguments, arguments + count);
    double result = 0;
    CALLMYUSER(state, count, copy.data(), result);
    return result;
  }
  if (state.host.USERANSWERED) return state.host.USERANSWER;
  if (state.options.TERSEO < 1) explain(state, count, arguments);
  const IOSTATE& io = state.io;
  const int source = io.INUNIT;
  state.io.CMDLEN = 0;
  PROMPTREAD(state, "Please input a value for @USER to return for this run:");
  if (io.CMDLEN == 0 &&
      (io.INPUTENDED || io.INUNIT != source)) { // nobody answers: the work ends, as for a `?`
    int none = 0;
    // Only a latch that is still 0 is set, so a reason to stop that is already there is kept.
    state.progress.INTLATCH.compare_exchange_strong(none, STOP_USER);
    return NAN;
  }
  double sign = GETCMDSIGN(state), value = 0;
  if (!GETCMDNUMBER(state, value)) value = 0;
  state.host.USERANSWER = sign < 0 ? -value : value;
  state.host.USERANSWERED = true;
  return state.host.USERANSWER;
}
