/*
 * Keeps capitals and digits, drops blanks and closing parentheses, makes the rest _ and shields a
 * leading digit: 2b gives _2_.
 */
#include "engine/interchange/valid_names.h"

std::string MAKEVALIDNAME(std::string_view name) {
  std::string valid;
  for (char c : name) {
    if (c == ' ' || c == ')') continue;
    valid += (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ? c : '_';
  }
  if (!valid.empty() && valid[0] >= '0' && valid[0] <= '9') valid.insert(0, 1, '_');
  return valid;
}
