// Puts a model aside while another one is made in its place, and brings it back with its solution when the
// object dies: whoever only shows or exports a model finds afterwards what was there.
#pragma once

#include <memory>

#include "engine/core/state.h"

struct MODELASIDE {
  virtual ~MODELASIDE() = default;
};

// Everything but the text, which is compiled again in memory of its own. Null where there is none.
std::unique_ptr<MODELASIDE> PUTMODELASIDE(ENGINESTATE& state);

// Only what generation and solves have made: a submodel is to be generated for the same variables. Null where
// memory is short.
std::unique_ptr<MODELASIDE> PUTSUBMODELASIDE(ENGINESTATE& state);
