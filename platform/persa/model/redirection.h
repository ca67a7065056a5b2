// Packages call some functions by names that the program around them may have, too, or that would end it.
// They are led to others.
#pragma once

#include <span>
#include <string_view>

namespace persa {

struct REDIRECTION {
  std::string_view name;
  void* function;
};

// For all loaded libraries whose file names begin so. They have to stay loaded.
void redirect(std::span<const std::string_view> libraries, std::span<const REDIRECTION> redirections);

} // namespace persa
