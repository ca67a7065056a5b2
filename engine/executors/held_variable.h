// Gives a variable back what it was when a procedure has run with other values in it.
#pragma once

#include "engine/core/state.h"

class HELDVARIABLE {
public:
  HELDVARIABLE(WORKSPACE& work, ENGINESTATE& state, int variable)
      : work_(work), state_(state), variable_(variable),
        value_(reals(work, state, state.vars.VARVALUE)[variable]),
        kind_(ints(work, state, state.vars.VARSTATE)[variable]),
        level_(ints(work, state, state.vars.VARLEVEL)[variable]) {}
  ~HELDVARIABLE() { put(value_, kind_, level_); }
  HELDVARIABLE(const HELDVARIABLE&) = delete;

  void put(double value, int kind = VS_DATA, int level = 0) {
    reals(work_, state_, state_.vars.VARVALUE)[variable_] = value;
    ints(work_, state_, state_.vars.VARSTATE)[variable_] = kind;
    ints(work_, state_, state_.vars.VARLEVEL)[variable_] = level;
  }

private:
  WORKSPACE& work_;
  ENGINESTATE& state_;
  int variable_;
  double value_;
  int kind_, level_;
};
