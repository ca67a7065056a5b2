// Writes rows of the generated model as statements of the modelling language, under valid names.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/state.h"

// Columns and constraints of the solver library's model, counted from 0, as the engine's numbers.
int COLUMNVARIABLE(WORKSPACE& work, const ENGINESTATE& state, int column);
int ROWNUMBER(WORKSPACE& work, const ENGINESTATE& state, int constraint);

// Their names, in a form that compiles.
std::string COLUMNNAME(WORKSPACE& work, const ENGINESTATE& state, int column);
std::string CONSTRAINTNAME(WORKSPACE& work, const ENGINESTATE& state, int constraint);

// Writes row r of the generated model; row 1 is the objective, if there is one. 0 done, otherwise the number
// of the message to raise.
int WRITEROWSTEXT(WORKSPACE& work, ENGINESTATE& state, int row);

// A text as output lines no longer than the option LINLEN, broken between words, behind [label].
void WRITELABELLEDTEXT(ENGINESTATE& state, std::string_view label, std::string_view text);
