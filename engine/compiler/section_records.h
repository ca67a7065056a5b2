// What the compiler keeps while it reads a set declaration or a statement of a DATA or INIT section.
#pragma once

#include <string>
#include <vector>

#include "engine/datalinks/link.h"
#include "platform/numerics/large_pages.h"

// A set declaration; the set is the last one of the set table.
struct SETDECLARATION {
  std::vector<int> tuple; // member that is being read, part by part
  std::string rangestart; // first member of a range, until the last one is read
  bool condition = false; // a membership condition is being compiled
  int start = 0;          // NUMINS before it
};

// A column of values: an attribute, a scalar variable, or one primitive set of the set that gets members.
struct DATACOLUMN {
  int kind = 0;   // ITEM_ATTR, ITEM_SCALAR or ITEM_SET
  int object = 0; // variable of a scalar, place of an attribute within its set, else the primitive set
  int set = 0;    // of an attribute
  int variable = 0, step = 0; // the first row's, and from there to the next row's, once the set is known
};

enum VALUEMARK : char { VALUE_GIVEN, VALUE_ASKED, VALUE_OMITTED };

// The values of a statement are kept until its end, row by row without the names of members. Only then is it
// known how many there are, and so how many members a set gets and what a single value stands for.
struct DATASTATEMENT {
  std::vector<std::string> names; // left of "="
  std::vector<DATACOLUMN> columns;
  LARGELIST<double> values;
  std::vector<VALUEMARK> marks;
  int nvalues = 0;  // read so far, names of members included
  int required = 0; // HUGECOUNT: any number
  int parent = -1;  // common parent set; -1 none yet, 0 for scalars
  bool mixed = false;
  int definedset = 0;     // set that gets members; only its attributes are named when nsets is 0
  int nsets = 0;          // sets left of "="
  bool negative = false;  // sign of the next number
  std::vector<int> tuple; // member that is being read, part by part
  int seed = 0;           // of @QRAND(

  const DATALINK* link = nullptr; // that gives the values; null with arguments: @IMPORT(, which gives none
  std::vector<std::string> arguments;
};
