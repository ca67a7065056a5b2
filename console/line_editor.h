// Lines typed at a terminal: arrow keys move and call back earlier lines.
#pragma once

#include <string>

bool CANEDITLINES(); // false for scripts and pipes, and while a password is typed
// Asks with the text that the terminal shows in front. false: the input has ended.
bool EDITLINE(const std::string& prompt, std::string& line);
