// Scalarisation: turns the rows of the generated model into flat lists of words and numbers.
#pragma once

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

// Fills the scalar store. 0 done, else the message to raise. `references` is how often all rows
// together name a variable, -1 when that isn't known: it tells how much room the lists need, and whether it
// pays to start other threads.
FAILURE SCALARIZEMODEL_P(ENGINESTATE& state, int references = -1);

// What the two roads into the solver library share: the objective becomes the first of the rows, a
// placeholder is added where one is needed, a row's type becomes its letter, and the message that a row has
// failed with gets what it tells: the line, and the row or the set that is in the way.
void NUMBERROWS(ENGINESTATE& state);
char ROWTYPELETTER(int type);
void NOTEROWFAILURE(ENGINESTATE& state, int message, int line, int row, int argument);
