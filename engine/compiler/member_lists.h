// Members of sets as SETS and DATA sections and data links give them: names, ranges and tuples.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/compiler/compiler.h"

// The name of a section that has one, its ":" and the place of the section; false after an error.
[[nodiscard]] bool readSectionName(ENGINESTATE& state, COMPILERREC& rec, bool named);

// A name before ".." opens a range: it is kept until the last name is read. False for any other name.
bool holdRangeStart(ENGINESTATE& state, COMPILERREC& rec);
// Hands over the members of the range that the name just read ends, until `take` answers with a message.
void expandRange(COMPILERREC& rec, const std::function<int(std::string_view)>& take);

// These take the members of a set name by name; the answer is a message, 0 for none.
// A member of a primitive set. The members of one set must follow one another.
FAILURE appendMember(ENGINESTATE& state, int set, std::string_view name);

// The next part of a derived set's member, which is added once its tuple is complete.
FAILURE appendTuplePart(ENGINESTATE& state, int set, std::string_view name, std::vector<int>& tuple);
