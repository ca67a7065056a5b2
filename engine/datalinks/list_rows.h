// Turns a list of model objects into a table: a row for each element, one or more columns for each object.
#pragma once

#include <cmath>
#include <string>
#include <vector>

#include "engine/core/state.h"

struct LISTITEM {
  int kind;   // ITEM_..., plus 1 for @DUAL, 2 for @RANGEU, 3 for @RANGED; below 0: a PROGRESSVALUE
  int number; // of the object among those of its kind; 0: all scalar variables, or all rows
  std::string text;
  bool single = false; // `number` is that of one row, not of a named constraint
};

// More columns than output statements ask for. Those of scalar variables are followed by those of attributes.
enum {
  ITEM_ROWINDICES = 14, // the members that a row was generated for
  ITEM_LOWER = 15,
  ITEM_UPPER = 16,
  ITEM_CLASS = 17, // "L", "N" for a nonlinear column, "F" for one that is fixed
  ITEM_TYPE = 18,  // "I" for an integer variable, else "C"
  ITEM_ATTRLOWER = 19,
  ITEM_ATTRUPPER,
  ITEM_ATTRCLASS,
  ITEM_ATTRTYPE,
  ITEM_ROWSENSE = 23,
  ITEM_ROWCLASS = 24,
  ITEM_ROWLABEL = 25,
  ITEM_LABEL = 27, // the variable's name
  ITEM_ATTRLABEL = 28
};

struct LISTTABLE {
  int rows = 0, columns = 0;
  std::vector<CELL> cells; // row by row
  const CELL& at(int row, int column) const { return cells[size_t(row) * columns + column]; }
};

// What stands for a bound that doesn't exist; null for all other cells.
inline const char* LIMITWORD(const CELL& cell) {
  if (cell.kind != CELL::NUMBER || !(std::fabs(cell.number) >= 1e300)) return nullptr;
  return cell.number > 0 ? "INFINITY" : "-INFINITY";
}

// The table of an expression's results.
LISTTABLE RESULTTABLE(std::vector<CELL> cells, int columns);

enum LISTSTATUS {
  LIST_NOANSWER = -1, // no solve has found the values: there is nothing to write
  LIST_DONE = 0,
  LIST_NONAME = 2,
  LIST_NODUALS = 4,
  LIST_SUBSTITUTED = 5, // ranges of a row that only fixes a variable
  LIST_NORANGES = 8,
  LIST_LENGTHS = 7, // MSGBUF has the names of two objects of different lengths
};
std::string OBJECTNAME(const ENGINESTATE& state, const LISTITEM& item);
// Whether each object has values to write. Single ones may be missing, unless the objects have to be `whole`,
// but not all that a solve had to find.
bool HASANSWERS(const ENGINESTATE& state, const std::vector<LISTITEM>& items, bool whole = false);
// `found`: the places of values that no solve has found stay empty, also those of a model without a solution.
[[nodiscard]] int SELECTLISTROWS(ENGINESTATE& state, const std::vector<LISTITEM>& items, LISTTABLE& table,
                                 bool found = false);

// The table as lines of text: names padded to their column's width, numbers in fields; `exact` gives them all
// the digits that bring back the same number.
std::vector<std::string> LISTLINES(const ENGINESTATE& state, const LISTTABLE& table, bool exact);

// The single values behind @STATUS(), @ITERS(), @TIME() and @OBJBND(), coded -1 to -4.
double PROGRESSVALUE(const ENGINESTATE& state, int code);
