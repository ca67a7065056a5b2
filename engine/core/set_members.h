// Members of sets: their tuples, their names, and adding members by name.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/state.h"

// Indices of a set's members: 0 for a primitive set, -1 when there is no such set.
int OBJECTDIM(WORKSPACE& work, const ENGINESTATE& state, int set);

// Integers that a member of the set takes in a list: its indices, 1 for a primitive set.
int OBJECTRANGELEN(WORKSPACE& work, const ENGINESTATE& state, int set);

// Writes the tuple of a member and answers its length; -1 for a primitive set.
int MEMBERTUPLE(WORKSPACE& work, const ENGINESTATE& state, int set, int member, int tuple[]);

// The place of a name among the members of a primitive set, 0 when it is none. With set 0 all primitive sets
// are searched in turn and `set` becomes the one that has it.
int FINDMEMBERNAME(WORKSPACE& work, const ENGINESTATE& state, std::string_view name, int& set);

// The name of member `member` of primitive set `set`.
std::string GETMEMBERNAME(WORKSPACE& work, const ENGINESTATE& state, int set, int member);
