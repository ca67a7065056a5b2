#include "engine/session/generation_options.h"

#include <algorithm>

#include "engine/session/options.h"

void SAVEGENOPTS(WORKSPACE&, ENGINESTATE& state) {
  GATHEROPTIONS(state);
  OPTIONSTATE& options = state.options;
  std::copy(std::begin(options.IOPTVAL), std::end(options.IOPTVAL), options.GENOPTSAVEDI);
  std::copy(std::begin(options.DOPTVAL), std::end(options.DOPTVAL), options.GENOPTSAVEDD);
}

bool GENOPTSCHANGED(const ENGINESTATE& state) {
  const OPTIONSTATE& options = state.options;
  for (int k = 1; k <= NOPTIONS; k++)
    if (OPTIONTABLE[k].regenerates &&
        (options.GENOPTSAVEDI[k] != options.IOPTVAL[k] || options.GENOPTSAVEDD[k] != options.DOPTVAL[k]))
      return true;
  return false;
}
