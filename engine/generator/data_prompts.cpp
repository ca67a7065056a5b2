/*
 * Asks for the values that a model leaves to its user and stores them in VARVALUE. PROMPTVALUES
 * walks through the list for data or for starting values and stops at the first cancelled
 * question; PROMPTONEVALUE puts a single question, in a dialog or as a line of input. A variable
 * that already has a value is passed over.
 */
#include "engine/generator/data_prompts.h"

#include <cmath>

#include "engine/core/clock.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "engine/messages/errmsh.h"
#include "engine/session/input.h"
#include "engine/session/output.h"

namespace {

// Nothing but a number, with or without a sign.
bool readNumber(ENGINESTATE& state, double& value) {
  const double sign = GETCMDSIGN(state);
  if (GETCMDNUMBER(state, value) != 0) return false;
  if (sign == -1) value = -value;
  // Only blanks may be left behind the number, in which case a space comes back.
  int behind = state.io.CMDPOS - 1;
  return NEXTNONBLANK(state.io.CMDLINE, behind, state.io.CMDLEN) == ' ';
}

// What can't be used is asked for again; but a program that gives the same answer twice would always do so.
bool readAnswer(ENGINESTATE& state, std::string_view question, double& value) {
  const IOSTATE& io = state.io;
  std::string last;
  // The refused line is copied after the body and before the next read replaces it. In the first
  // round last is still empty.
  for (;; last = io.CMDLINE) {
    PROMPTREAD(state, question);
    // An empty answer cancels the question.
    if (io.CMDLEN < 1) return false;
    if (readNumber(state, value)) return true;
    if (state.host.HOSTMODE != HOST_PROGRAM) {
      WRITEAPART(state, io.OUTFILE, "Invalid number, please retry!");
      continue;
    }
    ERRMSH(state, MSG_PARAMETERVALUE);
    if (io.CMDLINE == last) return false;
  }
}

} // namespace

int PROMPTVALUES(WORKSPACE& work, ENGINESTATE& state, int which) {
  const bool data = which == PROMPT_DATA;
  if (state.io.INUNIT == state.io.TERMUNIT && state.host.HOSTMODE == HOST_CONSOLE)
    WRITEAPART(state, state.io.OUTFILE,
               data ? " Please input data values for the following variables:"
                    : " Please input starting values for the following variables:");
  int count = data ? state.vars.NDATAPROMPTS : state.vars.NINITPROMPTS;
  for (int i = 1; i <= count; i++) {
    int variable = ints(work, state, data ? state.vars.DATAPROMPTS : state.vars.INITPROMPTS)[i];
    // A fixed variable needs no starting value.
    if (!data && ints(work, state, state.vars.VARSTATE)[variable] >= VS_FIXED) continue;
    // Values entered before the cancellation stay stored.
    if (PROMPTONEVALUE(work, state, variable, which) != 0) return 1;
  }
  return 0;
}

int PROMPTONEVALUE(WORKSPACE& work, ENGINESTATE& state, int variable, int which) {
  constexpr int CANCELLED = 1;
  double value = reals(work, state, state.vars.VARVALUE)[variable];
  // A size of INF or more means that no value is known; not-a-number fails the test too and is
  // asked for.
  if (std::fabs(value) < state.options.INF) return 0; // it has one
  // Two columns are kept free for the question mark and its space.
  std::string name = VARNAME(work, state, variable, state.options.LINLEN - 2);
  const CLOCKHELD held(state);
  if (asksInDialogs(state.host.HOSTMODE)) {
    bool cancelled = false;
    GETRTIC(name, which, value, cancelled);
    if (cancelled) return CANCELLED;
  } else if (!readAnswer(state, name + " ?", value)) {
    return CANCELLED;
  }
  // Reached only with an accepted answer, so a cancelled question leaves the variable without a
  // value.
  reals(work, state, state.vars.VARVALUE)[variable] = value;
  return 0;
}
