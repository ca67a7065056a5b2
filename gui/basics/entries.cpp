/*
 * Turns typed text into numbers: `parse` sorts out None, empty and unreadable text, and the two
 * readers then add their own limits, giving -1 with `isBad` set.
 */
#include "gui/basics/entries.h"

#include <cmath>
#include <limits>

namespace {

// Reads the whole text; blanks may stand before the number, nothing behind it.
template <class READ>
auto parse(const QString& text, bool& isNone, bool& isBad, READ read) -> decltype(read("", nullptr)) {
  isBad = false;
  isNone = IsNoneText(text);
  std::string typed = text.toStdString();
  if (isNone || typed.empty()) return 0;
  char* end;
  auto value = read(typed.c_str(), &end);
  if (*end == '\0' && end != typed.c_str()) return value;
  isBad = true;
  return -1;
}

} // namespace

bool IsNoneText(const QString& text) {
  QString word = text.trimmed().toUpper();
  return word == "N" || word == "NO" || word == "NON" || word == "NONE";
}

int ParseIntOrNone(const QString& text, bool& isNone, bool& isBad) {
  long value =
      parse(text, isNone, isBad, [](const char* typed, char** end) { return std::strtol(typed, end, 10); });
  // Where long has 64 bits, 3000000000 is read well but doesn't survive the cast to int, so it is
  // refused.
  isBad = isBad || value != int(value);
  return isBad ? -1 : int(value);
}

double ParseDoubleOrNone(const QString& text, bool& isNone, bool& isBad) {
  constexpr double LARGEST = 1e200;
  double value =
      parse(text, isNone, isBad, [](const char* typed, char** end) { return std::strtod(typed, end); });
  // Asked this way round, the test refuses a typed "nan" too, as comparisons with it are false.
  isBad = isBad || !(std::fabs(value) <= LARGEST);
  return isBad ? -1 : value;
}

bool IsValueChanged(double value, double stored) {
  if (value == stored) return false;
  // No ratio can be formed with zero, so here the difference itself counts.
  if (stored == 0) return std::fabs(value) >= 1e-10;
  double ratio = value / stored;
  return !(ratio > 0.9999999999 && ratio < 1.0000000001);
}
