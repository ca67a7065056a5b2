/*
 * Gets values for the variables that wait in DATAPROMPTS or INITPROMPTS and stores them in
 * VARPOINT. PROMPTVALUES walks through one of the two lists and leaves each variable to askOne, or
 * to standIn when the run asks nothing. askOne uses a dialog or the command line, depending on the
 * host. The list is released after one pass, so a later call finds it empty and succeeds at once.
 */
#include "engine/session/data_prompts.h"

#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "engine/messages/errmsh.h"
#include "engine/session/input.h"
#include "engine/session/output.h"

namespace {

// Nothing but a number, with or without a sign.
[[nodiscard]] bool readNumber(ENGINESTATE& state, double& value) {
  const double sign = GETCMDSIGN(state);
  if (!GETCMDNUMBER(state, value)) return false;
  if (sign == -1) value = -value;
  // NEXTNONBLANK looks from the position behind the one it is given, hence the step back. A blank
  // as its result means that nothing follows; "12 X" is refused although 12 was read.
  int behind = state.io.CMDPOS - 1;
  return NEXTNONBLANK(state.io.CMDLINE, behind, state.io.CMDLEN) == ' ';
}

// What can't be used is asked for again; but a program that gives the same answer twice would always do so.
[[nodiscard]] bool readAnswer(ENGINESTATE& state, std::string_view question, double& value) {
  const IOSTATE& io = state.io;
  std::string last;
  for (;; last = io.CMDLINE) {
    PROMPTREAD(state, question);
    // An empty answer cancels; it isn't counted as an invalid number.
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

// False: cancelled.
[[nodiscard]] bool askOne(ENGINESTATE& state, int variable, int which) {
  double value = reals(state, state.vars.VARPOINT)[variable];
  // A magnitude of ENGINEINF or more marks a value that is still open.
  if (std::fabs(value) < ENGINEINF) return true; // it has one
  // The two characters kept free are for the " ?" that is put behind the name.
  std::string name = VARNAME(state, variable, state.options.LINLEN - 2);
  // Lives until the function returns, and so spans the wait for the answer in both branches.
  const CLOCKHELD held(state);
  if (asksInDialogs(state.host.HOSTMODE)) {
    bool cancelled = false;
    GETRTIC(name, which, value, cancelled);
    if (cancelled) return false;
  } else if (!readAnswer(state, name + " ?", value)) {
    return false;
  }
  // Written only after an answer; a cancelled question leaves the value open.
  reals(state, state.vars.VARPOINT)[variable] = value;
  chars(state, state.vars.VARANSWER)[variable] = ANSWER_FOUND;
  return true;
}

// A run that asks nothing goes on with a number that does no harm.
void standIn(ENGINESTATE& state, int variable) {
  reals(state, state.vars.VARPOINT)[variable] = 1;
  state.program.UNASKED = true;
}

} // namespace

bool PROMPTVALUES(ENGINESTATE& state, int which) {
  const bool data = which == PROMPT_DATA;
  BLOCK<int>& prompts = data ? state.vars.DATAPROMPTS : state.vars.INITPROMPTS;
  int& count = data ? state.vars.NDATAPROMPTS : state.vars.NINITPROMPTS;
  if (count < 1) return true;
  const bool asks = !state.solution.ASKSNOTHING;
  // The heading is for somebody who types at the console; a script or another host gets the bare
  // questions.
  if (asks && state.io.INUNIT == state.io.TERMUNIT && state.host.HOSTMODE == HOST_CONSOLE)
    WRITEAPART(state, state.io.OUTFILE,
               data ? " Please input data values for the following variables:"
                    : " Please input starting values for the following variables:");
  bool answered = true;
  for (int i = 1; i <= count && answered; ++i) {
    const int variable = ints(state, prompts)[i];
    // A fixed variable needs no starting value. Data are asked for whatever the state of the
    // variable is.
    if (!data && ints(state, state.vars.VARSTATE)[variable] >= VS_FIXED) continue;
    if (asks)
      answered = askOne(state, variable, which);
    else
      standIn(state, variable);
  }
  // Released after a cancelled pass too, so the variables behind the cancelled one aren't asked
  // for later.
  RLSBLK(state, prompts);
  count = 0;
  if (!answered) ERRMSH(state, MSG_INTERRUPT);
  return answered;
}
