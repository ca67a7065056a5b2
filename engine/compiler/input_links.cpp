// Data links and @QRAND( as the values of a DATA or INIT statement, and links as the members of a set.
#include <algorithm>
#include <cmath>

#include "engine/compiler/data_values.h"
#include "engine/compiler/member_lists.h"
#include "engine/compiler/section_actions.h"
#include "engine/core/clock.h"
#include "engine/core/name_tables.h"
#include "engine/core/text_scanners.h"
#include "engine/datalinks/text_values.h"
#include "engine/executors/set_members.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "platform/numerics/random_numbers.h"

namespace {

int failWith(ENGINESTATE& state, int code, int subject) {
  state.errors.ERRARG[2] = subject;
  return code;
}

int importTextFile(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  DATASTATEMENT& statement = rec.DATASTMT;
  if (statement.arguments.size() != 1) return 50;
  state.errors.MSGBUF = statement.arguments[0];
  std::vector<bool> named;
  for (const DATACOLUMN& column : statement.columns) named.push_back(column.kind == ITEM_SET);

  TEXTVALUES found;
  switch (READTEXTFILEVALUES(state, statement.arguments[0], named, statement.required, found)) {
  case 1: return 45;
  case 2: return 46;
  case 3: return 47;
  case 5: return failWith(state, 49, statement.required);
  }
  if (statement.required < HUGECOUNT && found.count != statement.required)
    return failWith(state, 19, statement.required);
  auto value = found.values.begin();
  auto name = found.names.begin();
  for (int i = 0; i < found.count; i++)
    if (int code = named[i % named.size()] ? takeMember(work, state, statement, *name++)
                                           : takeValue(work, state, statement, rec.INDATA, *value++))
      return code;
  return 0;
}

// Takes values or the members of a set from memory of the program that embeds the engine.
int importPointer(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  DATASTATEMENT& statement = rec.DATASTMT;
  int pointer = 0, position = 0;
  if (statement.arguments.size() != 1) return 134;
  const std::string& number = statement.arguments[0];
  int length = static_cast<int>(number.size());
  if (TXT2INT(number, position, length, pointer) || position != length) return 134;

  void* context = state.host.GUICONTEXT;
  if (statement.nsets > 0) {
    std::vector<std::string> names;
    if (statement.names.size() > 1 || GETPTRNAMES(context, pointer, names)) return 274;
    for (std::string& name : names) {
      state.errors.ERRTEXT = name;
      if (!takeOutsideName(name)) return 154;
      if (int code = takeMember(work, state, statement, name)) return code;
    }
    return 0;
  }
  if (statement.definedset > 0) return 114;
  std::vector<double> values(statement.required);
  if (GETPTRVALS(context, pointer, statement.required, values.data())) return 134;
  for (double value : values)
    if (int code = takeValue(work, state, statement, rec.INDATA, value)) return code;
  return 0;
}

} // namespace

void openInputLink(WORKSPACE&, ENGINESTATE& state, COMPILERREC& rec) {
  DATASTATEMENT& statement = rec.DATASTMT;
  statement.arguments.clear();
  statement.link = rec.TOKEN;
  state.program.NEXTREFS++;
  switch (rec.TOKEN) {
  case TK_WKX: return fail(rec, 182);
  case TK_OLE: return fail(rec, 138);
  case TK_ODBC: return fail(rec, 140);
  case TK_POINTER:
    if (!hasPointers(state.host.HOSTMODE)) fail(rec, 141);
    if (statement.mixed) fail(rec, 6);
    return;
  case TK_TEXTLINK:
    if (statement.nsets > 1) fail(rec, 150);
    if (statement.mixed) fail(rec, 6);
    return;
  default: return;
  }
}

void addInputArgument(WORKSPACE&, ENGINESTATE&, COMPILERREC& rec) {
  rec.DATASTMT.arguments.push_back(rec.scanned.text);
}

// Only a workbook may be left out, and there is no running spreadsheet program to take it from.
void commaInInputLink(WORKSPACE&, ENGINESTATE&, COMPILERREC& rec) {
  if (rec.OLDSTATE == ST_INLINK) fail(rec, rec.DATASTMT.link == TK_OLE ? 216 : 1);
}

