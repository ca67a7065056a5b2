// What all runners of compiled code have to do in the same way, besides the functions of numbers
// (platform/numerics/functions.h): functions that ask the calendar or a set, and what counts as a value. They
// work on plain values; a runner only turns a missing one into its own kind of error.
#pragma once

#include <cmath>
#include <string>

#include "engine/core/state.h"

// A variable holds such a value while nobody has given it one. The machine's ordinary way knows what to do.
inline bool ISNOVALUE(double value) {
  return value == VARUNSET || std::fabs(value) >= ENGINEINF;
}
// How many of them: in this form the compiler makes it fast.
inline double COUNTNOVALUES(const double* values, int count) {
  double missing = 0;
  _Pragma("omp simd reduction(+ : missing)") for (int i = 0; i < count; i++) missing +=
      ISNOVALUE(values[i]) ? 1.0 : 0.0;
  return missing;
}

// The date functions, OP_YMD2STM to OP_STMNOW; not-a-number where there is no such date.
double DATEFUNCTION(const ENGINESTATE& state, int opcode, const double* argument);

// The member that a text names as a set's index, counted from 0: its number, 0 when there is none. Without a
// set (0) all primitive ones are searched.
int NAMEDMEMBER(const ENGINESTATE& state, int set, int index, std::string name);

// @IN and @INDEX of a member that is given by its indices. The set's members must be known.
double MEMBERFUNCTION(const ENGINESTATE& state, int opcode, int set, const double* indices);
