// A program that embeds the engine: it hands over a model text, solves it and reads a value back.
//
// What the engine asks of the program around it (callable/talmo.h) comes from console/frontend.cpp here;
// an own program supplies its own functions.
#include <cstdio>
#include <memory>

#include "engine/session/model_text.h"
#include "engine/commands/startup.h"
#include "engine/core/name_tables.h"
#include "engine/core/solution_values.h"
#include "engine/solver/SOLVER.h"

int main() {
  auto state = std::make_unique<ENGINESTATE>();
  WORKSPACE work;
  INIT(*state);
  state->host.HOSTMODE = HOST_CONSOLE;
  if (!CREATEWORKSPACE(work, 8'000'000)) return 1;
  INTMEM(work, *state);

  LOADMODEL(work, *state, "MAX = 20 * X + 30 * Y;\nX <= 50;\nX + 2 * Y <= 120;\n");
  state->options.TERSEO = 2; // nothing but errors is printed
  SOLVER(work, *state, {.mode = RUN_SOLVE});

  int variable;
  if (state->solution.SOLVALID && FINDNAMEINDEX(work, *state, "Y", variable) == NAME_SCALAR) {
    double value, redcost;
    GETVARBOUNDS(work, *state, variable, 1, value, redcost);
    std::printf("Objective %g with Y = %g\n", state->solution.OBJVALUE, value);
  }
  DELETEWORKSPACE(work);
}
