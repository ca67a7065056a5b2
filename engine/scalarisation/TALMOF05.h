// Scalarisation: turns the rows of the generated model into flat lists of words and numbers.
#pragma once

#include "engine/core/state.h"

// Fills the scalar store. 0 done; otherwise a status that the generator reports.
int SCALARIZEMODEL_P(WORKSPACE& work, ENGINESTATE& state);

// Threads for every parallel loop of the engine.
int GETNUMTHREADS(const ENGINESTATE& state);

// What the two roads into the solver library share: the objective becomes the first of the rows, and a row's
// type its letter.
void PUTOBJECTIVEFIRST(WORKSPACE& work, ENGINESTATE& state);
char ROWTYPELETTER(int type);
