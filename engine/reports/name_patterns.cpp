/*
 * Checks a name, both without its blanks and cut off before its "(", against the blank-separated
 * words of a pattern, and stops at the first word that fits.
 */
#include "engine/reports/name_patterns.h"

#include <algorithm>
#include <string>

namespace {

bool wordMatches(std::string_view word, std::string_view name) {
  size_t star = word.find('*');
  if (star == std::string_view::npos) return word == name;
  std::string_view start = word.substr(0, star), end = word.substr(star + 1);
  // The size check keeps the two parts from sharing characters: A*A matches AA but not A. A second
  // * is an ordinary character.
  return name.size() >= start.size() + end.size() && name.starts_with(start) && name.ends_with(end);
}

} // namespace

bool WRITEWORDS(std::string_view pattern, std::string_view name) {
  std::string bare(name);
  std::erase(bare, ' ');
  std::string_view stem = std::string_view(bare).substr(0, bare.find('('));
  bool any = false;
  for (size_t first = pattern.find_first_not_of(' '); first != std::string_view::npos;) {
    size_t end = std::min(pattern.find(' ', first), pattern.size());
    std::string_view word = pattern.substr(first, end - first);
    if (wordMatches(word, bare) || wordMatches(word, stem)) return true;
    any = true;
    first = pattern.find_first_not_of(' ', end);
  }
  return !any;
}
