// Data links and @QRAND( as the values of a DATA or INIT statement, and links as the members of a set.
#include <algorithm>
#include <cmath>

#include "engine/compiler/actions.h"
#include "engine/compiler/data_values.h"
#include "engine/compiler/member_lists.h"
#include "engine/core/clock.h"
#include "engine/core/name_tables.h"
#include "engine/executors/set_members.h"
#include "engine/messages/display_names.h"
#include "engine/session/output.h"
#include "platform/numerics/random_numbers.h"

namespace {

// The object's name and the expected count go straight into state.errors, the found count goes in
// through failFor.
void failCount(ENGINESTATE& state, COMPILERREC& rec, const std::string& object, int found, int expected) {
  state.errors.ERRTEXT = object;
  state.errors.ERRARG[3] = expected;
  fail(rec, failFor(state, found, MSG_OBJECTVALUECOUNT));
}

// Asks the link of the statement for what its objects take.
[[nodiscard]] bool readLink(ENGINESTATE& state, COMPILERREC& rec, const std::vector<LISTITEM>& objects,
                            int entries, std::vector<LISTTABLE>& tables) {
  // The link must be set by now: openMemberLink sets it for the members of a set, and
  // readInputLink returns early when there is none.
  const DATALINK& link = *rec.DATASTMT.link;
  LINKCALL call = {.arguments = rec.DATASTMT.arguments, .objects = objects, .entries = entries};
  int message = link.complete(state, call);
  // The tables are read only when complete has answered 0; a message from either call ends the
  // statement.
  if (message == 0) message = link.read(state, call, tables);
  fail(rec, message);
  return message == 0;
}

// The names of a set make whole members, or the message tells how many there should be.
[[nodiscard]] bool checkMembers(ENGINESTATE& state, COMPILERREC& rec, int set, int found) {
  const int dimension = OBJECTRANGELEN(state, set);
  if (found % dimension == 0) return true;
  // The next full count above what was found: 7 names for a set of dimension 3 give (7 / 3 + 1) *
  // 3 = 9.
  failCount(state, rec, GETNAME(state, state.sets.SETNAMES, set), found, (found / dimension + 1) * dimension);
  return false;
}

// The members of the set that is being declared.
void readMembers(ENGINESTATE& state, COMPILERREC& rec) {
  const int set = state.sets.NSETS;
  std::vector<LISTTABLE> tables;
  // HUGECOUNT leaves the number of entries open, since the link decides how many members the set
  // gets.
  if (!readLink(state, rec, {{ITEM_SET, set, {}}}, HUGECOUNT, tables)) return;
  const std::vector<CELL>& names = tables[0].cells;
  if (!checkMembers(state, rec, set, int(names.size()))) return;
  // In a primitive set each name is a member. Otherwise the names are parts of members, and
  // rec.SETDECL.tuple is handed to every call so that the parts of one member can come together.
  const bool primitive = OBJECTDIM(state, set) == 0;
  for (const CELL& name : names)
    if (int message = primitive ? appendMember(state, set, name.text)
                                : appendTuplePart(state, set, name.text, rec.SETDECL.tuple))
      return fail(rec, message);
}

// A text cell is taken as a member and any other cell as a value, so one table can mix both. The
// first failure ends the loop, with the cells before it already taken.
void takeCells(ENGINESTATE& state, COMPILERREC& rec, const std::vector<CELL>& cells) {
  for (const CELL& cell : cells)
    if (int message = cell.kind == CELL::TEXT ? takeMember(state, rec.DATASTMT, cell.text)
                                              : takeValue(state, rec.DATASTMT, rec.INDATA, cell.number))
      return fail(rec, message);
}

// Stores an object as a statement of its own.
void storeObject(ENGINESTATE& state, COMPILERREC& rec, const std::string& name, const LISTITEM& object,
                 const std::vector<CELL>& cells) {
  // This clears the whole statement, its link, names and arguments too, so a caller must copy
  // whatever it still needs.
  rec.DATASTMT = {};
  rec.scanned.text = name;
  addTarget(state, rec);
  buildColumns(state, rec);
  if (rec.NERR != 0) return;
  // required was cleared above, so it can be read only after addTarget and buildColumns have set
  // up the statement for this one object.
  const int found = int(cells.size()), expected = rec.DATASTMT.required;
  if (object.kind == ITEM_SET && !checkMembers(state, rec, object.number, found)) return;
  if (expected < HUGECOUNT && found != expected) return failCount(state, rec, name, found, expected);
  takeCells(state, rec, cells);
  endInput(state, rec);
}

} // namespace

void openInputLink(ENGINESTATE& state, COMPILERREC& rec) {
  DATASTATEMENT& statement = rec.DATASTMT;
  ++state.program.NEXTREFS;
  if (rec.TOKEN == TK_IMPORT) return; // reads nothing
  if (rec.TOKEN == TK_WKX) return fail(rec, MSG_WKX);
  statement.link = linkOf(state, rec);
  // With secondset 0 the link serves several objects, each with a table of its own, and the limits
  // below don't apply. Otherwise secondset is the message for a second set.
  if (statement.link->secondset == 0) return;
  if (statement.nsets > 1) fail(rec, statement.link->secondset);
  if (statement.mixed) fail(rec, MSG_OTHERPARENTSET);
  if ((statement.link->traits & NEEDSMEMBERS) && statement.nsets == 0 && statement.definedset > 0)
    fail(rec, MSG_NULLSET);
}

