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

// Where elements stand: in a table of a database, which has all names in its rows, or along the rows of a
// workbook's range, or along its columns.
struct ELEMENTPLACE {
  std::string where; // as in NAMEPLACES
  bool across = false;
  int first = 0;             // row of the range, or column
  int count = HUGECOUNT - 1; // of its rows or columns; HUGECOUNT: it grows
  int line = 1;              // its first column, or row
};
// Whether they begin with these names, or with the first one after some blanks. Some members alone have
// places only where the range is as long as the names; else they follow one another.
bool BEGINSWITHNAMES(const ELEMENTPLACE& place, const NAMEPLACES& names, bool all);

// The sets whose members an object's elements are, one by one, or combine: the last set's members fastest.
// None: the elements follow one another in another way.
struct ELEMENTSETS {
  std::vector<int> sets;
  std::vector<int> members = {}; // or combinations, one for each element; none: all of them
};
enum ELEMENTLAYOUT {
  INTABLE, // the sets that a set combines go down and across
  INLIST,  // each element has a line of its own, beside its name
  // Written, elements also stand beside names that only a larger set has read, and leave out cells of a
  // table.
  INWRITTENTABLE,
  INWRITTENLIST
};
// `objects` are all of the statement. What it writes beside names of its own needs no others.
ELEMENTSETS FINDELEMENTSETS(const ENGINESTATE& state, const LISTITEM& object,
                            const std::vector<LISTITEM>& objects, const ELEMENTPLACE& place,
                            ELEMENTLAYOUT layout);
// Remembers names that the model itself has written, one after the other, where it had read none.
void NOTEWRITTENNAMES(ENGINESTATE& state, int set, const std::string& where, int first, int line);
