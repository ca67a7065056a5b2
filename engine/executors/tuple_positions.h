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

// What the indices name that stand on a stack of values, the last one in value[last]; they are rounded. k
// above 0: the variable of the set's k-th attribute; k = 0: the member's number. 0 when there is no such
// element. The set's members must be known.
int TUPLETOPOSITION(const ENGINESTATE& state, int k, int set, const double value[], int last);

// The row of constraint `name` (a number in ROWNAMES) with these member numbers, 0 when there is none.
int FINDOBJREFENTRY(ENGINESTATE& state, int name, const int members[], int count);

// The loop indices with which a row was generated. The answer is their number, at most MAXROWINDICES.
inline constexpr int MAXROWINDICES = 60;
int ROWINDICES(const ENGINESTATE& state, int row, int indices[]);

// The value of a row's left side less its right side at the variables' current values. False: it
// can't be computed there.
[[nodiscard]] bool EVALSTOREDCODE(ENGINESTATE& state, int row, double& value);
