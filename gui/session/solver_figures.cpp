/*
 * Keeps the latest figures under a mutex, so that the engine's thread can write them while the
 * windows read copies, with the runtime carried forward between two tellings.
 */
#include "gui/session/solver_figures.h"

#include <mutex>

#include "engine/core/clock.h"
#include "gui/session/session.h"

namespace {
std::mutex mutex;
SolverFigures figures;
double toldAt = 0;
bool held = false;
} // namespace

SolverFigures solverFigures() {
  std::lock_guard lock(mutex);
  SolverFigures now = figures;
  if (now.solving && !held) now.runtime += MONOTONICSECONDS() - toldAt; // a solver can be silent for long
  return now;
}

void holdRuntime(bool waits) {
  // Taken before the lock, because solverFigures() locks the same mutex. It adds the time since
  // toldAt unless held: told at 10 s, a wait that begins 4 s later freezes 14.
  const SolverFigures now = solverFigures();
  std::lock_guard lock(mutex);
  figures.runtime = now.runtime;
  toldAt = MONOTONICSECONDS();
  held = waits;
}

void tellFigures(bool atOnce, const std::function<void(SolverFigures&)>& change) {
  constexpr int THOUSANDBYTES = 256; // in the units of the work area
  {
    const ENGINESTATE& state = session().state();
    std::lock_guard lock(mutex);
    figures.runtime = CLOCKGETRUNTIME(state);
    figures.memory = (static_cast<qint64>(state.memory.MEMTOTAL) - state.memory.MEMFREE) / THOUSANDBYTES;
    figures.semidefinite = state.vars.NPOSD > 0;
    toldAt = MONOTONICSECONDS();
    // Runs last, so it can override the values above, and under the lock, so it must not call
    // solverFigures().
    change(figures);
  }
  if (atOnce) Session::postToWindows([] { Q_EMIT session().figuresTold(); });
}
