// Parameters of the solver library that the user sets by number, beside the engine's own options.
#pragma once

#include "engine/core/state.h"

void CLEARAPIPARAMS(WORKSPACE& work, ENGINESTATE& state);
// `type` 0 is an integer, 1 a real.
void SETAPIPARAM(WORKSPACE& work, ENGINESTATE& state, int id, int type, double value);
void LISTAPIPARAMS(WORKSPACE& work, ENGINESTATE& state);
// The APISET command.
void DOAPISET(WORKSPACE& work, ENGINESTATE& state);
// Applies the file PERSA.PAR, if there is one, and the list to the loaded model. What the library refuses is
// raised if `telling`.
void READAPIPARAMS(WORKSPACE& work, ENGINESTATE& state, bool telling = true);
void SETSTABILITYFLAG(WORKSPACE& work, ENGINESTATE& state, bool running);
