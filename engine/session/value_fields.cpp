/*
 * Turns numbers into report cells of a fixed width. FORMATVALUEFIELD first replaces values that
 * cannot or should not be printed, has generalForm write the digits, and pads the result with
 * blanks; SOLUTIONCELL builds on it for solution tables.
 */
#include "engine/session/value_fields.h"

#include <charconv>
#include <cmath>
#include <string_view>

#include "engine/core/option_state.h"
#include "engine/core/state.h"

namespace {

constexpr int EXPONENTWIDTH = 4; // "E+02"

// The value with so many significant digits: 42.50000, 0.5000000E-01, 0.1000000-119.
std::string generalForm(double value, int digits, bool& fixed) {
  char scientific[40];
  auto end = std::to_chars(scientific, scientific + sizeof scientific, std::fabs(value),
                           std::chars_format::scientific, digits - 1);
  std::string_view text(scientific, end.ptr - scientific);
  size_t e = text.find('e');
  std::string mantissa(1, text[0]);
  if (digits > 1) mantissa += text.substr(2, e - 2);
  int exponent = 0; // of 0.ddd
  // The point moves from behind the first digit to before it, hence the 1: 42.5 is 4.25e+01 and
  // becomes 0.425 with exponent 2.
  if (value != 0) exponent = std::stoi(std::string(text.substr(e + 1))) + 1;

  std::string result = value < 0 ? "-" : "";
  // With 7 digits, exponent 2 gives 42.50000, while 0.05 has exponent -1 and needs the E form.
  // Zero takes the E form too.
  fixed = value != 0 && exponent >= 0 && exponent <= digits;
  if (fixed) {
    result += exponent == 0 ? "0" : mantissa.substr(0, exponent);
    return result + '.' + mantissa.substr(exponent);
  }
  std::string power = std::to_string(std::abs(exponent));
  if (power.size() < 2) power.insert(0, 1, '0');
  result += "0." + mantissa;
  // Dropping the E for three digits keeps the exponent four characters wide: E-01, but -119.
  if (power.size() == 2) result += 'E';
  return result + (exponent < 0 ? '-' : '+') + power;
}

} // namespace

std::string FORMATVALUEFIELD(const ENGINESTATE& state, double value, int width, bool align) {
  int digits = state.options.PRECIS;
  // The longest text is a sign, "0.", the digits and four characters of exponent, so from here on
  // the padding cannot be negative.
  if (width < digits + 7) return {};
  // Written with a negation so that a NaN, which fails every comparison, becomes zero as well.
  if (!(std::fabs(value) > state.options.CUTOFF)) value = 0;
  // An infinity would come out of to_chars as "inf", without the 'e' that generalForm looks for.
  if (std::isinf(value)) value = std::copysign(ENGINEINF, value);
  bool fixed;
  std::string text = generalForm(value, digits, fixed);
  int before = width - int(text.size());
  // A three-digit exponent carries no letter and is aligned like a number without one.
  bool exponentEnds = text.size() > EXPONENTWIDTH && text[text.size() - EXPONENTWIDTH] == 'E';
  if (align && !exponentEnds && before >= EXPONENTWIDTH)
    return std::string(before - EXPONENTWIDTH, ' ') + text + std::string(EXPONENTWIDTH, ' ');
  return std::string(before, ' ') + text;
}

std::string SOLUTIONCELL(const ENGINESTATE& state, double value) {
  std::string field = FORMATVALUEFIELD(state, value, SOLUTIONCELLWIDTH(state), true);
  // Only zero ends this way, and four blanks keep the cell's width.
  if (field.ends_with("E+00")) field.replace(field.size() - 4, 4, 4, ' ');
  return field;
}

int SOLUTIONCELLWIDTH(const ENGINESTATE& state) {
  return state.options.PRECIS + 13;
}
