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
  if (TALMO(*state, nullptr)) return 0;
  std::fprintf(stderr, "talmo: not enough memory\n");
  return 1;
}
