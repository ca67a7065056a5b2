/*
 * Carries figures and log lines from the solver library into the engine state and takes the wish
 * to stop back to it. PROGRESSCALLBACK copies what the library knows into state.progress, redraws
 * the status window and then asks stopWanted, as the loading and interrupt callbacks do after
 * calling WINDOZ. The user pointer has to be the ENGINESTATE itself, because stateOf casts it
 * unchecked.
 */
#include "engine/session/solver_callbacks.h"

#include <algorithm>

#include "engine/core/state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/interrupts.h"
#include "engine/session/model_status.h"
#include "engine/session/solver_log.h"
#include "platform/persa/persa9.h"

namespace {

constexpr int STOP = -1;

ENGINESTATE& stateOf(void* user) {
  return *static_cast<ENGINESTATE*>(user);
}

int stopWanted(ENGINESTATE& state) {
  // The whole chain of || is the condition of the ?:. POLLINTERRUPT stands first so that it runs
  // even when a stop is already noted.
  return POLLINTERRUPT(state) != 0 || state.progress.SOLVESTOP || state.progress.STOPREQUEST != 0 ? STOP : 0;
}

// A figure that the library does not know at the moment keeps its old value.
template <class T>
void read(int model, int location, int item, T& figure) {
  T value;
  if (QSgetQuickbackInfo(model, location, item, &value) == 0) figure = value;
}

void readCounter(int model, int location, int item, int& counter) {
  int value = counter;
  read(model, location, item, value);
  // The counter never falls: if it holds 500 and the library says 20, it stays 500.
  counter = std::max(counter, value);
}

} // namespace

int PROGRESSCALLBACK(int model, int location, void* user) {
  ENGINESTATE& state = stateOf(user);
  PROGRESSSTATE& progress = state.progress;
  read(model, location, persa::ITEM_NOWSTATUS, progress.PROGSTATUS);
  // This also catches an old status that a failed read left in place.
  if (progress.PROGSTATUS < 1 || progress.PROGSTATUS > 14) progress.PROGSTATUS = QS_NONE;
  readCounter(model, location, persa::ITEM_NOWITERATIONS, progress.ITERATIONS);
  read(model, location, persa::ITEM_NOWOBJECTIVE, progress.PROGOBJ);
  if (state.rows.OBJROW != 0) read(model, location, persa::ITEM_NOWINFEASIBILITY, progress.PROGINFEAS);
  if (state.solution.SOLVERKIND == KIND_CONTINUOUS) {
    // As -1 lies below every count, a later readCounter takes even a 0 over it.
    progress.EXTSTEPS = progress.PROGACTIVE = -1;
    progress.PROGBOUND = progress.PROGBEST = ENGINEINF;
  } else {
    readCounter(model, location, persa::ITEM_NOWSTEPS, progress.EXTSTEPS);
    read(model, location, persa::ITEM_NOWOPEN, progress.PROGACTIVE);
    read(model, location, persa::ITEM_NOWBEST, progress.PROGBEST);
    read(model, location, persa::ITEM_NOWBOUND, progress.PROGBOUND);
  }
  UPDATESTATUSWINDOW(state);
  return stopWanted(state);
}

int LOADPROGRESSCALLBACK(int, int, void* user) {
  WINDOZ(stateOf(user).host.GUICONTEXT);
  return stopWanted(stateOf(user));
}

int INTERRUPTCALLBACK(int, int, void* user) {
  WINDOZ(stateOf(user).host.GUICONTEXT);
  return stopWanted(stateOf(user));
}

int STOPCALLBACK(int, int, void* user) {
  const PROGRESSSTATE& progress = stateOf(user).progress;
  // No polling and no window work here, as other threads may call this; it only looks at flags
  // that are already set.
  return progress.SOLVESTOP || progress.INTLATCH != 0 ? STOP : 0;
}

int SOLVERLOGLINE(int, const char* line, void* user) {
  WINDOZ(stateOf(user).host.GUICONTEXT);
  ADDTOSOLVERLOG(stateOf(user), line);
  return 0;
}
