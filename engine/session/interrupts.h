// Why the work in hand must stop: the user, a time limit, a step limit.
#pragma once

#include <string_view>

#include "engine/core/stops.h"

struct ENGINESTATE;

int STOPMESSAGE(int reason); // the number of the message for a STOP_ code, 0 for none

// Polls, and tells the message if the work must stop.
[[nodiscard]] bool INTERRUPTED(ENGINESTATE& state);

void CLEARSOLVEINTERRUPT(ENGINESTATE& state);

// While it lives, what a solve has found is read, shown and written: neither what stopped the solve nor the
// time limit, which is one for solving, stops that. A new interrupt does.
class AFTERSOLVE {
public:
  explicit AFTERSOLVE(ENGINESTATE& state);
  ~AFTERSOLVE();
  AFTERSOLVE(const AFTERSOLVE&) = delete;

private:
  ENGINESTATE& state_;
  const int reason_, limit_;
};

// Shows the text of a model's @WARN; true: stop.
bool ATWARNBOX(ENGINESTATE& state, std::string_view text);
