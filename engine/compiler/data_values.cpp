/*
 * Gathers the values of a DATA or INIT statement column by column and writes them to the model's
 * variables when the statement ends. The running count nvalues steers it: its remainder by the
 * number of columns picks the next column, its quotient the row. Numbers and their marks wait in
 * the statement, while names go at once to the set being defined. storeStatement has to come last,
 * because a set without a column of its own gets its size there, and its variables can be found
 * only after that.
 */
#include "engine/compiler/data_values.h"

#include <algorithm>
#include <cmath>

#include "engine/compiler/member_lists.h"
#include "engine/compiler/reader.h"
#include "engine/core/name_tables.h"
#include "engine/executors/named_objects.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"
#include "engine/messages/display_names.h"

namespace {

// Checks that one more value fits.
FAILURE checkNext(ENGINESTATE& state, const DATASTATEMENT& statement) {
  if (statement.nvalues == statement.required) return failFor(state, statement.required, MSG_VALUECOUNT);
  return statement.mixed ? MSG_OTHERPARENTSET : 0;
}

// With 3 columns and 7 values taken, 7 % 3 is 1, so the next value belongs to the second column.
// There must be at least one column.
DATACOLUMN& nextColumn(DATASTATEMENT& statement) {
  return statement.columns[statement.nvalues % statement.columns.size()];
}

// Either state blocks a second DATA value. INIT values leave the state as it is, so they never
// block one.
bool isGiven(int variablestate) {
  return variablestate == VS_ASK || variablestate == VS_DATA;
}

// A set that has to get so many members.
struct DEFINITION {
  int set, members;
};

// A derived set with one empty parent: that parent has as many members as make the number come out.
FAILURE findEmptyParent(ENGINESTATE& state, DEFINITION& derived) {
  SETSTATE& sets = state.sets;
  const int set = derived.set;
  int empty = 0;
  // In 64 bits the product cannot overflow, as it is held to HUGECOUNT after each factor.
  int64_t others = 1;
  for (int i = ints(state, sets.SETDIRSTART)[set]; i < ints(state, sets.SETDIRSTART)[set + 1]; ++i) {
    int parent = ints(state, sets.DIRPARENTS)[i];
    if (isEmptySet(state, parent)) {
      // Two unknown sizes have no single solution. The same empty parent named twice ends here
      // too.
      if (empty > 0) return failFor(state, set, MSG_DYNAMICSET);
      empty = parent;
    } else {
      if (RESOLVEOBJECT(state, parent)) return MSG_REPORTED;
      others *= ints(state, sets.SETMEMBERCOUNT)[parent];
      if (others > HUGECOUNT) return failFor(state, set, MSG_DYNAMICSET);
    }
  }
  // The test for 0 must precede the remainder. With 12 members wanted and the other parents making
  // 3 combinations, the empty parent gets 4; 13 would leave a remainder and fail.
  if (empty == 0 || others == 0 || derived.members % others != 0) return failFor(state, set, MSG_DYNAMICSET);
  derived = {empty, int(derived.members / others)};
  return 0;
}

// Gives an empty set so many members: a primitive one the names 1, 2 and so on.
FAILURE defineImplicitly(ENGINESTATE& state, int set, int members) {
  std::vector<DEFINITION> chain; // each one's empty parent behind it
  DEFINITION next = {set, members};
  // Goes down from a derived set to its empty parent until a primitive set is reached, for only
  // that one can be given names.
  while (OBJECTDIM(state, next.set) > 0) {
    chain.push_back(next);
    if (int message = findEmptyParent(state, next)) return message;
  }
  ints(state, state.sets.SETDEFINED)[next.set] = 0; // it may have been said to have none
  for (int i = 1; i <= next.members; ++i)
    if (int message = appendMember(state, next.set, std::to_string(i))) return message;
  // Goes back up, parents first, since a set is resolved from its parents. The resulting count
  // must be the one wanted at each level.
  for (chain.push_back(next); !chain.empty(); chain.pop_back()) {
    const DEFINITION& defined = chain.back();
    if (RESOLVEOBJECT(state, defined.set)) return MSG_REPORTED;
    if (ints(state, state.sets.SETMEMBERCOUNT)[defined.set] != defined.members)
      return failFor(state, defined.set, MSG_DYNAMICSET);
  }
  return 0;
}

// A member's attributes lie side by side, so in a set with 3 attributes the step is 3 and the
// third row lies 6 behind the first.
void findVariables(const ENGINESTATE& state, DATACOLUMN& column) {
  if (column.kind == ITEM_SCALAR) column.variable = column.object;
  if (column.kind != ITEM_ATTR) return;
  auto attributes = ints(state, state.sets.SETATTRSTART);
  column.variable = MEMBERVARIABLE(state, column.set, 1, column.object);
  column.step = attributes[column.set + 1] - attributes[column.set];
}

} // namespace

// Looks at the primitive parents, so an empty one is found however deep it lies. Without such
// parents the set's own count decides.
bool isEmptySet(const ENGINESTATE& state, int set) {
  auto starts = ints(state, state.sets.SETPARSTART), parents = ints(state, state.sets.PRIMPARENTS);
  auto counts = ints(state, state.sets.SETMEMBERCOUNT);
  for (int i = starts[set]; i < starts[set + 1]; ++i)
    if (counts[parents[i]] == 0) return true;
  return starts[set] == starts[set + 1] && counts[set] == 0;
}

