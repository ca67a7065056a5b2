/*
 * Saves the options that a generated model depends on and tells whether they have changed since.
 * Both functions number them through eachoption, so a slot means the same option in each.
 */
#include "engine/generator/generation_options.h"

#include "engine/session/options.h"

namespace {
// Calls visit(slot, option) for the options that a generated model depends on.
template <class VISIT>
void eachoption(VISIT visit) {
  int slot = 0;
  for (int option = 1; option <= NOPTIONS; option++)
    if (OPTIONTABLE[option].regenerates) visit(++slot, option);
}
} // namespace

void SAVEGENOPTS(WORKSPACE&, ENGINESTATE& state) {
  GATHEROPTIONS(state);
  OPTIONSTATE& options = state.options;
  eachoption([&](int slot, int option) {
    options.GENOPTSAVEDI[slot] = options.IOPTVAL[option];
    options.GENOPTSAVEDD[slot] = options.DOPTVAL[option];
  });
}

bool GENOPTSCHANGED(const ENGINESTATE& state) {
  const OPTIONSTATE& options = state.options;
  // GENFORCE alone counts as a change. Nothing is gathered here: the values compared are those
  // already in the tables.
  bool changed = options.GENFORCE;
  eachoption([&](int slot, int option) {
    changed |= options.GENOPTSAVEDI[slot] != options.IOPTVAL[option] ||
               options.GENOPTSAVEDD[slot] != options.DOPTVAL[option];
  });
  return changed;
}