void addInputArgument(ENGINESTATE&, COMPILERREC& rec) {
  rec.DATASTMT.arguments.push_back(rec.scanned.text);
}

void commaInInputLink(ENGINESTATE&, COMPILERREC& rec) {
  // Refuses a comma that comes straight from state ST_INLINK, with the link's own message, or as a
  // syntax error where no link is set.
  if (rec.OLDSTATE == ST_INLINK) fail(rec, rec.DATASTMT.link ? rec.DATASTMT.link->leftout : MSG_SYNTAX);
}

void readInputLink(ENGINESTATE& state, COMPILERREC& rec) {
  if (rec.INSETS) return readMembers(state, rec);
  rec.STATE = ST_INPUTDONE;
  DATASTATEMENT& statement = rec.DATASTMT;
  // After TK_IMPORT openInputLink has set no link, and the statement ends here without values.
  if (!statement.link) return;
  std::vector<LISTITEM> objects;
  for (const std::string& name : statement.names) {
    int number, kind = FINDNAMEINDEX(state, name, number);
    objects.push_back({kind == NAME_SET    ? ITEM_SET
                       : kind == NAME_ATTR ? ITEM_ATTR
                                           : ITEM_SCALAR,
                       number,
                       {}});
  }
  std::vector<LISTTABLE> tables;
  if (!readLink(state, rec, objects, statement.required, tables)) return;
  if (statement.link->secondset == 0) {
    // A copy, since storeObject clears rec.DATASTMT, which statement refers to.
    const std::vector<std::string> names = statement.names;
    // Objects, names and tables are matched by index in both passes: with an attribute A named
    // before a set S, the first pass stores S and the second A.
    for (bool sets : {true, false}) // attributes need the members
      for (size_t i = 0; i < names.size() && rec.NERR == 0; ++i)
        if ((objects[i].kind == ITEM_SET) == sets)
          storeObject(state, rec, names[i], objects[i], tables[i].cells);
    return;
  }
  // Here the first table holds the values for all objects in one run, so its size is compared with
  // the total of the statement.
  const int found = int(tables[0].cells.size());
  if (statement.required < HUGECOUNT && found != statement.required)
    return fail(rec, failFor(state, statement.required, MSG_VALUECOUNT));
  takeCells(state, rec, tables[0].cells);
}

void openQrand(ENGINESTATE&, COMPILERREC& rec) {
  // This seed stays in force unless seedQrand replaces it.
  rec.DATASTMT.seed = CLOCKHUNDREDTHS();
}

void seedQrand(ENGINESTATE& state, COMPILERREC& rec) {
  int& seed = rec.DATASTMT.seed;
  // For a variable this is a passing value: it is replaced at the end, or the statement fails.
  seed = rec.scanned.integer;
  if (rec.STATE == ST_QRANDSEED) return;
  int variable;
  if (FINDNAMEINDEX(state, rec.scanned.text, variable) != NAME_SCALAR ||
      ints(state, state.vars.VARSTATE)[variable] < VS_FIXED)
    return fail(rec, MSG_SEED);
  // The sign and the fraction are dropped, so -7.9 gives 7, and the cap keeps the conversion
  // within the range of int.
  seed = int(std::min<double>(std::abs(reals(state, state.vars.VARPOINT)[variable]), HUGECOUNT));
}

void drawQrand(ENGINESTATE& state, COMPILERREC& rec) {
  DATASTATEMENT& statement = rec.DATASTMT;
  rec.STATE = ST_INPUTDONE;
  if (statement.nsets > 0) return fail(rec, MSG_SAMPLEDSET);
  if (statement.columns.size() != 1 || statement.columns[0].kind != ITEM_ATTR)
    return fail(rec, MSG_SECONDSAMPLED);
  int set = statement.parent;
  if (ints(state, state.sets.SETKIND)[set] == SET_STORED) return fail(rec, MSG_SAMPLEDSPARSE);
  if (statement.definedset > 0) return fail(rec, MSG_NULLSET);

  // The members of the first parent are the points, all others together the dimensions.
  auto starts = ints(state, state.sets.SETPARSTART);
  auto counts = ints(state, state.sets.SETMEMBERCOUNT);
  // For a set over parents of 4 and 3 members counts[set] is 12, so there are 4 points of 12 / 4 =
  // 3 dimensions. A set without parents has its own members as the points, in one dimension.
  int points =
      starts[set + 1] > starts[set] ? counts[ints(state, state.sets.PRIMPARENTS)[starts[set]]] : counts[set];
  std::vector<double> sample(counts[set]);
  int seed = std::max(statement.seed, 1); // from 0 every draw would be 0
  STRATIFIEDSAMPLE(points, counts[set] / points, sample, seed);
  for (double value : sample)
    if (int message = takeValue(state, statement, rec.INDATA, value)) return fail(rec, message);
}

void openMemberLink(ENGINESTATE& state, COMPILERREC& rec) {
  ++state.program.NEXTREFS;
  // Nothing of an earlier statement may reach the link, as readLink passes on whatever arguments
  // stand here.
  rec.DATASTMT = {};
  rec.DATASTMT.link = linkOf(state, rec);
}

void numberPointerSet(ENGINESTATE&, COMPILERREC& rec) {
  // The number is kept as text, so the link gets it in the same form as the arguments from
  // addInputArgument.
  rec.DATASTMT.arguments.push_back(FMTDBL16G(rec.scanned.real));
}
