// Cells from workbooks and databases, as the engine takes them.
#pragma once

#include <vector>

#include "engine/datalinks/list_rows.h"
#include "engine/messages/numbers.h"

bool ISBLANKCELL(const CELL& cell); // empty, or nothing but blanks

// Turns a cell into a valid name. Answers the number of a message, 0 for none.
FAILURE TAKENAMECELL(ENGINESTATE& state, CELL& cell);

// Whether a cell is the member's name, however it is spelled there: then it may stay as it is.
bool ISNAMECELL(ENGINESTATE& state, CELL cell, const CELL& name);

// The same for a table of members, a column for each index. Blank rows are dropped; `rows` has those that
// stay.
FAILURE TAKEGAPPEDSET(ENGINESTATE& state, LISTTABLE& table, std::vector<int>& rows);

// Drops the blank cells at the end. False: there is another one, or a text.
[[nodiscard]] bool TAKEOUTSIDENUMBERS(std::vector<CELL>& cells);

// A number and nothing else. What is beyond all numbers becomes infinite.
[[nodiscard]] bool READNUMBER(std::string_view text, double& value);
