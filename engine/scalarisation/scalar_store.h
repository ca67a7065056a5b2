// The store of scalar instruction lists: what all rows of the generated model hand to the solver library.
#pragma once

#include "engine/core/state.h"

void RLSSCALAR(ENGINESTATE& state);      // empties the store and gives its memory back
void FREESCALARHEAP(ENGINESTATE& state); // the same for the rows declared convex or concave
