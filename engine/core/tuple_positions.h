// What the readers of the instruction code share: packed reals, the number of the variable or member that a
// tuple of indices names, the row of a reference, and the value of a row's code.
#pragma once

#include <cstring>

#include "engine/core/state.h"

// A real stands in two instruction words, the low one first.
inline double UNPACKDBL(const int words[]) {
  double value;
  std::memcpy(&value, words, sizeof value);
  return value;
}
inline void PACKDBL(double value, int words[]) {
  std::memcpy(words, &value, sizeof value);
}

// The indices are the last n values of a stack, n being the set's dimension (1 for a primitive set), `last`
// the place of the last one, counted from 1 as the stack is; they are rounded. k above 0: the variable of
// attribute k of the set's member; k = 0: the member's number. 0 when there is no such element. The set must
// be resolved.
int TUPLETOPOSITION(WORKSPACE& work, const ENGINESTATE& state, int k, int set, const double value[],
                    int last);

// The same for a tuple of member numbers.
int TUPLETOPOSITION(WORKSPACE& work, const ENGINESTATE& state, int k, int set, const int tuple[]);

// The row of constraint `name` (a number in ROWNAMES) with these member numbers, 0 when there is none.
int FINDOBJREFENTRY(WORKSPACE& work, ENGINESTATE& state, int name, const int members[], int count);

// The value of a row's left side less its right side at the variables' current values. The status is the
// evaluator's; after 5 (outside a function's domain) the value tells how far.
int EVALSTOREDCODE(WORKSPACE& work, ENGINESTATE& state, int row, double& value, double& extra);
