// Parameters of the solver library that the user sets by number, beside the engine's own options.
#pragma once

#include "engine/core/state.h"

void CLEARAPIPARAMS(ENGINESTATE& state);
// `type` 0 is an integer, 1 a real.
void SETAPIPARAM(ENGINESTATE& state, int id, int type, double value);
void LISTAPIPARAMS(ENGINESTATE& state);
// The APISET command.
void DOAPISET(ENGINESTATE& state);
// Applies the file PERSA.PAR, if there is one, and the list to the loaded model. What the library refuses is
// raised if `telling`.
void READAPIPARAMS(ENGINESTATE& state, bool telling = true);
void SETSTABILITYFLAG(ENGINESTATE& state, bool running);
