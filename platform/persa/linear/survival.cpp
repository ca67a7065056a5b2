#include "platform/persa/linear/survival.h"

#include "platform/persa/model/refuge.h"

#include <CoinError.hpp>

#include <csignal>
#include <mutex>

namespace persa {

namespace {

struct sigaction usual;

// An assertion calls abort(), which ends the process only if this returns.
void escape(int signal) {
  if (refuge) siglongjmp(*refuge, 1);
  sigaction(signal, &usual, nullptr);
  raise(signal);
}

// Signals belong to the program around: the first to work listens, the last to end gives back what was there.
class LISTENING {
public:
  LISTENING() {
    const std::lock_guard turn(guard);
    if (count++ > 0) return;
    struct sigaction action = {};
    action.sa_handler = escape;
    action.sa_flags = SA_NODEFER;
    sigaction(SIGABRT, &action, &usual);
  }
  ~LISTENING() {
    const std::lock_guard turn(guard);
    if (--count == 0) sigaction(SIGABRT, &usual, nullptr);
  }

private:
  static inline std::mutex guard;
  static inline int count = 0;
};

} // namespace

bool survives(const std::function<void()>& work) {
  const LISTENING listening;
  struct BEFORE {
    sigjmp_buf* refuge = persa::refuge;
    ~BEFORE() { persa::refuge = refuge; }
  } const before;
  sigjmp_buf here;
  if (sigsetjmp(here, 0) != 0) return false;
  refuge = &here;
  try {
    work();
  } catch (const CoinError&) { // what some of their assertions throw instead
    return false;
  }
  return true;
}

} // namespace persa
