// A table as the database lists it, and what brings its rows into one order.
#pragma once

#include <vector>

#include "platform/database/statement.h"

struct TABLE {
  std::string name, sql; // as it is listed, and as statements take it
  std::vector<COLUMN> columns;
  std::vector<COLUMN> key; // its rows are sorted by it; none: only whole rows have one order
  bool writable = false;   // the key finds a row again

  // Of the rows when they were first read.
  int64_t rows = -1;
  size_t mark = 0; // made from their keys

  std::vector<COLUMN> find(const std::vector<std::string>& names) const;
};

TABLE FINDTABLE(const CONNECTION& connection, const std::string& name);
