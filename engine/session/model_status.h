// The solver library's status and results, as the engine keeps them.
#pragma once

#include "engine/core/state.h"

// Both answer 0 or the library's error code.
[[nodiscard]] int GETMODELSTATUS(ENGINESTATE& state);
[[nodiscard]] int
GETMODELCLASS(ENGINESTATE& state); // of quadratic and semidefinite models; it stays for all others

int EMPTYMESSAGE(const ENGINESTATE& state); // why the generated model has no rows and no variables

// The class of a model with these counts, as MODELCLASS has it: continuous, all columns integer, or some.
int CLASSBYCOUNTS(bool quadratic, bool nonlinear, int integers, int columns);

void GETSOLVERRESULTS(ENGINESTATE& state);
void RESETSOLVERSTATUS(ENGINESTATE& state);
// Hands the progress figures of a solve to the host, and takes back its wish to stop.
void UPDATESTATUSWINDOW(ENGINESTATE& state, bool ended = false);
// While a model is generated, nobody wants those of the solve before.
void SHOWGENERATION(ENGINESTATE& state);
