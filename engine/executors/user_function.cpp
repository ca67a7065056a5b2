#include "engine/executors/user_function.h"

#include <cmath>
#include <cstdio>
#include <vector>

#include "engine/executors/user_library.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/input.h"
#include "engine/session/output.h"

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
  for (int i = 0; i < count; i++) {
    // 0.1500E+01: the digits begin behind the point.
    double x = arguments[i], magnitude = std::fabs(x);
    int exponent = magnitude > 0 ? static_cast<int>(std::floor(std::log10(magnitude))) + 1 : 0;
    double mantissa = magnitude > 0 ? std::round(magnitude / std::pow(10.0, exponent) * 1e4) / 1e4 : 0;
    if (mantissa >= 1) {
      mantissa /= 10;
      exponent++;
    }
    char digits[40], line[60];
    std::snprintf(digits, sizeof digits, "%s%.4fE%+03d", x < 0 ? "-" : "", mantissa, exponent);
    std::snprintf(line, sizeof line, "   %12s", digits);
    WRITELINE(state, unit, line);
  }
  WRITEBLANKLINES(state, unit, 1);
  PRINTB();
}

} // namespace

double USERPROMPT(ENGINESTATE& state, int count, const double arguments[]) {
  if (state.host.MYUSERFN) {
    std::vector<double> copy(arguments, arguments + count);
    double result = 0;
    CALLMYUSER(state, count, copy.data(), result);
    return result;
  }
  if (state.host.USERANSWERED) return state.host.USERANSWER;
  if (state.options.TERSEO < 1) explain(state, count, arguments);
  state.io.CMDLEN = 0;
  PROMPTREAD(state, "Please input a value for @USER to return for this run:");
  double sign = GETCMDSIGN(state), value = 0;
  if (GETCMDNUMBER(state, value) != 0) value = 0;
  state.host.USERANSWER = sign < 0 ? -value : value;
  state.host.USERANSWERED = true;
  return state.host.USERANSWER;
}
