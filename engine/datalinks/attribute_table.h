// Prints an attribute, or the members of a set, as a table whose last indices run across the page.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/datalinks/list_rows.h"

enum TABLESTATUS { TABLE_WRITTEN = 0, TABLE_DIMENSIONS = 1, TABLE_TOOWIDE = 2 };

// Attribute `place` of a set (0: the set itself, an X for each member). `order` lists the set's indices from
// 1 in the order in which the table uses them; the last `across` of them run across. `line` takes the lines.
// What @TABLE lays out: a set, the attribute's place in it, and the indices as above.
struct TABLELAYOUT {
  int set, place, across;
  std::vector<int> order;
};
int TABLELINES(WORKSPACE& work, ENGINESTATE& state, const TABLELAYOUT& layout,
               LISTTABLE& lines); // 0 or a message

int WRITEATTRTABLE(WORKSPACE& work, ENGINESTATE& state, int set, int place, const std::vector<int>& order,
                   int across, const std::function<void(const std::string&)>& line);
