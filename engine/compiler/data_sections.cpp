// DATA and INIT sections: values typed in the text for attributes, scalar variables and sets.
#include <utility>

#include "engine/compiler/actions.h"
#include "engine/compiler/data_values.h"
#include "engine/compiler/member_lists.h"
#include "engine/compiler/reader.h"
#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/executors/object_resolution.h"

namespace {

// What a name left of "=" means for the common parent set.
void noteParent(DATASTATEMENT& statement, int parent) {
  // A negative parent means that no name has been noted yet. An attribute of set 3 followed by a
  // scalar, which counts as 0, leaves parent 3 and sets `mixed`.
  if (statement.parent < 0) statement.parent = parent;
  if (statement.parent != parent) statement.mixed = true;
}

void addAttributeColumn(ENGINESTATE& state, COMPILERREC& rec, int attribute) {
  DATASTATEMENT& statement = rec.DATASTMT;
  int set = ints(state, state.sets.ATTRSET)[attribute];
  // The column holds the attribute's place within its set, counted from 1: attribute 9 of a set
  // whose attributes start at 7 has place 3.
  statement.columns.push_back({ITEM_ATTR, attribute - ints(state, state.sets.SETATTRSTART)[set] + 1, set});
  // With sets on the left the number of values depends on the members typed, so there is nothing
  // to count.
  if (statement.nsets > 0) return;
  bool empty = isEmptySet(state, set);
  if (!empty && RESOLVEOBJECT(state, set)) return fail(rec, MSG_REPORTED);
  int members = ints(state, state.sets.SETMEMBERCOUNT)[set];
  // A set without members gets them from this statement, and the count stays open. Otherwise each
  // attribute adds its members: two attributes over a set of 5 require 10 values.
  if (empty || members == 0) {
    statement.definedset = set;
    statement.required = HUGECOUNT;
  } else if (statement.required < HUGECOUNT) {
    statement.required += members;
  }
}

// A primitive set takes one column, a derived set one for each primitive parent, so a member over
// two parents is typed as two names. The loop below does nothing for a primitive set.
void addSetColumns(ENGINESTATE& state, DATASTATEMENT& statement, int set) {
  auto starts = ints(state, state.sets.SETPARSTART);
  if (starts[set] == starts[set + 1])
    statement.columns.push_back({ITEM_SET, set, 0});
  else
    ints(state, state.sets.SETKIND)[set] = SET_STORED;
  for (int i = starts[set]; i < starts[set + 1]; ++i)
    statement.columns.push_back({ITEM_SET, ints(state, state.sets.PRIMPARENTS)[i], 0});
  statement.required = HUGECOUNT;
}

} // namespace

void openData(ENGINESTATE& state, COMPILERREC& rec) {
  if (!readSectionName(state, rec, rec.TOKEN == TK_DATANAMED || rec.TOKEN == TK_INITNAMED)) return;
  // Sections of this kind cannot be nested, nor opened in a submodel or in CALC.
  if (rec.SUBMODEL || rec.INCALC || rec.INDATA || rec.ININIT) return fail(rec, MSG_SYNTAX);
  (rec.TOKEN == TK_DATA || rec.TOKEN == TK_DATANAMED ? rec.INDATA : rec.ININIT) = true;
  rec.DATASTMT = {};
}

void closeData(ENGINESTATE& state, COMPILERREC& rec) {
  rec.INDATA = rec.ININIT = false;
  endUnit(state, rec);
}

// Only checks and collects the names. The columns wait for buildColumns, because
// addAttributeColumn must know whether a set stands anywhere on the left, even behind the
// attribute.
void addTarget(ENGINESTATE& state, COMPILERREC& rec) {
  DATASTATEMENT& statement = rec.DATASTMT;
  int number;
  switch (FINDNAMEINDEX(state, rec.scanned.text, number)) {
  case NAME_NONE:
  case NAME_SCALAR: noteParent(statement, 0); break;
  case NAME_ATTR: noteParent(statement, ints(state, state.sets.ATTRSET)[number]); break;
  case NAME_SET:
    if (rec.ININIT) return fail(rec, MSG_SETSININIT);
    if (ints(state, state.sets.SETDEFINED)[number] > 0) return fail(rec, MSG_SETREDEFINED);
    ++statement.nsets;
    statement.definedset = number;
    noteParent(statement, number);
    break;
  case NAME_ROW: return fail(rec, MSG_ROWNAMEUSE);
  case NAME_SUBMODEL: return fail(rec, MSG_SUBMODELNAMEUSE);
  default: return fail(rec, MSG_SYNTAX);
  }
  statement.names.push_back(rec.scanned.text);
}

