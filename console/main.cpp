// The command-line program: a session of the engine on the terminal, or on a script given as standard input.
#include <cstdio>
#include <memory>

#include "console/interrupts.h"
#include "engine/commands/startup.h"
#include "engine/core/state.h"

int main() {
  LISTENTOINTERRUPTS();
  auto state = std::make_unique<ENGINESTATE>();
  INIT(*state);
  const char* failure = nullptr;
  if (!TALMO(*state, nullptr))
    failure = "not enough memory";
  else if (std::fflush(stdout) != 0 || std::ferror(stdout))
    failure = "the output could not be written";
  if (failure) std::fprintf(stderr, "talmo: %s\n", failure);
  return failure != nullptr;
}
