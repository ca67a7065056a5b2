// Makes each better solution of a running solve visible to the program that embeds the engine.
#include <algorithm>

#include "engine/core/numbering.h"
#include "engine/core/state.h"
#include "engine/hostcalls/hostcalls.h"

int STORENEWSOLUTION(int, void* user, double objective, const double* values) {
  ENGINESTATE& state = *static_cast<ENGINESTATE*>(user);
  if (state.progress.SOLVESTOP) return -1;
  state.progress.PROGOBJ = objective;
  const COLUMNORDER order(state);
  const USEDCOLUMNS used(state);
  auto value = reals(state, state.vars.VARPOINT);
  int columns = std::min(state.gen.NEXPVARS, state.gen.NVARS);
  for (int j = 0; j < columns; ++j)
    if (used.holds(j)) value[order.variable(j)] = values[j];
  return -state.progress.STOPREQUEST;
}
