// Which variables declarations such as @BND and @GIN are about.
#pragma once

#include <vector>

#include "engine/core/state.h"

// Marks those of the declarations in the words first to last of INSTRLIST, whatever conditions they depend
// on: of an attribute all members.
void MARKDECLARED(const ENGINESTATE& state, int first, int last, std::vector<char>& marks);
