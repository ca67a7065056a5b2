// Where a thread goes on when a solver package calls abort(): see linear/survival.h.
#pragma once

#include <csetjmp>

namespace persa {

inline thread_local sigjmp_buf* refuge = nullptr;

// The caller's own code may call abort(), too, and then means to end the program.
class EXPOSED {
public:
  EXPOSED() { refuge = nullptr; }
  ~EXPOSED() { refuge = before_; }

private:
  sigjmp_buf* const before_ = refuge;
};

} // namespace persa
