/*
 * Tells the engine's own parallel regions from those around it, and turns the option NTHRDS into a
 * thread count.
 */
#include "engine/core/threads.h"

#include "engine/core/option_state.h"

#include <omp.h>

#include <algorithm>
#include <cstdlib>

bool INPARALLEL(const ENGINESTATE& state) {
  return omp_get_active_level() > state.memory.OUTERLOOPS;
}

int GETNUMTHREADS(const ENGINESTATE& state) {
  int threads = state.options.NTHRDS;
  if (threads == 0) return omp_get_max_threads();
  // Unset gives 1; text without a number gives 0, which the clamp raises to 1.
  if (threads == -1) {
    const char* text = std::getenv("OMP_NUM_THREADS");
    threads = text ? std::atoi(text) : 1;
  }
  return std::clamp(threads, 1, 32);
}
