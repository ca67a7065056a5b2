/*
 * Decides whether running work must end: thread 0 polls the host and the clock, and the first
 * reason found is latched for callers on other threads to read.
 */
#include "engine/core/stops.h"

#include <omp.h>

#include "engine/core/clock.h"
#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/hostcalls/hostcalls.h"

int POLLINTERRUPT(ENGINESTATE& state) {
  std::atomic<int>& latch = state.progress.INTLATCH;
  if (latch > 0 || omp_get_thread_num() != 0) return latch;
  double now = MONOTONICSECONDS();
  // Within 0.05 seconds of the last poll the host is not asked, so inner loops can call this
  // often.
  if (now - state.progress.LASTPOLL < 0.05) return 0;
  state.progress.LASTPOLL = now;
  PRINTB(); // whoever reads along sees how far a program has come

  int stop = 0;
  USERINTERRUPT(state.host.GUICONTEXT, stop);
  int reason = stop ? STOP_USER : TIMELIMITREACHED(state) ? STOP_TIME : 0;
  int none = 0;
  // Succeeds only while the latch is 0, so an earlier reason is kept and returned.
  if (reason > 0) latch.compare_exchange_strong(none, reason);
  return latch;
}

bool TIMELIMITREACHED(ENGINESTATE& state) {
  return state.options.TIMLIM >= 1 && CLOCKGETRUNTIME(state) >= state.options.TIMLIM;
}
