// The model's title.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/state.h"

// false: no memory, and the old title stays.
[[nodiscard]] bool STORETITLE(ENGINESTATE& state, std::string_view text);
std::string GETTITLE(const ENGINESTATE& state);

// TITLE and the text, in quotes if it could not be read to its end without them; at most so many characters.
std::string TITLESTATEMENT(std::string title, std::size_t longest);

enum { TITLE_REPORT = 1, TITLE_STATEMENT = 3 };
// Writes " Model Title: " and the title, or a TITLE statement; nothing for a model without a title.
void PRINTTITLE(ENGINESTATE& state, int unit, int mode);
