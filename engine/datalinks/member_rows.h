// The rows that members have in a range of a workbook or in a table of a database. A row without a name
// belongs to none of them: what stands beside the gap is neither read nor written.
#pragma once

#include <string>
#include <vector>

#include "engine/datalinks/list_rows.h"

// Remembers the rows in which the names of a set were found. A workbook has no `table`.
void NOTEMEMBERROWS(ENGINESTATE& state, int set, const std::string& table, OUTSIDEROWS places);

// The rows of an object's elements.
OUTSIDEROWS ROWSOUTSIDE(WORKSPACE& work, const ENGINESTATE& state, const LISTITEM& object,
                        const std::string& table);

// Takes out the rows that belong to no member. What stands behind the names' range stays.
void DROPGAPS(std::vector<CELL>& cells, size_t width, const OUTSIDEROWS& places);
// Moves a table's rows to their places. Cells in between stay as they are.
void INSERTGAPS(LISTTABLE& table, const std::vector<int>& rows);
