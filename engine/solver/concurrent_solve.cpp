/*
 * Each chosen method runs on its own copy of the loaded model in its own thread. The copies are
 * made before the threads start, and the first run to end without an error becomes the winner and
 * raises SOLVESTOP in the shared state for the others. After the threads have joined, the winner's
 * copy changes places with the loaded model and the handles left over are deleted.
 */
#include "engine/solver/concurrent_solve.h"

#include <omp.h>

#include <algorithm>
#include <string>
#include <vector>

#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/solver_callbacks.h"

namespace {

enum METHOD { PRIMAL = 1, DUAL = 2, BARRIER = 3, SECONDPRIMAL = 4 };
constexpr const char* METHODNAMES[] = {"", "PRIMAL SIMPLEX #1", "DUAL SIMPLEX", "BARRIER",
                                       "PRIMAL SIMPLEX #2"};

} // namespace

int CONCURRENTSOLVE(ENGINESTATE& state) {
  const OPTIONSTATE& options = state.options;
  int methods[] = {options.LCORE1, options.LCORE2, options.LCORE3, options.LCORE4};
  // LCORES says how many of the four entries count, so it has to lie between 1 and 4.
  std::vector<int> runs(methods, methods + options.LCORES);
  auto uses = [&](int method) { return std::find(runs.begin(), runs.end(), method) != runs.end(); };
  if (uses(SECONDPRIMAL) && !uses(BARRIER)) {
    ERRMSH(state, MSG_BARRIERNEEDED);
    return SOLVEREFUSED;
  }
  // The second primal run follows the barrier method on its thread: crossover to a vertex.
  bool crossover = uses(SECONDPRIMAL);
  // It gets no copy and no thread of its own: with LCORES 3 and the methods 3, 2, 4 the runs left
  // are 3 and 2.
  std::erase(runs, SECONDPRIMAL);

  int count = int(runs.size()), winner = -1;
  std::vector<int> copies(count, 0), codes(count, 0);
  // A copy that fails keeps its code, and the parallel loop passes over it.
  for (int k = 0; k < count; ++k) copies[k] = QScopyModel(state.gen.QSMODEL, &codes[k]);
#pragma omp parallel for schedule(static, 1) num_threads(count)
  for (int k = 0; k < count; ++k) {
    if (codes[k] != 0) continue;
    int status;
    // With one thread per run and a chunk of 1, run k falls to thread k, so only the first run
    // reports progress.
    codes[k] = QSsetCallback(copies[k], omp_get_thread_num() == 0 ? PROGRESSCALLBACK : STOPCALLBACK, &state);
    if (codes[k] == 0 && runs[k] == BARRIER && crossover)
      codes[k] = QSsetModelIntParameter(copies[k], persa::PAR_CROSSOVER, 1);
    if (codes[k] == 0) codes[k] = QSoptimize(copies[k], runs[k], &status);
#pragma omp critical(solver_winner)
    // Test and assignment stay in one critical section, or two runs that end together could both
    // win.
    if (winner < 0 && codes[k] == 0) {
      winner = k;
      state.progress.SOLVESTOP = true;
    }
  }
  // Lowered only after the loop has joined its threads, so that the next solve doesn't find it
  // raised.
  state.progress.SOLVESTOP = false;

  if (winner >= 0 && options.TERSEO < 2) {
    int method = runs[winner], last;
    // If the last method used is not the barrier, the vertex came from the crossover.
    if (method == BARRIER && crossover && QSgetInfo(copies[winner], persa::ITEM_METHOD, &last) == 0 &&
        last != BARRIER)
      method = SECONDPRIMAL;
    WRITELINE(state, state.io.DIVERTFILE, std::string(" First returning solver: ") + METHODNAMES[method]);
    PRINTB();
  }
  // Without a winner the first run stands in, and its error code is the answer.
  winner = std::max(winner, 0);
  // The former model's handle lands in the list and is deleted with the losers.
  if (copies[winner] != 0) std::swap(state.gen.QSMODEL, copies[winner]);
  for (int& copy : copies)
    if (copy != 0) (void)QSdeleteModel(&copy);
  return codes[winner];
}
