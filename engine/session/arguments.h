// Readers of what follows a command word on the command line.
#pragma once

#include <string>

#include "engine/core/state.h"

// Moves CMDPOS to the blank behind the current word, or behind the end of the line.
void SKIPCMDTOKEN(ENGINESTATE& state);
// A file's name from CMDPOS on, as it was typed: blanks may stand in it, one before "!" begins a comment.
std::string GETCMDFILE(const ENGINESTATE& state);
// Each skips the current word first. The rest of the line up to a comment, with blanks folded and none
// between parentheses.
std::string GETCMDREST(ENGINESTATE& state);
// A text in quotes, leaving CMDPOS on the closing one; empty, with CMDPOS as before, when there is none.
std::string GETCMDQUOTED(ENGINESTATE& state);
