// The compiler for models in plain LP syntax: an objective, constraints, and declarations behind END. It
// writes the same instruction code as the compiler of the modelling language.
#pragma once

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

// Compiles one expression; the answer is 0 or a message. At the end of the text it adds nothing.
FAILURE COMPILELP(ENGINESTATE& state, int& compilerstate, int& errpos);
