#include "engine/core/threads.h"

#include <omp.h>

#include <algorithm>
#include <cstdlib>

int GETNUMTHREADS(const ENGINESTATE& state) {
  int threads = state.options.NTHRDS;
  if (threads == 0) return omp_get_max_threads();
  if (threads == -1) {
    const char* text = std::getenv("OMP_NUM_THREADS");
    threads = text ? std::atoi(text) : 1;
  }
  return std::clamp(threads, 1, 32);
}
