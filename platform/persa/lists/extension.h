// Semicontinuous columns, sets over columns and forbidden points, written with binary columns and linear
// rows.
#pragma once

#include "platform/persa/model/model.h"

namespace persa {

// Tightens bounds by rows of a single column, as many models give them, and infinite ones by what all linear
// rows imply: an indicator works badly over a large range.
void impliedBounds(const PROBLEM& problem, LARGELIST<double>& lower, LARGELIST<double>& upper);

// What a semicontinuous column's own bounds leave of its range. Those that every column begins with, from 0
// up, leave all of it.
SEMICONTINUOUS withinBounds(const PROBLEM& problem, SEMICONTINUOUS range);

bool needsExtension(const MODEL& model);

// The model's problem with the helpers behind its own columns and rows; the first ones keep their places.
// `room`: by how much the coefficient that stands for "no limit" is larger than the model's parameter.
PROBLEM extended(const MODEL& model, double room = 1);

// Cuts a result down to the columns and rows that the model knows.
void forgetHelpers(const PROBLEM& problem, RESULT& result);

} // namespace persa
