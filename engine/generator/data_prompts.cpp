#include "engine/generator/data_prompts.h"

#include <cmath>

#include "engine/core/clock.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "engine/session/input.h"
#include "engine/session/output.h"

int PROMPTVALUES(WORKSPACE& work, ENGINESTATE& state, int which) {
  const bool data = which == PROMPT_DATA;
  if (state.io.INUNIT == state.io.TERMUNIT && state.host.HOSTMODE == HOST_CONSOLE)
    WRITEAPART(state, state.io.OUTFILE,
               data ? " Please input data values for the following variables:"
                    : " Please input starting values for the following variables:");
  int count = data ? state.vars.NDATAPROMPTS : state.vars.NINITPROMPTS;
  for (int i = 1; i <= count; i++) {
    int variable = ints(work, state, data ? state.vars.DATAPROMPTS : state.vars.INITPROMPTS)[i];
    if (!data && ints(work, state, state.vars.VARSTATE)[variable] >= VS_FIXED) continue;
    if (PROMPTONEVALUE(work, state, variable, which) != 0) return 1;
  }
  return 0;
}

int PROMPTONEVALUE(WORKSPACE& work, ENGINESTATE& state, int variable, int which) {
  constexpr int CANCELLED = 1;
  double value = reals(work, state, state.vars.VARVALUE)[variable];
  if (std::fabs(value) < state.options.INF) return 0; // it has one
  std::string name = VARNAME(work, state, variable, state.options.LINLEN - 2);
  const CLOCKHELD held(state);
  if (asksInDialogs(state.host.HOSTMODE)) {
    bool cancelled = false;
    GETRTIC(name, which, value, cancelled);
    if (cancelled) return CANCELLED;
  } else {
    for (;;) {
      PROMPTREAD(state, name + " ?");
      if (state.io.CMDLEN < 1) return CANCELLED;
      double sign = GETCMDSIGN(state);
      if (GETCMDNUMBER(state, value) == 0) {
        if (sign == -1) value = -value;
        break;
      }
      WRITEAPART(state, state.io.OUTFILE, "Invalid number, please retry!");
    }
  }
  reals(work, state, state.vars.VARVALUE)[variable] = value;
  return 0;
}
