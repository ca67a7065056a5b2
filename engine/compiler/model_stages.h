// What is known of the model before it is compiled and generated.
#pragma once

#include "engine/core/state.h"

// A text that begins with the word MAX or MIN without "=", or that holds nothing but what would be a comment,
// may be in plain LP syntax.
bool MAYBELPTEXT(ENGINESTATE& state);
// It is, without a doubt: there is no ";" at the end of any statement.
bool ISLPTEXT(ENGINESTATE& state);

// Whether the compiled and the generated model are out of date.
bool NEEDTOCOMPILE(ENGINESTATE& state);
bool NEEDTOGENERATE(ENGINESTATE& state);

// A model is its text, the folder in which it is read, and its files. Whether the one that was read last is
// the one held now: the same text, which would find the same files, unchanged.
bool ISREADMODEL(const ENGINESTATE& state);
bool HOLDSSOLUTION(const ENGINESTATE& state); // it is, and its solution is held
// A number of the model whose solution is held, the same after each solve of this text in this folder; 0:
// none.
size_t SOLVEDMODEL(const ENGINESTATE& state);
