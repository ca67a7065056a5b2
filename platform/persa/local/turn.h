// One at a time for the solvers that cannot run twice at once.
#pragma once

#include "platform/persa/model/memory_reserve.h"
#include "platform/persa/model/solvers.h"

#include <mutex>
#include <new>

#include <pthread.h>

namespace persa {

// CSDP and the linear algebra under Ipopt keep global state: two solves at once crash the process. Waits for
// the others; model.stopCode says when that was in vain, or when there is no memory to begin.
class TURN {
public:
  explicit TURN(MODEL& model) {
    if (solving) { // from a callback of another model on this thread
      model.stopCode = ERR_NOTNOW;
      return;
    }
    while (!lock.try_lock_for(std::chrono::milliseconds(50)))
      if (mustStop(model, 0)) return;
    solving = true;
    if (!beginAlgebra()) model.stopCode = ERR_MEMORY;
  }
  ~TURN() {
    if (lock.owns_lock()) solving = false;
  }

private:
  static inline std::timed_mutex mutex;
  static inline thread_local bool solving = false;
  // A forked process has none of the threads that may hold it.
  static inline const bool readyToFork = pthread_atfork(nullptr, nullptr, [] {
                                           if (!solving) new (&mutex) std::timed_mutex;
                                         }) == 0;
  std::unique_lock<std::timed_mutex> lock{mutex, std::defer_lock};
};

} // namespace persa
