// The database that @ODBC reads and writes. One is open at a time, until the run ends.
#pragma once

#include <set>
#include <string>

#include "platform/database/database.h"

struct ENGINESTATE;

struct DATABASELINK {
  std::string source;
  DATABASE database;
  std::set<std::string> gaps; // tables with empty fields between the names of members
};

// Opens a data source, or keeps it when it is the one in use. False: ERRTEXT tells why.
bool OPENDBLINK(ENGINESTATE& state, const std::string& source);
void CLOSEDBLINK(ENGINESTATE& state);