FAILURE takeValue(ENGINESTATE& state, DATASTATEMENT& statement, bool indata, double value, VALUEMARK mark,
                  std::string_view typed) {
  if (int message = checkNext(state, statement)) return message;
  DATACOLUMN& column = nextColumn(statement);
  if (column.kind == ITEM_SET) {
    if (mark != VALUE_GIVEN) return MSG_MEMBERSASKED;
    std::string name(typed);
    UPCASELINE(name);
    // Text of name characters is kept as typed. The test for empty text is needed because all_of
    // is true for an empty range.
    if (!name.empty() && std::all_of(name.begin(), name.end(), isNameCharacter))
      return takeMember(state, statement, name);
    // Written as a negation so that NaN is refused too; what passes fits an int.
    if (!(value > 0 && value <= HUGECOUNT) || value != std::floor(value)) return MSG_MEMBEREXPECTED;
    return takeMember(state, statement, std::to_string(int(value)));
  }
  // Reports a repeated value where it is read. Members of a set being defined may not be there
  // yet, so their check waits for storeStatement.
  if (indata && statement.definedset == 0) {
    // The column is a reference, so the lookup is kept for the later rows.
    if (column.variable == 0) findVariables(state, column);
    int row = statement.nvalues / int(statement.columns.size());
    int variable = column.variable + row * column.step;
    if (isGiven(ints(state, state.vars.VARSTATE)[variable]))
      return failFor(state, variable, MSG_INITIALIZEDTWICE);
  }
  statement.values.push_back(value);
  statement.marks.push_back(mark);
  ++statement.nvalues;
  return 0;
}

FAILURE takeMember(ENGINESTATE& state, DATASTATEMENT& statement, std::string_view name) {
  if (int message = checkNext(state, statement)) return message;
  const DATACOLUMN& column = nextColumn(statement);
  if (column.kind != ITEM_SET) return MSG_SYNTAX;
  // A name in the set's own column is a whole member; in another set's column it is one part of a
  // tuple.
  int message = column.object == statement.definedset
                    ? appendMember(state, statement.definedset, name)
                    : appendTuplePart(state, statement.definedset, name, statement.tuple);
  ++statement.nvalues;
  return message;
}

FAILURE storeStatement(ENGINESTATE& state, DATASTATEMENT& statement, bool indata) {
  int ncolumns = int(statement.columns.size()), set = statement.definedset;
  int rows = ncolumns > 0 ? statement.nvalues / ncolumns : 0;
  bool single = false; // one value in each column, for all its elements
  if (set == 0) {
    // Too few values are accepted only if there is exactly one for each column; every row then
    // gets the same ones.
    single = statement.nvalues != statement.required;
    if (single && statement.nvalues != ncolumns) return failFor(state, statement.required, MSG_VALUECOUNT);
    if (statement.parent > 0) rows = ints(state, state.sets.SETMEMBERCOUNT)[statement.parent];
  } else {
    if (statement.nvalues != rows * ncolumns) {
      state.errors.ERRARG[3] = statement.nvalues;
      state.errors.ERRARG[4] = statement.parent;
      return failFor(state, ncolumns, MSG_ARGUMENTMULTIPLE);
    }
    if (rows == 0) {
      ints(state, state.sets.SETDEFINED)[set] = 1;
    } else if (statement.nsets == 0) {
      // Without a column of names the rows give the size: 12 values in 3 columns make 4 members.
      if (int message = defineImplicitly(state, set, rows)) return message;
    } else if (RESOLVEOBJECT(state, set)) {
      return MSG_REPORTED;
    }
  }

  std::vector<DATACOLUMN> targets;
  for (DATACOLUMN column : statement.columns) {
    // With no rows there is no first member whose variable could be looked up.
    if (rows > 0) findVariables(state, column);
    if (column.kind == ITEM_SET) continue;
    targets.push_back(column);
    const int before = column.kind == ITEM_ATTR ? ints(state, state.sets.SETATTRSTART)[column.set] - 1 : 0;
    if (indata) NOTELATE(state, column.kind, before + column.object);
  }

  VARIABLESTATE& vars = state.vars;
  auto values = reals(state, vars.VARPOINT);
  auto states = ints(state, vars.VARSTATE), levels = ints(state, vars.VARLEVEL);
  auto answers = chars(state, vars.VARANSWER);
  std::vector<int> asked;
  size_t next = 0;
  for (int row = 0; row < rows; ++row) {
    // Going back to the start repeats the values for each row. Columns of sets have no entries
    // here, so `next` keeps step with the targets.
    if (single) next = 0;
    for (const DATACOLUMN& target : targets) {
      int variable = target.variable + row * target.step;
      double value = statement.values[next];
      VALUEMARK mark = statement.marks[next++];
      if (mark == VALUE_OMITTED) continue;
      if (indata) {
        // Finds what takeValue could not: the same column twice in one statement, or a single
        // value spread over later rows.
        if (isGiven(states[variable])) return failFor(state, variable, MSG_INITIALIZEDTWICE);
        states[variable] = mark == VALUE_ASKED ? VS_ASK : VS_DATA;
        levels[variable] = 0;
      } else if (states[variable] >= VS_FIXED) {
        continue;
      }
      values[variable] = value;
      if (mark == VALUE_ASKED)
        asked.push_back(variable);
      else
        answers[variable] = ANSWER_FOUND;
    }
  }

  BLOCK<int>& prompts = indata ? vars.DATAPROMPTS : vars.INITPROMPTS;
  int& nprompts = indata ? vars.NDATAPROMPTS : vars.NINITPROMPTS;
  // Room is made for all at once, before the count changes; the list starts at index 1.
  if (!asked.empty() && !makeRoom(state, prompts, nprompts + int64_t(asked.size())))
    return MSG_COMPILERMEMORY;
  for (int variable : asked) ints(state, prompts)[++nprompts] = variable;
  return 0;
}
