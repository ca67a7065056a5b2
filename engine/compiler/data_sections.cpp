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
  if (statement.parent < 0) statement.parent = parent;
  if (statement.parent != parent) statement.mixed = true;
}

void addAttributeColumn(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec, int attribute) {
  DATASTATEMENT& statement = rec.DATASTMT;
  int set = ints(work, state, state.sets.ATTRSET)[attribute];
  statement.columns.push_back(
      {ITEM_ATTR, attribute - ints(work, state, state.sets.SETATTRSTART)[set] + 1, set});
  if (statement.nsets > 0) return;
  bool empty = isEmptySet(work, state, set);
  if (!empty && RESOLVEOBJECT(work, state, set)) return fail(rec, MSG_REPORTED);
  int members = ints(work, state, state.sets.SETMEMBERCOUNT)[set];
  if (empty || members == 0) {
    statement.definedset = set;
    statement.required = HUGECOUNT;
  } else if (statement.required < HUGECOUNT) {
    statement.required += members;
  }
}

void addSetColumns(WORKSPACE& work, ENGINESTATE& state, DATASTATEMENT& statement, int set) {
  auto starts = ints(work, state, state.sets.SETPARSTART);
  if (starts[set] == starts[set + 1])
    statement.columns.push_back({ITEM_SET, set, 0});
  else
    ints(work, state, state.sets.SETKIND)[set] = SET_STORED;
  for (int i = starts[set]; i < starts[set + 1]; i++)
    statement.columns.push_back({ITEM_SET, ints(work, state, state.sets.PRIMPARENTS)[i], 0});
  statement.required = HUGECOUNT;
}

} // namespace

void openData(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  if (!readSectionName(work, state, rec, rec.TOKEN == TK_DATANAMED || rec.TOKEN == TK_INITNAMED)) return;
  if (rec.SUBMODEL || rec.INCALC || rec.INDATA || rec.ININIT) return fail(rec, MSG_SYNTAX);
  (rec.TOKEN == TK_DATA || rec.TOKEN == TK_DATANAMED ? rec.INDATA : rec.ININIT) = true;
  rec.DATASTMT = {};
}

void closeData(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  rec.INDATA = rec.ININIT = false;
  endUnit(work, state, rec);
}

void addTarget(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  DATASTATEMENT& statement = rec.DATASTMT;
  int number;
  switch (FINDNAMEINDEX(work, state, rec.scanned.text, number)) {
  case NAME_NONE:
  case NAME_SCALAR: noteParent(statement, 0); break;
  case NAME_ATTR: noteParent(statement, ints(work, state, state.sets.ATTRSET)[number]); break;
  case NAME_SET:
    if (rec.ININIT) return fail(rec, MSG_SETSININIT);
    if (ints(work, state, state.sets.SETDEFINED)[number] > 0) return fail(rec, MSG_SETREDEFINED);
    statement.nsets++;
    statement.definedset = number;
    noteParent(statement, number);
    break;
  case NAME_ROW: return fail(rec, MSG_ROWNAMEUSE);
  case NAME_SUBMODEL: return fail(rec, MSG_SUBMODELNAMEUSE);
  default: return fail(rec, MSG_SYNTAX);
  }
  statement.names.push_back(rec.scanned.text);
}

void buildColumns(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  DATASTATEMENT& statement = rec.DATASTMT;
  for (const std::string& name : statement.names) {
    int number;
    switch (FINDNAMEINDEX(work, state, name, number)) {
    case NAME_ATTR: addAttributeColumn(work, state, rec, number); break;
    case NAME_SET: addSetColumns(work, state, statement, number); break;
    case NAME_NONE:
      number = ADDSCALARVARIABLE(work, state, name);
      if (number == 0) fail(rec, MSG_COMPILERMEMORY);
      [[fallthrough]];
    default:
      statement.columns.push_back({ITEM_SCALAR, number, 0});
      if (statement.required < HUGECOUNT) statement.required++;
    }
    if (rec.NERR != 0) return;
  }
  if (statement.required < HUGECOUNT) {
    statement.values.reserve(statement.required);
    statement.marks.reserve(statement.required);
  }
}

void addValue(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  DATASTATEMENT& statement = rec.DATASTMT;
  const bool negative = std::exchange(statement.negative, false);
  double value = negative ? -rec.scanned.real : rec.scanned.real;
  std::string_view typed = negative ? "" : TYPEDTOKEN(state.reader);
  fail(rec, takeValue(work, state, statement, rec.INDATA, value, VALUE_GIVEN, typed));
  while (rec.NERR == 0 && state.io.TRACELEVEL < 2 && SCANPLAINNUMBER(state, value))
    fail(rec, takeValue(work, state, statement, rec.INDATA, value, VALUE_GIVEN, TYPEDTOKEN(state.reader)));
}

void signValue(WORKSPACE&, ENGINESTATE&, COMPILERREC& rec) {
  if (rec.TOKEN == TK_MINUS) rec.DATASTMT.negative = !rec.DATASTMT.negative;
}

void addValueName(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  if (!holdRangeStart(work, state, rec)) fail(rec, takeMember(work, state, rec.DATASTMT, rec.scanned.text));
}

void endValueRange(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  expandRange(rec, [&](std::string_view name) { return takeMember(work, state, rec.DATASTMT, name); });
}

void askValue(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  fail(rec, takeValue(work, state, rec.DATASTMT, rec.INDATA, state.options.INF, VALUE_ASKED));
}

void commaInValues(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  if (rec.OLDSTATE == ST_VALUES || rec.OLDSTATE == ST_VALUECOMMA)
    fail(rec, takeValue(work, state, rec.DATASTMT, rec.INDATA, 0, VALUE_OMITTED));
}

void endValues(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  if (rec.OLDSTATE == ST_VALUECOMMA) commaInValues(work, state, rec);
  endInput(work, state, rec);
}

void endInput(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  if (rec.NERR == 0) fail(rec, storeStatement(work, state, rec.DATASTMT, rec.INDATA));
  rec.DATASTMT = {};
}
