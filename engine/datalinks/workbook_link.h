// Workbooks that @OLE reads and writes. They stay open until the run ends or its output has been written, so
// that each file is read once and saved once.
#pragma once

#include <map>
#include <string>

#include "platform/spreadsheet/workbook.h"

struct ENGINESTATE;

struct WORKBOOKS {
  std::map<std::string, WORKBOOK> open; // by their full paths
};

// Saves those that have been written and closes all. False: one of them stays as it was.
[[nodiscard]] bool CLOSEWORKBOOKS(ENGINESTATE& state);
