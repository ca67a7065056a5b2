// The order in which reports go through the variables: the scalar ones, then set by set and attribute by
// attribute, the members inside.
#pragma once

#include "engine/core/state.h"

// Calls visit( variable) until it answers false; false when it did.
template <class VISIT>
bool FOREACHVARIABLE(const ENGINESTATE& state, VISIT visit) {
  for (int variable = 1; variable <= state.vars.NSCALARVARS; ++variable)
    if (!visit(variable)) return false;
  for (int set = 1; set <= state.sets.NSETS; ++set) {
    int attributes =
        ints(state, state.sets.SETATTRSTART)[set + 1] - ints(state, state.sets.SETATTRSTART)[set];
    int members = ints(state, state.sets.SETMEMBERCOUNT)[set];
    int first = ints(state, state.sets.SETVARSTART)[set];
    if (first == 0) continue;
    for (int k = 0; k < attributes; ++k)
      for (int member = 0; member < members; ++member)
        if (!visit(first + member * attributes + k)) return false;
  }
  return true;
}
