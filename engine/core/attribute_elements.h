// The variables of an attribute, one for each member of its set from 0 on.
#pragma once

#include "engine/core/state.h"

struct ELEMENTS {
  ELEMENTS(const ENGINESTATE& state, int attribute) {
    const int set = ints(state, state.sets.ATTRSET)[attribute];
    auto attributes = ints(state, state.sets.SETATTRSTART);
    count = ints(state, state.sets.SETMEMBERCOUNT)[set];
    step = attributes[set + 1] - attributes[set];
    first = ints(state, state.sets.SETVARSTART)[set] + attribute - attributes[set];
  }
  int operator[](int member) const { return first + member * step; }

  int count, first, step;
};
