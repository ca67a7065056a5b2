// Cells from workbooks and databases, as the engine takes them.
#pragma once

#include <vector>

#include "engine/datalinks/list_rows.h"

bool ISBLANKCELL(const CELL& cell); // empty, or nothing but blanks

// Turns a table of members, a column for each index, into valid names. Blank rows are dropped. Answers the
// number of a message, 0 for none.
int TAKEOUTSIDENAMES(ENGINESTATE& state, LISTTABLE& table);

// Drops the blank cells at the end. False: there is another one, or a text.
bool TAKEOUTSIDENUMBERS(std::vector<CELL>& cells);
