// The declarations of a stochastic model, written for its generated form.
#pragma once

#include "engine/interchange/library_text.h"

// Without effect on an ordinary model.
void WRITEUNCERTAINTY(WORKSPACE& work, ENGINESTATE& state, const MODELNAMES& names, LIBRARYTEXT& text);
