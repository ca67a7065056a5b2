// A picture of the generated model's matrix in characters, one for each coefficient: the PICTURE command.
#pragma once

#include "engine/core/state.h"

// `kind` is one of matrix_order.h, or 0 for the order of the model; `blocks` is how many are wanted.
void BLOCKPICTURE(ENGINESTATE& state, int kind, int blocks);

// How large a number is: a digit for a whole number up to 9, else a letter for its power of ten.
char MAGNITUDECODE(double value);
