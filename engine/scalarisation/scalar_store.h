// The store of scalar instruction lists: what all rows of the generated model hand to the solver library.
#pragma once

#include "engine/core/state.h"
#include "platform/numerics/scalar_opcodes.h"

void RLSSCALAR(ENGINESTATE& state);      // empties the store and gives its memory back
void FREESCALARHEAP(ENGINESTATE& state); // the same for the rows declared convex or concave

// Whether the word behind this one is its operand.
inline bool TAKESOPERAND(int word) {
  return word == SC_PUSHNUM || word == SC_PUSHVAR || word == SC_PUSHRNDV || word == SC_MARK ||
         word == SC_MAX || word == SC_MIN || word == SC_USER || word == SC_MULTINV;
}
