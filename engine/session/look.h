// Lists lines of the model text on DIVERTFILE.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/state.h"

// `title` writes the heading " MODEL:", `numbers` a number in front of each line behind `indent` blanks.
// Lines that do not fit are cut when `cut` is set, else they end the listing with message 113.
void LOOK2(ENGINESTATE& state, int first, int last, bool title, bool cut, bool numbers, int indent);

// Where a line, or one of the two before it, has a name: that of a variable or row, perhaps with indices.
TEXTMARK PLACEOFNAME(const ENGINESTATE& state, int line, std::string_view name);

// What stands in front of a line: its number, as wide as that of the last line.
std::string LINENUMBER(int line, int last, int indent);
