// An engine with a small work area, for tests that call its routines directly.
#pragma once

#include <stdexcept>

#include "engine/core/state.h"

// What a test prepares has to be there.
inline void need(bool done) {
  if (!done) throw std::runtime_error("what the test needs could not be made");
}

struct Engine {
  explicit Engine(int64_t words = 1 << 20) {
    need(CREATEWORKSPACE(work, words));
    INTMEM(work, state);
  }
  ~Engine() { DELETEWORKSPACE(work); }
  Engine(const Engine&) = delete;

  WORKSPACE work;
  ENGINESTATE state;
};
