#include "engine/session/interrupts.h"

#include <omp.h>

#include "engine/core/clock.h"
#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"

int POLLINTERRUPT(ENGINESTATE& state) {
  std::atomic<int>& latch = state.progress.INTLATCH;
  if (latch > 0 || omp_get_thread_num() != 0) return latch;
  double now = MONOTONICSECONDS();
  if (now - state.progress.LASTPOLL < 0.05) return 0;
  state.progress.LASTPOLL = now;
  PRINTB(); // whoever reads along sees how far a program has come

  int stop = 0;
  USERINTERRUPT(state.host.GUICONTEXT, stop);
  int reason = stop ? STOP_USER : TIMELIMITREACHED(state) ? STOP_TIME : 0;
  int none = 0;
  if (reason > 0) latch.compare_exchange_strong(none, reason);
  return latch;
}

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

bool TIMELIMITREACHED(ENGINESTATE& state) {
  return state.options.TIMLIM >= 1 && CLOCKGETRUNTIME(state) >= state.options.TIMLIM;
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
}
AFTERSOLVE::~AFTERSOLVE() {
  state_.options.TIMLIM = limit_;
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
