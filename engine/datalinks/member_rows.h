// Where the names of members were read. What belongs to a member stands beside its own name, on the same
// sheet or in the same table; what stands beside a row without a name is neither read nor written.
#pragma once

#include <string>
#include <vector>

#include "engine/datalinks/list_rows.h"

// Remembers where the names of a set were found.
void NOTEMEMBERROWS(ENGINESTATE& state, int set, NAMEPLACES names);

// The names of a set on a sheet or in a table; null: it was not read there.
const NAMEPLACES* PLACESOFSET(const ENGINESTATE& state, int set, const std::string& where);

// The sets whose members an object's elements are, one by one, or combine: the last set's members fastest.
// None: the elements follow one another in another way.
struct ELEMENTSETS {
  std::vector<int> sets;
  std::vector<int> members = {}; // of the only set, where a condition leaves some out; else none
};
// `objects` are all of the statement. In a list, where each element has a line of its own, elements stand
// beside the names of their own set, when these were read at the same place or are written by the statement;
// in a table the sets that it combines go down and across.
ELEMENTSETS FINDELEMENTSETS(const ENGINESTATE& state, const LISTITEM& object,
                            const std::vector<LISTITEM>& objects, const std::string& where, bool list);
