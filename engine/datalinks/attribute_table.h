// Prints an attribute, or the members of a set, as a table whose last indices run across the page.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/datalinks/list_rows.h"
#include "engine/messages/numbers.h"

// What @TABLE lays out: a set, the attribute's place in it (0: the set itself, an X for each member), and the
// set's indices from 1 in the order in which the table uses them; the last `across` of them run across.
struct TABLELAYOUT {
  int set, place, across;
  std::vector<int> order;
};

// What it shows, as an object of a list.
LISTITEM TABLEOBJECT(const ENGINESTATE& state, const TABLELAYOUT& layout);

// The table as a list of its lines, or line by line. 0, or the message that tells why there is none. `found`:
// as for SELECTLISTROWS.
FAILURE TABLELINES(ENGINESTATE& state, const TABLELAYOUT& layout, LISTTABLE& lines);
FAILURE WRITEATTRTABLE(ENGINESTATE& state, int set, int place, const std::vector<int>& order, int across,
                       bool found, const std::function<void(const std::string&)>& line);
