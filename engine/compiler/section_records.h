// What the compiler keeps while it reads a set declaration or a statement of a DATA or INIT section.
#pragma once

#include <string>
#include <vector>

// A set declaration; the set is the last one of the set table.
struct SETDECLARATION {
  int nparents = 0;
  int dimension = 0;        // 0 for a primitive set
  std::vector<int> tuple;   // member that is being read, part by part
  bool condition = false;   // a membership condition was compiled
  bool linkpending = false; // a link gives the members
  int start = 0;            // NUMINS when the declaration began
};

// A column of values: an attribute, a scalar, or one primitive set of the sets that get members.
struct DATACOLUMN {
  int position = 0; // variable that gets the next value
  int object = 0;
  int kind = 0; // ITEM_ATTR, ITEM_SCALAR or ITEM_SET
  int stride = 1;
  int item = 0;
  std::vector<double> values; // kept back while the statement defines the set
  std::vector<int> states;
};

struct DATASTATEMENT {
  std::vector<std::string> names; // left of "="
  std::vector<int> lines;
  std::vector<DATACOLUMN> columns;
  int nvalues = 0;  // read so far
  int required = 0; // HUGECOUNT: any number
  int parent = -1;  // common parent set; -1 none yet, 0 mixed
  bool mixed = false;
  bool emptyparent = false;
  int nsets = 0; // sets left of "="
  int signs = 0; // minus signs before the next number
  std::vector<int> tuple;
  int linkkind = 0; // of an input link
  std::vector<std::string> arguments;
};
