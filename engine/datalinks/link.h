// The data links of the modelling language, a row a kind. The statements of SETS, DATA, INIT and CALC
// sections gather what a link is asked for and let the row's functions do the rest; what travels are tables
// of cells.
#pragma once

#include <string>
#include <vector>

#include "engine/datalinks/attribute_table.h"
#include "engine/datalinks/list_rows.h"

struct LINKCALL {
  std::vector<std::string> arguments = {}; // between the link's parentheses; numbers as their digits
  std::vector<LISTITEM> objects = {};      // that it fills or whose values it writes; none: results of @WRITE
  bool output = false;
  bool calc = false;       // a statement of CALC
  int entries = HUGECOUNT; // names and values that the objects take; HUGECOUNT: any number
};

enum LINKTRAITS {
  TAKESNUMBERS = 1,  // arguments in CALC are numbers, not texts
  WRITESTEXTS = 2,   // text literals and @TABLE
  WRITESRESULTS = 4, // of @WRITE and @WRITEFOR, in CALC too
  WRITESROWS = 8,    // objects are columns of one table and have one length; else each has its own table
  NEEDSMEMBERS = 16, // does not take the members of a set from the number of values
  STANDSALONE = 32,  // an output that fails after a solve does not keep the others from being written
};

// What the message of a failure needs is left in state.errors.
struct DATALINK {
  int opcode; // of its statements in CALC
  int traits; // LINKTRAITS
  bool (*offered)(int host);
  int notoffered;   // message
  int badarguments; // message
  int leftout;      // message for a "," in the place of the first argument
  int secondset;    // message for a second set left of "="; 0: each object is read by itself
  int notable;      // message after a solve for objects that make no table; 0: the reason's own
  bool (*fits)(int arguments, int columns); // whether its arguments can take so many columns of @WRITE

  // Checks the arguments and adds those left out.
  FAILURE (*complete)(ENGINESTATE& state, LINKCALL& call);
  // Answers texts for the columns of sets and numbers for all others. The last row may be incomplete.
  FAILURE (*read)(ENGINESTATE& state, const LINKCALL& call, std::vector<LISTTABLE>& tables);
  FAILURE (*write)(ENGINESTATE& state, const LINKCALL& call, const std::vector<LISTTABLE>& tables);
};

const DATALINK* FINDLINK(int opcode); // null: none

// What the objects of a statement have to write: a LISTSTATUS, and the message that tells of it.
[[nodiscard]] int LINKTABLES(ENGINESTATE& state, const DATALINK& link, const std::vector<LISTITEM>& objects,
                             std::vector<LISTTABLE>& tables);
FAILURE LISTMESSAGE(int status);
// Says that a statement has written nothing, as no solve has found its values: what was there stays.
void TELLNOANSWER(ENGINESTATE& state, const DATALINK& link, const LINKCALL& call);

// Lists the arguments as completed, from a trace level on; `routine` is the name that the trace gives.
void TRACELINKARGUMENTS(ENGINESTATE& state, int level, std::string_view routine,
                        const std::vector<std::string>& arguments);

// The functions of the rows.
FAILURE COMPLETETEXT(ENGINESTATE& state, LINKCALL& call);
FAILURE READTEXT(ENGINESTATE& state, const LINKCALL& call, std::vector<LISTTABLE>& tables);
FAILURE WRITETEXT(ENGINESTATE& state, const LINKCALL& call, const std::vector<LISTTABLE>& tables);
FAILURE COMPLETEWORKBOOK(ENGINESTATE& state, LINKCALL& call);
FAILURE READWORKBOOK(ENGINESTATE& state, const LINKCALL& call, std::vector<LISTTABLE>& tables);
FAILURE WRITEWORKBOOK(ENGINESTATE& state, const LINKCALL& call, const std::vector<LISTTABLE>& tables);
FAILURE COMPLETEDATABASE(ENGINESTATE& state, LINKCALL& call);
FAILURE READDATABASE(ENGINESTATE& state, const LINKCALL& call, std::vector<LISTTABLE>& tables);
FAILURE WRITEDATABASE(ENGINESTATE& state, const LINKCALL& call, const std::vector<LISTTABLE>& tables);
FAILURE COMPLETEPOINTER(ENGINESTATE& state, LINKCALL& call);
FAILURE READPOINTER(ENGINESTATE& state, const LINKCALL& call, std::vector<LISTTABLE>& tables);
FAILURE WRITEPOINTER(ENGINESTATE& state, const LINKCALL& call, const std::vector<LISTTABLE>& tables);