void readInputLink(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  if (rec.DATASTMT.link == TK_TEXTLINK) fail(rec, importTextFile(work, state, rec));
  if (rec.DATASTMT.link == TK_POINTER) fail(rec, importPointer(work, state, rec));
  rec.STATE = ST_INPUTDONE;
}

void openQrand(WORKSPACE&, ENGINESTATE&, COMPILERREC& rec) {
  rec.DATASTMT.seed = CLOCKHUNDREDTHS();
}

void seedQrand(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  int& seed = rec.DATASTMT.seed;
  seed = rec.scanned.integer;
  if (rec.STATE == ST_QRANDSEED) return;
  int variable;
  if (FINDNAMEINDEX(work, state, rec.scanned.text, variable) != NAME_SCALAR ||
      ints(work, state, state.vars.VARSTATE)[variable] < VS_FIXED)
    return fail(rec, 179);
  seed = static_cast<int>(
      std::min<double>(std::abs(reals(work, state, state.vars.VARVALUE)[variable]), HUGECOUNT));
}

void drawQrand(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  DATASTATEMENT& statement = rec.DATASTMT;
  rec.STATE = ST_INPUTDONE;
  if (statement.nsets > 0) return fail(rec, 176);
  if (statement.columns.size() != 1 || statement.columns[0].kind != ITEM_ATTR) return fail(rec, 177);
  int set = statement.parent;
  if (ints(work, state, state.sets.SETKIND)[set] == SET_STORED) return fail(rec, 178);
  if (statement.definedset > 0) return fail(rec, 114);

  // The members of the first parent are the points, all others together the dimensions.
  auto starts = ints(work, state, state.sets.SETPARSTART);
  auto counts = ints(work, state, state.sets.SETMEMBERCOUNT);
  int points = starts[set + 1] > starts[set] ? counts[ints(work, state, state.sets.PRIMPARENTS)[starts[set]]]
                                             : counts[set];
  std::vector<double> sample(counts[set]);
  int seed = std::max(statement.seed, 1); // from 0 every draw would be 0
  STRATIFIEDSAMPLE(points, counts[set] / points, sample, seed);
  for (double value : sample)
    if (int code = takeValue(work, state, statement, rec.INDATA, value)) return fail(rec, code);
}

void openMemberLink(WORKSPACE&, ENGINESTATE&, COMPILERREC& rec) {
  fail(rec, rec.TOKEN == TK_OLE ? 138 : 140);
}

void openPointerSet(WORKSPACE&, ENGINESTATE& state, COMPILERREC& rec) {
  rec.SETDECL.pointer = 0;
  state.program.NEXTREFS++;
}

void numberPointerSet(WORKSPACE&, ENGINESTATE&, COMPILERREC& rec) {
  double number = rec.scanned.real, whole = std::round(number);
  if (rec.SETDECL.pointer != 0 || std::abs(number) > HUGECOUNT || std::abs(number - whole) > 1e-6)
    return fail(rec, 134);
  rec.SETDECL.pointer = static_cast<int>(whole);
}

void readPointerSet(WORKSPACE& work, ENGINESTATE& state, COMPILERREC& rec) {
  std::vector<std::string> names;
  if (GETPTRNAMES(state.host.GUICONTEXT, rec.SETDECL.pointer, names)) return fail(rec, 274);
  if (names.size() == 3 && names[1] == "..") {
    rec.SETDECL.rangestart = names[0];
    rec.scanned.text = names[2];
    names.clear();
    expandRange(rec, [&](std::string_view name) { return names.emplace_back(name), 0; });
    if (rec.NERR != 0) return;
  }
  int set = state.sets.NSETS, count = static_cast<int>(names.size());
  bool primitive = OBJECTDIM(work, state, set) == 0;
  int dimension = OBJECTRANGELEN(work, state, set);
  if (count % dimension != 0) {
    state.errors.ERRTEXT = GETNAME(work, state, state.sets.SETNAMES, set);
    state.errors.ERRARG[3] = (count / dimension + 1) * dimension;
    return fail(rec, failWith(state, 153, count));
  }
  for (std::string& name : names) {
    state.errors.ERRTEXT = name;
    if (!takeOutsideName(name)) return fail(rec, 154);
    if (int code = primitive ? appendMember(work, state, set, name)
                             : appendTuplePart(work, state, set, name, rec.SETDECL.tuple))
      return fail(rec, code);
  }
}
