// The declarations of a stochastic model, written for its generated form.
#pragma once

#include "engine/interchange/library_text.h"

// Without effect on an ordinary model.
void WRITEUNCERTAINTY(ENGINESTATE& state, const MODELNAMES& names, LIBRARYTEXT& text);
