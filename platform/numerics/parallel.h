// Loops over independent pieces of work on several threads. Each piece writes only what is its own; the
// caller merges the results in order, so they do not depend on the number of threads.
#pragma once

#include <omp.h>
#include <pthread.h>

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <exception>

// A forked process has but the thread that forked; its next loop would wait for the others for ever. So they
// end before, and the next loop of either process starts new ones.
inline const bool READYTOFORK =
    pthread_atfork([] { omp_pause_resource_all(omp_pause_hard); }, nullptr, nullptr) == 0;

// Calls body(piece) for the pieces 0 to count - 1. The calling thread takes part; inside, ONMAINTHREAD()
// tells it from the others. A piece that throws ends the loop; then the exception of the first such piece
// goes on.
template <class BODY>
void RUNPIECES(int threads, int count, BODY body) {
  if (threads <= 1 || count <= 1) {
    for (int piece = 0; piece < count; ++piece) body(piece);
    return;
  }
  std::atomic<int> failed = count;
  std::exception_ptr exception;
#pragma omp parallel for num_threads(threads < count ? threads : count) schedule(dynamic, 1)
  for (int piece = 0; piece < count; ++piece) {
    if (piece > failed) continue;
    try {
      body(piece);
    } catch (...) {
#pragma omp critical(piecefailed)
      if (piece < failed) {
        failed = piece;
        exception = std::current_exception();
      }
    }
  }
  if (exception) std::rethrow_exception(exception);
}

inline bool ONMAINTHREAD() {
  return omp_get_thread_num() == 0;
}

// Calls body(first, last) for stretches that together are 0 to count - 1: for loops with little to do for
// each.
template <class BODY>
void RUNSTRETCHES(int threads, std::int64_t count, BODY body) {
  constexpr std::int64_t LEAST = 1 << 12, LONG = 1 << 16; // starting threads takes longer than a short loop
  std::int64_t stretches =
      count < LONG ? 1 : std::clamp<std::int64_t>(count / LEAST, 1, 4 * std::max(1, threads));
  RUNPIECES(threads, int(stretches),
            [&](int piece) { body(int(count * piece / stretches), int(count * (piece + 1) / stretches)); });
}
