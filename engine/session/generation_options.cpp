/*
 * Keeps a copy of the options in GENERATED and later compares it with the current ones, looking
 * only at those that OPTIONTABLE marks with `regenerates`.
 */
#include "engine/session/generation_options.h"

#include "engine/core/option_state.h"
#include "engine/session/options.h"

void SAVEGENOPTS(ENGINESTATE& state) {
  state.options.GENERATED = state.options;
}

bool GENOPTSCHANGED(const ENGINESTATE& state) {
  const OPTIONSTATE& options = state.options;
  for (int k = 1; k <= NOPTIONS; ++k)
    if (OPTIONTABLE[k].regenerates && OPTIONVALUEOF(options.GENERATED, k) != OPTIONVALUEOF(options, k))
      return true;
  return false;
}
