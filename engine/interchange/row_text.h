// Writes rows of the generated model as statements of the modelling language, under valid names.
#pragma once

#include <string_view>

#include "engine/core/state.h"
#include "engine/interchange/generated_names.h"

// Writes row r of the generated model; row 1 is the objective, if there is one. 0 done, otherwise the number
// of the message to raise.
int WRITEROWSTEXT(WORKSPACE& work, ENGINESTATE& state, const GENERATEDNAMES& names, int row);

// A text as output lines no longer than the option LINLEN, broken between words, behind [label].
void WRITELABELLEDTEXT(ENGINESTATE& state, std::string_view label, std::string_view text);
