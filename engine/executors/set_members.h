// Members of sets: their variables and their names.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/state.h"
#include "engine/executors/TALMOF02.h"

// The member number that an index value means; 0 for everything that is none.
inline int MEMBERNUMBER(double value) {
  return value >= 0.5 && value < HUGECOUNT ? int(value + 0.5) : 0;
}

// Integers that a member of the set takes in a list: its indices, 1 for a primitive set.
int OBJECTRANGELEN(const ENGINESTATE& state, int set);

// The variable of the k-th attribute of a member.
int MEMBERVARIABLE(const ENGINESTATE& state, int set, int member, int k);

// The place of a name among the members of a primitive set, 0 when it is none. With set 0 all primitive sets
// are searched in turn and `set` becomes the one that has it.
int FINDMEMBERNAME(const ENGINESTATE& state, std::string_view name, int& set);

// The name of member `member` of primitive set `set`.
std::string GETMEMBERNAME(const ENGINESTATE& state, int set, int member);

// A member as text: its name, or the names of a tuple as (A,B). Empty when there is no such set.
std::string SETMEMBERNAME(const ENGINESTATE& state, int set, int member);

// Adds a member to a derived set whose attributes have their variables already; answers as
// SET_HASH_ADD_MEMBER. The new variables stand apart until REPACKVARARRAYS; MEMBERVARIABLE finds them.
MEMBERADDITION ADDLATEMEMBER(ENGINESTATE& state, int set, const int tuple[]);
