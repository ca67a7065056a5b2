// Choosing variables and rows by their names, as the commands that list solutions do.
#pragma once

#include <string_view>

// Matches, and writes nothing: whether a name is one of the pattern's words. Blanks in the name do not count;
// a word stands for the whole name or for what is before its "(", and one * in it for any run of characters.
// Without a word all match.
bool WRITEWORDS(std::string_view pattern, std::string_view name);