void buildColumns(ENGINESTATE& state, COMPILERREC& rec) {
  DATASTATEMENT& statement = rec.DATASTMT;
  for (const std::string& name : statement.names) {
    int number;
    switch (FINDNAMEINDEX(state, name, number)) {
    case NAME_ATTR: addAttributeColumn(state, rec, number); break;
    case NAME_SET: addSetColumns(state, statement, number); break;
    case NAME_NONE:
      // An unknown name becomes a scalar variable and then shares the column code below. If that
      // fails, a column with number 0 is still added, but the test after the switch ends the loop.
      number = ADDSCALARVARIABLE(state, name);
      if (number == 0) fail(rec, MSG_COMPILERMEMORY);
      [[fallthrough]];
    default:
      statement.columns.push_back({ITEM_SCALAR, number, 0});
      if (statement.required < HUGECOUNT) ++statement.required;
    }
    if (rec.NERR != 0) return;
  }
  // HUGECOUNT stands for an open count and must not be used as a size to reserve.
  if (statement.required < HUGECOUNT) {
    statement.values.reserve(statement.required);
    statement.marks.reserve(statement.required);
  }
}

void addValue(ENGINESTATE& state, COMPILERREC& rec) {
  DATASTATEMENT& statement = rec.DATASTMT;
  // Taking the sign also clears it, so it applies to this number only.
  const bool negative = std::exchange(statement.negative, false);
  double value = negative ? -rec.scanned.real : rec.scanned.real;
  // The sign was a token of its own, so the typed text would not match a negated value and is left
  // out.
  std::string_view typed = negative ? "" : TYPEDTOKEN(state.reader);
  fail(rec, takeValue(state, statement, rec.INDATA, value, VALUE_GIVEN, typed));
  // Runs of plain numbers are taken here without a pass through the state machine for each.
  // Tracing from level 2 turns this off, so that the states are traced one by one.
  while (rec.NERR == 0 && state.io.TRACELEVEL < 2 && SCANPLAINNUMBER(state, value))
    fail(rec, takeValue(state, statement, rec.INDATA, value, VALUE_GIVEN, TYPEDTOKEN(state.reader)));
}

void signValue(ENGINESTATE&, COMPILERREC& rec) {
  // Signs add up: two minuses cancel out, and a plus changes nothing.
  if (rec.TOKEN == TK_MINUS) rec.DATASTMT.negative = !rec.DATASTMT.negative;
}

void addValueName(ENGINESTATE& state, COMPILERREC& rec) {
  // A name that may open a range is held back and not stored yet; endValueRange then delivers the
  // names of the range one by one.
  if (!holdRangeStart(state, rec)) fail(rec, takeMember(state, rec.DATASTMT, rec.scanned.text));
}

void endValueRange(ENGINESTATE& state, COMPILERREC& rec) {
  expandRange(rec, [&](std::string_view name) { return takeMember(state, rec.DATASTMT, name); });
}

void askValue(ENGINESTATE& state, COMPILERREC& rec) {
  // The infinite value only fills the place; VALUE_ASKED is what marks it as still to be asked
  // for.
  fail(rec, takeValue(state, rec.DATASTMT, rec.INDATA, ENGINEINF, VALUE_ASKED));
}

// A comma behind a value merely separates. One that follows another comma stands for an omitted
// value, so "1,,3" gives three values with the second left out.
void commaInValues(ENGINESTATE& state, COMPILERREC& rec) {
  if (rec.OLDSTATE == ST_VALUES || rec.OLDSTATE == ST_VALUECOMMA)
    fail(rec, takeValue(state, rec.DATASTMT, rec.INDATA, 0, VALUE_OMITTED));
}

void endValues(ENGINESTATE& state, COMPILERREC& rec) {
  // A comma just before the end leaves out one more value, just as two commas in a row do.
  if (rec.OLDSTATE == ST_VALUECOMMA) commaInValues(state, rec);
  endInput(state, rec);
}

void endInput(ENGINESTATE& state, COMPILERREC& rec) {
  // The values are stored together, and only if nothing has failed; the record is cleared either
  // way for the next statement of the section.
  if (rec.NERR == 0) fail(rec, storeStatement(state, rec.DATASTMT, rec.INDATA));
  rec.DATASTMT = {};
}
