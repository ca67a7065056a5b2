#include "platform/persa/linear/survival.h"

#include <csetjmp>
#include <csignal>

namespace persa {

namespace {

thread_local sigjmp_buf* refuge = nullptr;
struct sigaction usual;

// An assertion calls abort(), which ends the process only if this returns.
void escape(int signal) {
  if (refuge) siglongjmp(*refuge, 1);
  sigaction(signal, &usual, nullptr);
  raise(signal);
}

bool listen() {
  struct sigaction action = {};
  action.sa_handler = escape;
  action.sa_flags = SA_NODEFER;
  return sigaction(SIGABRT, &action, &usual) == 0;
}

} // namespace

bool survives(const std::function<void()>& work) {
  [[maybe_unused]] static const bool listens = listen();
  struct BEFORE {
    sigjmp_buf* refuge = persa::refuge;
    ~BEFORE() { persa::refuge = refuge; }
  } const before;
  sigjmp_buf here;
  if (sigsetjmp(here, 0) != 0) return false;
  refuge = &here;
  work();
  return true;
}

} // namespace persa
