// An engine as the console program starts it, for tests that solve models.
#pragma once

#include <gtest/gtest.h>

#include "engine/commands/startup.h"
#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/session/model_text.h"
#include "engine/solver/SOLVER.h"

struct SolvingEngine {
  explicit SolvingEngine(int64_t words = 1'000'000) {
    INIT(state);
    state.host.HOSTMODE = HOST_CONSOLE;
    state.options.TERSEO = 2;
    EXPECT_TRUE(CREATEWORKSPACE(work, words));
    INTMEM(work, state);
  }
  ~SolvingEngine() { DELETEWORKSPACE(work); }
  SolvingEngine(const SolvingEngine&) = delete;

  void solve(const char* model) {
    EXPECT_TRUE(LOADMODEL(state, model));
    (void)SOLVER(state, {}); // some can't be generated
  }

  WORKSPACE work;
  ENGINESTATE state;
};
