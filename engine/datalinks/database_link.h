// The database that @ODBC reads and writes. One is open at a time, until the run ends.
#pragma once

#include <string>

#include "platform/database/database.h"

struct ENGINESTATE;

struct DATABASELINK {
  std::string source;
  DATABASE database;
};

// Opens a data source, or keeps it when it is the one in use. False: ERRTEXT tells why.
[[nodiscard]] bool OPENDBLINK(ENGINESTATE& state, const std::string& source);
void CLOSEDBLINK(ENGINESTATE& state);
