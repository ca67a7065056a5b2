/*
 * Finds the functions and messages of a data link by its opcode and makes the tables that an
 * output statement hands to them. LINKTABLES follows the traits of the row that FINDLINK gives:
 * one table for all objects, or one for each. Its status goes through LISTMESSAGE, except for
 * LIST_NOANSWER, which has no case of its own there and is what TELLNOANSWER reports.
 */
#include "engine/datalinks/link.h"

#include <algorithm>
#include <iterator>

#include "engine/core/option_state.h"
#include "engine/executors/opcodes.h"
#include "engine/messages/numbers.h"
#include "engine/session/output.h"

namespace {

bool everywhere(int) {
  return true;
}
bool always(int, int) {
  return true;
}
// One range for all columns or one for each, behind the workbook.
bool inRanges(int arguments, int columns) {
  // For three columns, 2 arguments are the workbook and one range, and 4 are the workbook and
  // three ranges.
  return arguments == 2 || (arguments > 2 && arguments == columns + 1);
}
// Behind the data source and its table.
bool inColumns(int arguments, int columns) {
  return arguments == columns + 2;
}

// The values stand in the order of DATALINK's fields, so a change of that order has to be made in
// each row here.
const DATALINK DATALINKS[] = {
    {OP_TEXT, WRITESTEXTS | WRITESRESULTS | WRITESROWS, everywhere, 0, MSG_TEXTARGUMENTS, MSG_SYNTAX,
     MSG_SECONDSETDEFINED, MSG_TEXTOUTPUT, always, COMPLETETEXT, READTEXT, WRITETEXT},
    {OP_OLE, WRITESRESULTS, hasLinks, MSG_NOOLE, MSG_OLEARGUMENTS, MSG_NODEFAULTWORKBOOK, 0, 0, inRanges,
     COMPLETEWORKBOOK, READWORKBOOK, WRITEWORKBOOK},
    {OP_ODBC, WRITESROWS | NEEDSMEMBERS | STANDSALONE, hasLinks, MSG_NOODBC, MSG_ODBCARGUMENTS, MSG_SYNTAX,
     MSG_SECONDSETDEFINED, 0, inColumns, COMPLETEDATABASE, READDATABASE, WRITEDATABASE},
    {OP_POINTER, TAKESNUMBERS, hasPointers, MSG_NOPOINTER, MSG_POINTERARGUMENTS, MSG_SYNTAX,
     MSG_SECONDPOINTERSET, MSG_POINTEROUTPUT, always, COMPLETEPOINTER, READPOINTER, WRITEPOINTER},
};

} // namespace

const DATALINK* FINDLINK(int opcode) {
  auto row = std::find_if(std::begin(DATALINKS), std::end(DATALINKS),
                          [&](const DATALINK& link) { return link.opcode == opcode; });
  return row == std::end(DATALINKS) ? nullptr : row;
}

int LINKTABLES(ENGINESTATE& state, const DATALINK& link, const std::vector<LISTITEM>& objects,
               std::vector<LISTTABLE>& tables) {
  tables.clear();
  // Links that take numbers need a value for each element; the others can do with some.
  if (!HASANSWERS(state, objects, link.traits & TAKESNUMBERS)) return LIST_NOANSWER;
  if (link.traits & WRITESROWS) {
    const int status = SELECTLISTROWS(state, objects, tables.emplace_back(), true);
    // SELECTLISTROWS leaves the two names in MSGBUF, but the message of a link takes them from
    // ERRTEXT.
    if (status == LIST_LENGTHS) state.errors.ERRTEXT = state.errors.MSGBUF;
    return status;
  }
  // Selected one by one, the objects are not compared in length. The first failure ends the loop
  // with the tables made so far.
  for (const LISTITEM& object : objects)
    if (int status = SELECTLISTROWS(state, {object}, tables.emplace_back(), true)) return status;
  return LIST_DONE;
}

FAILURE LISTMESSAGE(int status) {
  switch (status) {
  case LIST_DONE: return 0;
  case LIST_NONAME: return MSG_UNKNOWNVARIABLE;
  case LIST_NODUALS: return MSG_DUALSOFF;
  case LIST_SUBSTITUTED: return MSG_SUBSTITUTEDROW;
  case LIST_NORANGES: return MSG_NORANGEVALUES;
  default: return MSG_TABLELENGTHS; // LIST_LENGTHS
  }
}

void TELLNOANSWER(ENGINESTATE& state, const DATALINK& link, const LINKCALL& call) {
  // Set before the output level is looked at, so it holds even if no line is printed.
  state.solution.WITHHELD = true;
  constexpr int NOTHING = 3; // is told at this level of TERSEO
  if (state.options.TERSEO >= NOTHING) return;
  std::string line = "  No solution to write";
  if (!call.arguments.empty() && !call.arguments[0].empty())
    line += (link.traits & TAKESNUMBERS ? " to pointer " : " to ") + call.arguments[0];
  std::string names;
  for (const LISTITEM& object : call.objects) {
    const std::string name = (names.empty() ? ": " : ", ") + OBJECTNAME(state, object);
    // The comparison keeps the blank before the name, so X is not mistaken for the end of MAX. A
    // name that follows itself, as for a value and its dual, is told once.
    if (!HASANSWERS(state, {object}, link.traits & TAKESNUMBERS) && !names.ends_with(name.substr(1)))
      names += name;
  }
  line += names;
  WRITELINE(state, state.io.DIVERTFILE, line);
}

void TRACELINKARGUMENTS(ENGINESTATE& state, int level, std::string_view routine,
                        const std::vector<std::string>& arguments) {
  if (state.io.TRACELEVEL < level) return;
  WRITELINE(state, state.io.OUTFILE, RUNTOGETHER("LEAVING ", routine, ", NTXTLIT = ", int(arguments.size())));
  for (const std::string& argument : arguments)
    WRITELINE(state, state.io.OUTFILE, "    STRING( I)=" + argument);
}
