/*
 * Turns the reason for a stop into a message and clears the flags that a stop leaves behind. The
 * results of a stopped solve are handled while an AFTERSOLVE lives: its constructor takes the
 * latched reason and the time limit out of the shared state, and its destructor puts them back.
 */
#include "engine/session/interrupts.h"

#include "engine/core/clock.h"
#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"

int STOPMESSAGE(int reason) {
  switch (reason) {
  case 0: return 0;
  case STOP_USER: return MSG_INTERRUPT;
  case STOP_TIME: return MSG_TIMELIMIT;
  default: return MSG_ITERATIONLIMIT;
  }
}

bool INTERRUPTED(ENGINESTATE& state) {
  int reason = POLLINTERRUPT(state);
  if (reason != 0) ERRMSH(state, STOPMESSAGE(reason));
  return reason != 0;
}

void CLEARSOLVEINTERRUPT(ENGINESTATE& state) {
  SETFEINTFLAG(0);
  state.progress.SOLVESTOP = false;
  state.progress.STOPREQUEST = 0;
  state.progress.INTLATCH = 0;
}

AFTERSOLVE::AFTERSOLVE(ENGINESTATE& state)
    : state_(state), reason_(state.progress.INTLATCH.exchange(0)), limit_(state.options.TIMLIM) {
  if (reason_ == STOP_USER) CLEARSOLVEINTERRUPT(state); // else the user's may be a new one
  state.progress.SOLVESTOP = false;
  state.options.TIMLIM = 0;
  // The limit passes to WRITELIMIT for this time; the destructor sets that to 0, not to an earlier
  // value.
  if (limit_ > 0) state.progress.WRITELIMIT = limit_;
}
AFTERSOLVE::~AFTERSOLVE() {
  state_.options.TIMLIM = limit_;
  if (limit_ > 0) state_.progress.WRITELIMIT = 0;
  // A reason of 0 is not written, so that an interrupt latched in the meantime is kept.
  if (reason_ != 0) state_.progress.INTLATCH = reason_;
}

bool ATWARNBOX(ENGINESTATE& state, std::string_view text) {
  const CLOCKHELD held(state);
  if (text.empty())
    return WARN(
        "TALMO has encountered an @WARN function in the model. Please press the OK button to continue, or "
        "press Cancel to halt the solver.");
  return WARN(text.substr(0, state.options.LINLEN - 1));
}
