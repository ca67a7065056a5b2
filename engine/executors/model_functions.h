// What all runners of compiled code have to do in the same way, besides the functions of numbers
// (platform/numerics/functions.h): functions that ask the calendar or a set. They
// work on plain values; a runner only turns a missing one into its own kind of error.
#pragma once

#include <cmath>
#include <string>

#include "engine/core/state.h"

// The date functions, OP_YMD2STM to OP_STMNOW; not-a-number where there is no such date.
double DATEFUNCTION(const ENGINESTATE& state, int opcode, const double* argument);

// The member that a text names as a set's index, counted from 0: its number, 0 when there is none. Without a
// set (0) all primitive ones are searched.
int NAMEDMEMBER(const ENGINESTATE& state, int set, int index, std::string name);

// @IN and @INDEX of a member that is given by its indices. The set's members must be known.
double MEMBERFUNCTION(const ENGINESTATE& state, int opcode, int set, const double* indices);
