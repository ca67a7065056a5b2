// The solver library's model object: its names, row properties and ranges.
#pragma once

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

// While it lives, another model takes the place of the generated one (state.gen.QSMODEL): 0 until there is
// one. It ends with it.
class OTHERMODEL {
public:
  explicit OTHERMODEL(ENGINESTATE& state, int model = 0) : state_(state), generated_(state.gen.QSMODEL) {
    state.gen.QSMODEL = model;
  }
  ~OTHERMODEL();
  OTHERMODEL(const OTHERMODEL&) = delete;
  OTHERMODEL& operator=(const OTHERMODEL&) = delete;

private:
  ENGINESTATE& state_;
  const int generated_;
};
// 0 or the library's code.
[[nodiscard]] int SETROWPROPERTIES(ENGINESTATE& state);
// `generic` 1 gives names made of numbers.
FAILURE LOADNAMES(ENGINESTATE& state, int generic);
FAILURE GETRANGES(ENGINESTATE& state);
