// The exception for a broken invariant of the engine. The command loop and the exported entries catch it,
// print message 9999, release the compiled model and go on.
#pragma once

#include <stdexcept>
#include <string>

struct ENGINEFAULT : std::runtime_error {
  explicit ENGINEFAULT(const std::string& where) : std::runtime_error(where) {}
};
