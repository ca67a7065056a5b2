// What was expected where a model can't be read, for the slips that are made most.
#pragma once

#include <string>

struct ENGINESTATE;
struct TEXTMARK;

std::string SYNTAXHINT(const ENGINESTATE& state, const TEXTMARK& place); // "": nothing better than the mark
