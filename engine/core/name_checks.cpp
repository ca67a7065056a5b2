/*
 * Rewrites a name in place and reports whether it had to change. TAKEOUTSIDENAME makes the changes
 * it tolerates first, so NORMALIZENAME then objects only to other signs or excess length.
 */
#include "engine/core/name_checks.h"

#include "engine/core/name_tables.h"

namespace {

// A letter beyond A to Z becomes one "_", however many bytes it has. Answers whether there was any.
bool replaceLetters(std::string& text) {
  // Drops UTF-8 continuation bytes, so one lead byte is left for each letter.
  std::erase_if(text, [](char c) { return (c & 0xC0) == 0x80; });
  bool found = false;
  for (char& c : text)
    if (c & 0x80) c = '_', found = true;
  return found;
}

} // namespace

bool NORMALIZENAME(std::string& text, bool leaddigit) {
  size_t start = text.find_first_not_of(' ');
  // Blank text stays as it is and counts as valid.
  if (start == std::string::npos) return true;
  text.erase(0, start);
  bool valid = !replaceLetters(text) && text.size() <= NAMEWIDTH;
  if (leaddigit && text[0] >= '0' && text[0] <= '9') {
    text.insert(0, 1, '_');
    valid = false;
  }
  if (text.size() > NAMEWIDTH) text.resize(NAMEWIDTH);
  for (char& c : text) {
    char name = UPCASECHAR(c);
    if (!((name >= 'A' && name <= 'Z') || (name >= '0' && name <= '9'))) name = '_';
    valid = valid && name == c;
    c = name;
  }
  return valid;
}

bool TAKEOUTSIDENAME(std::string& name) {
  UPCASELINE(name);
  replaceLetters(name);
  return !name.empty() && NORMALIZENAME(name, false);
}
