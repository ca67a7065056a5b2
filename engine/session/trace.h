// Lines that tell what the generator does, from a trace level on.
#pragma once

#include "engine/core/state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/output.h"

template <class... PIECES>
void TRACE(ENGINESTATE& state, int level, const PIECES&... pieces) {
  if (state.io.TRACELEVEL < level) return;
  WRITELINE(state, state.io.DIVERTFILE, RUNTOGETHER(pieces...));
  PRINTB();
}
