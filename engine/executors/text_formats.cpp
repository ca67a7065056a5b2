/*
 * Turns the formats that users write into ones fit for printf-style output, and applies them to a
 * single number or text. OUTPUTFORMAT completes the format, FIXCFORMAT has to accept it, and only
 * then may SPRINTFDBL or SPRINTFC use it, because the conversion must match the type of the
 * argument.
 */
#include "engine/executors/text_formats.h"

#include <algorithm>
#include <cstring>

#include "engine/core/text_scanners.h"
#include "platform/numerics/formatted.h"

namespace {
template <class VALUE>
std::string formatted(const std::string& format, VALUE value) {
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wformat-nonliteral"
  return FORMATTED(format.c_str(), value);
#pragma GCC diagnostic pop
}
} // namespace

std::string OUTPUTFORMAT(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  text = text.substr(0, text.find_last_not_of(' ') + 1);
  std::string format = text.starts_with('%') ? "" : "%";
  format += text;
  return format.substr(0, 31);
}

bool FIXCFORMAT(std::string& format, bool numeric) {
  if (format.empty() || format[0] != '%') return false;
  size_t i = 1;
  auto digits = [&] {
    const size_t start = i;
    while (i < format.size() && format[i] >= '0' && format[i] <= '9') ++i;
    return i - start;
  };
  if (i < format.size() && std::strchr(" -+#", format[i])) ++i;
  if (digits() > 2) return false;
  if (i < format.size() && format[i] == '.') {
    ++i;
    if (digits() > 2) return false;
  }
  // Exactly one character may be left, the conversion: "%8.2F" passes and becomes "%8.2f", while
  // "%100f" already failed on its three digits.
  if (i + 1 != format.size()) return false;
  char& conversion = format[i];
  if (conversion == 'F') conversion = 'f';
  if (conversion == 'S') conversion = 's';
  return numeric ? std::strchr("feEgG", conversion) != nullptr : conversion == 's';
}

std::string SPRINTFDBL(const std::string& format, double value) {
  // Negative zero equals 0 too, so it is printed without a minus sign.
  return formatted(format, value == 0 ? 0.0 : value);
}
// Widths count characters, not bytes: another text of as many takes the place first.
std::string SPRINTFC(const std::string& format, const std::string& text) {
  std::string field = formatted(format, std::string(CHARACTERCOUNT(text), 'x').c_str());
  // With "%5s" and a text of three characters the field is two blanks and "xxx", so three
  // characters go in at place 2. If no x is left, as with "%.0s", the field stays as it is.
  const size_t first = std::min(field.find('x'), field.size()), count = field.find_last_of('x') + 1 - first;
  return first == field.size() ? field : field.replace(first, count, FIRSTCHARACTERS(text, count));
}

bool ISNONE(std::string_view text) {
  static const char none[] = "NONE";
  if (text.size() != 4) return false;
  for (int i = 0; i < 4; ++i)
    if ((text[i] & ~0x20) != none[i]) return false;
  return true;
}
