// An engine with a small work area, for tests that call its routines directly.
#pragma once

#include "engine/core/state.h"

struct Engine {
  explicit Engine(int64_t words = 1 << 20) {
    CREATEWORKSPACE(work, words);
    INTMEM(work, state);
  }
  ~Engine() { DELETEWORKSPACE(work); }
  Engine(const Engine&) = delete;

  WORKSPACE work;
  ENGINESTATE state;
};
