// Lines that tell what the generator does, from a trace level on.
#pragma once

#include "engine/commands/output.h"
#include "engine/core/state.h"
#include "engine/hostcalls/hostcalls.h"

template <class... PIECES>
void TRACE(ENGINESTATE& state, int level, const PIECES&... pieces) {
  if (state.io.TRACELEVEL < level) return;
  WRITELINE(state, state.io.DIVERTFILE, RUNTOGETHER(pieces...));
  PRINTB();
}
