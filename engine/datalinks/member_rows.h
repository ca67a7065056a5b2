// Names of members that were read with rows in between that have none. Such a row belongs to no member: what
// stands beside it, on the same sheet or in the same table, is neither read nor written.
#pragma once

#include <string>
#include <vector>

#include "engine/datalinks/list_rows.h"

// Remembers where the names of a set were found.
void NOTEMEMBERROWS(ENGINESTATE& state, int set, GAPPEDSET names);

// The gaps of a set on a sheet or in a table; null: it has none there.
const GAPPEDSET* GAPSOFSET(const ENGINESTATE& state, int set, const std::string& where);

// The sets whose members an object's elements are, one by one, or combine: the last set's members fastest.
// None: the elements follow one another in another way. `objects` are all of the statement: beside the names
// of its set, there or at other places of the sheet or table, an attribute is a list like these.
std::vector<int> ELEMENTSETS(const ENGINESTATE& state, const LISTITEM& object,
                             const std::vector<LISTITEM>& objects, const std::string& where);
