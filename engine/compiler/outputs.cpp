// Output statements: a data link, "=", and what is written through it. In a DATA section they become records
// that run after each solve; in CALC they are instructions.
#include <algorithm>
#include <cmath>

#include "engine/compiler/actions.h"
#include "engine/core/name_tables.h"
#include "engine/core/text_scanners.h"
#include "engine/datalinks/output_records.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/set_members.h"

namespace {

// A text takes a word a character and a 0.
void addText(std::vector<int>& record, std::string_view text) {
  // The cast keeps characters above 127 from becoming negative words where char is signed. "AB"
  // becomes 65, 66, 0.
  for (char c : text) record.push_back(static_cast<unsigned char>(c));
  record.push_back(0);
}

// The link's arguments, completed for what it writes.
void addTarget(ENGINESTATE& state, COMPILERREC& rec, const std::vector<LISTITEM>& objects,
               std::vector<int>& record) {
  LINKCALL call = {.arguments = rec.OUTPUT.arguments, .objects = objects, .output = true};
  fail(rec, rec.OUTLINK->complete(state, call));
  // Counted after complete has run, from the call and not from the statement, because the link may
  // have changed the list. Arguments "T" and "A1" give 2, 84, 0, 65, 49, 0.
  record.push_back(int(call.arguments.size()));
  for (const std::string& argument : call.arguments) addText(record, argument);
}

void fileRecord(ENGINESTATE& state, COMPILERREC& rec, const std::vector<int>& record) {
  OUTPUTSTATE& output = state.output;
  // Every error up to this point keeps the record out, which is why callers may go on building one
  // after fail.
  if (rec.NERR > 0) return;
  int length = int(record.size());
  if (!makeRoom(state, output.HOUTOPCODE, output.OUTOPCODELEN + length) ||
      !makeRoom(state, output.HOUTOPEND, output.NOUTOPS + 1))
    return fail(rec, MSG_COMPILERMEMORY);
  auto code = ints(state, output.HOUTOPCODE);
  // Both tables count from 1, and HOUTOPEND holds the place of a record's last word. With
  // OUTOPCODELEN 10, a record of 6 words fills 11 to 16 and its end is 16.
  for (int word : record) code[++output.OUTOPCODELEN] = word;
  ints(state, output.HOUTOPEND)[++output.NOUTOPS] = output.OUTOPCODELEN;
}

// Moves the statement's expression out of the model's code; the answer is its number.
int fileExpression(ENGINESTATE& state, COMPILERREC& rec) {
  OUTPUTSTATE& output = state.output;
  int start = rec.OUTPUT.start, length = state.program.NUMINS - start, number = output.NOUTEXPRS + 1;
  // The start entry behind the last expression already says where the next one begins; only the
  // first has to be given its place, 1.
  int used = output.NOUTEXPRS > 0 ? ints(state, output.OUTEXPRSTART)[number] : 1;
  if (!makeRoom(state, output.OUTEXPRCODE, used + length) ||
      !makeRoom(state, output.OUTEXPRSTART, number + 1))
    return fail(rec, MSG_COMPILERMEMORY), 0;
  auto code = ints(state, state.program.INSTRLIST), kept = ints(state, output.OUTEXPRCODE);
  for (int i = 0; i < length; ++i) kept[used + i] = code[start + 1 + i];
  auto starts = ints(state, output.OUTEXPRSTART);
  // Two entries are written, so that an expression's length is the difference of neighbouring
  // starts. A first expression of 4 words gives starts[1] = 1 and starts[2] = 5, and the second
  // begins at 5.
  starts[number] = used;
  starts[number + 1] = used + length;
  // Going back to the count that openOutput noted drops the expression from the model's code, now
  // that it is copied.
  state.program.NUMINS = start;
  return output.NOUTEXPRS = number;
}

void addItemCode(COMPILERREC& rec, int object, int item) {
  // The two lists run in parallel: an object and its item code share an index, so they must be
  // extended together.
  rec.OUTPUT.objects.push_back(object);
  rec.OUTPUT.items.push_back(item);
}

// Ends an output statement of a DATA section and makes ready for the next statement.
void finishOutput(ENGINESTATE& state, COMPILERREC& rec, const std::vector<int>& record) {
  // Has to come first, since the record's statement is wiped below. The wiping happens after an
  // error too, so the next statement starts afresh.
  fileRecord(state, rec, record);
  rec.OUTPUT = {};
  rec.OUTLINK = nullptr;
  rec.NLINKARGS = rec.NTARGETS = 0;
  rec.RELKIND = ROW_NOREL;
  rec.STARTED = false;
  state.program.NOUTFUNCS = 0;
}

// The set, the attribute's place in it, how many indices run across, and all of them in their order.
std::vector<int> tableLayout(ENGINESTATE& state, COMPILERREC& rec) {
  const OUTPUTSTATEMENT& output = rec.OUTPUT;
  const std::vector<int>& named = output.tableorder;
  const int dimension = OBJECTRANGELEN(state, output.tableset), count = int(named.size());
  // With a number all indices are named, in their order; without one those named go across.
  if (output.tableacross >= 0 && count > 0 && count != dimension) fail(rec, MSG_TABLEUSE);
  // For a set of three indices with only the second named and no number, one index runs across and
  // the order is 1, 3, 2. With neither names nor a number one index runs across, or none if the
  // set has no index.
  std::vector<int> layout = {output.tableset, output.tableplace,
                             output.tableacross >= 0 ? output.tableacross
                             : count > 0             ? count
                                                     : std::min(1, dimension)};
  // Indices that were not named come first in rising order, and the named ones follow in the order
  // given.
  for (int i = 1; i <= dimension; ++i)
    if (std::find(named.begin(), named.end(), i) == named.end()) layout.push_back(i);
  layout.insert(layout.end(), named.begin(), named.end());
  return layout;
}

} // namespace

void checkResultsLink(COMPILERREC& rec) {
  // The trait matters in CALC alone; in a DATA section this check lets a link pass.
  if (rec.INCALC && rec.OUTLINK && !(rec.OUTLINK->traits & WRITESRESULTS)) fail(rec, MSG_WRITELINK);
}

void checkResultColumns(COMPILERREC& rec) {
  if (rec.OUTLINK && !rec.OUTLINK->fits(rec.NLINKARGS, rec.NARGS)) fail(rec, rec.OUTLINK->badarguments);
}

void writeOutputLink(ENGINESTATE& state, COMPILERREC& rec) {
  // Here each object is followed at once by its item code, unlike the records of endOutput, which
  // hold all objects and then all items.
  std::vector<int> operands = {1, rec.NLINKARGS, int(rec.OUTPUT.objects.size())};
  for (size_t i = 0; i < rec.OUTPUT.objects.size(); ++i) {
    operands.push_back(rec.OUTPUT.objects[i]);
    operands.push_back(rec.OUTPUT.items[i]);
  }
  writeInstruction(state, rec, rec.OUTPUT.opcode, operands);
  rec.OUTPUT = {};
}

void openOutput(ENGINESTATE& state, COMPILERREC& rec) {
  if (!rec.INDATA) return fail(rec, MSG_SYNTAX);
  if (rec.TOKEN == TK_WKX) return fail(rec, MSG_WKX);
  rec.OUTPUT = {};
  // Code that an expression adds from here on belongs to this statement, and fileExpression moves
  // it out by this mark.
  rec.OUTPUT.start = state.program.NUMINS;
  rec.OUTLINK = linkOf(state, rec);
}

void addOutputArgument(ENGINESTATE&, COMPILERREC& rec) {
  rec.OUTPUT.arguments.push_back(rec.scanned.text);
}

void commaInOutputLink(ENGINESTATE&, COMPILERREC& rec) {
  if (rec.OLDSTATE == ST_OUTLINK) fail(rec, rec.OUTLINK->leftout);
}

void closeOutputLink(ENGINESTATE&, COMPILERREC& rec) {
  // The count is settled when the link closes; checkResultColumns and writeOutputLink use it
  // afterwards.
  rec.NLINKARGS = int(rec.OUTPUT.arguments.size());
}

void addItem(ENGINESTATE& state, COMPILERREC& rec) {
  // The modifier is added to the item code, so an attribute within TK_RANGEU gets ITEM_ATTR + 2.
  // Scalars, attributes and rows therefore each need their base code and the three behind it.
  int number, modifier = rec.OUTPUT.modifier;
  switch (FINDNAMEINDEX(state, rec.scanned.text, number)) {
  case NAME_SCALAR: addItemCode(rec, number, ITEM_SCALAR + modifier); break;
  case NAME_ATTR: addItemCode(rec, number, ITEM_ATTR + modifier); break;
  case NAME_ROW: addItemCode(rec, number, ITEM_ROW + modifier); break;
  case NAME_SET:
    if (modifier) return fail(rec, MSG_TEXTMODIFIER);
    addItemCode(rec, number, ITEM_SET);
    break;
  case NAME_SUBMODEL: return fail(rec, MSG_SUBMODELNAMEUSE);
  default: return fail(rec, MSG_OUTPUTNAME);
  }
  // While a modifier is open the next ")" belongs to it, and closeModifier looks for the
  // statement's end instead.
  if (!modifier) endBeforeClose(state, rec);
}

void addTextItem(ENGINESTATE& state, COMPILERREC& rec) {
  OUTPUTSTATE& output = state.output;
  if (!(rec.OUTLINK->traits & WRITESTEXTS)) return fail(rec, MSG_TEXTLITERAL);
  // The item's object is the place of the text's first character. With OUTTEXTLEN 10 a text of 3
  // characters starts at 11 and its terminator goes to 14, which is the room asked for.
  int start = output.OUTTEXTLEN + 1;
  if (!makeRoom(state, output.OUTTEXTS, start + rec.scanned.text.size()))
    return fail(rec, MSG_COMPILERMEMORY);
  auto texts = chars(state, output.OUTTEXTS);
  for (char c : rec.scanned.text) texts[++output.OUTTEXTLEN] = c;
  texts[++output.OUTTEXTLEN] = TEXTTERMINATOR;
  addItemCode(rec, start, ITEM_TEXT);
  endBeforeClose(state, rec);
}

void commaInItems(ENGINESTATE&, COMPILERREC& rec) {
  rec.OUTPUT.modifier = 0;
}

void openModifier(ENGINESTATE&, COMPILERREC& rec) {
  // Modifiers do not nest: a second one before the first is closed is an error.
  if (rec.OUTPUT.modifier) return fail(rec, MSG_SYNTAX);
  rec.OUTPUT.modifier = rec.TOKEN == TK_DUAL ? 1 : rec.TOKEN == TK_RANGEU ? 2 : 3;
}

void closeModifier(ENGINESTATE& state, COMPILERREC& rec) {
  if (!rec.OUTPUT.modifier) return fail(rec, MSG_NORIGHTPAREN);
  rec.OUTPUT.modifier = 0;
  endBeforeClose(state, rec);
}

// @STATUS(), @ITERS(), @TIME() or @OBJBND() alone; its ")" and the end of the statement are read here.
void addStatusItem(ENGINESTATE& state, COMPILERREC& rec) {
  // The codes are negative because they go into the record's second word, where endOutput writes 0
  // or a number of items.
  int code = rec.TOKEN == TK_STATUS ? -1 : rec.TOKEN == TK_ITERS ? -2 : rec.TOKEN == TK_TIME ? -3 : -4;
  if (NEXTCHARACTER(state) != ')') return fail(rec, MSG_SYNTAX);
  if (rec.INCALC) {
    // The code serves as both object and item, so writeOutputLink can treat it like other items.
    addItemCode(rec, code, code);
    if (endBeforeClose(state, rec)) return;
  }
  if (NEXTCHARACTER(state) != ';') return fail(rec, MSG_SYNTAX);
  if (rec.INCALC) {
    rec.STATE = ST_STATEMENT;
    return completeStatement(state, rec);
  }
  std::vector<int> record = {rec.OUTLINK->opcode, code};
  addTarget(state, rec, {{code, 0, {}}}, record);
  finishOutput(state, rec, record);
}

void openTable(ENGINESTATE&, COMPILERREC& rec) {
  if (!(rec.OUTLINK->traits & WRITESTEXTS)) fail(rec, MSG_TABLEUSE);
}

void addTableName(ENGINESTATE& state, COMPILERREC& rec) {
  OUTPUTSTATEMENT& output = rec.OUTPUT;
  int number;
  int kind = FINDNAMEINDEX(state, rec.scanned.text, number);
  // The first name fixes the table's set, directly or through the attribute; the names after it
  // choose indices.
  if (output.tableset == 0) {
    if (kind != NAME_ATTR && kind != NAME_SET) return fail(rec, MSG_SYNTAX);
    output.tableset = kind == NAME_SET ? number : ints(state, state.sets.ATTRSET)[number];
    // The place counts from 1: if the set's attributes start at 7, attribute 9 has place 3.
    if (kind == NAME_ATTR)
      output.tableplace = number - ints(state, state.sets.SETATTRSTART)[output.tableset] + 1;
    return;
  }
  // The first index over this set that has not been named yet.
  auto starts = ints(state, state.sets.SETPARSTART), parents = ints(state, state.sets.PRIMPARENTS);
  int first = starts[output.tableset], dimension = OBJECTRANGELEN(state, output.tableset);
  bool derived = starts[output.tableset + 1] > first;
  // Index names have to stand before the number, because once tableacross is set no more are
  // taken.
  if (kind != NAME_SET || output.tableacross >= 0) return fail(rec, MSG_TABLEUSE);
  for (int i = 1; i <= dimension; ++i) {
    // A primitive set has no parents listed and is its own only index.
    int parent = derived ? parents[first + i - 1] : output.tableset;
    bool named = std::find(output.tableorder.begin(), output.tableorder.end(), i) != output.tableorder.end();
    // For a set over CITY and CITY, the first CITY takes index 1, the second index 2, and a third
    // is an error.
    if (parent == number && !named) return output.tableorder.push_back(i);
  }
  fail(rec, MSG_TABLEUSE);
}

void addTableNumber(ENGINESTATE& state, COMPILERREC& rec) {
  OUTPUTSTATEMENT& output = rec.OUTPUT;
  double number = rec.scanned.real;
  // Only one whole number is taken, no larger than the set's dimension, and not before the table's
  // set is known.
  if (output.tableset == 0 || output.tableacross >= 0 || number != std::floor(number) ||
      number > OBJECTRANGELEN(state, output.tableset))
    return fail(rec, MSG_TABLEUSE);
  output.tableacross = int(number);
}

void endOutput(ENGINESTATE& state, COMPILERREC& rec) {
  if (rec.INCALC) {
    // In CALC the layout travels as ordinary items, one for each number, all marked ITEM_TABLE.
    if (rec.OUTPUT.tableset > 0)
      for (int number : tableLayout(state, rec)) addItemCode(rec, number, ITEM_TABLE);
    if (rec.TOKEN == TK_CLOSE) {
      if (!endBeforeClose(state, rec)) fail(rec, MSG_SYNTAX);
      return;
    }
    rec.STATE = ST_STATEMENT;
    return completeStatement(state, rec);
  }
  if (rec.OUTPUT.modifier) return fail(rec, MSG_NORIGHTPAREN);
  if (rec.TOKEN == TK_CLOSE) return fail(rec, MSG_SYNTAX); // behind a table without ";"
  std::vector<int> record;
  std::vector<LISTITEM> objects;
  // The record has one of three shapes. Expressions and tables have 0 as second word and their
  // kind as third; otherwise the second word counts the items, so two of them give opcode, 2, two
  // objects, two item codes.
  if (state.program.NOUTFUNCS > 0) {
    record = {rec.OUTLINK->opcode, 0, EXPRESSIONRECORD, fileExpression(state, rec)};
  } else if (rec.OUTPUT.tableset > 0) {
    record = {rec.OUTLINK->opcode, 0, TABLERECORD};
    const std::vector<int> layout = tableLayout(state, rec);
    record.insert(record.end(), layout.begin(), layout.end());
  } else {
    record = {rec.OUTLINK->opcode, int(rec.OUTPUT.objects.size())};
    record.insert(record.end(), rec.OUTPUT.objects.begin(), rec.OUTPUT.objects.end());
    record.insert(record.end(), rec.OUTPUT.items.begin(), rec.OUTPUT.items.end());
    for (size_t i = 0; i < rec.OUTPUT.objects.size(); ++i)
      objects.push_back({rec.OUTPUT.items[i], rec.OUTPUT.objects[i], {}});
  }
  // The list of objects stays empty for an expression or a table. The arguments go behind the part
  // that describes the contents, so this must follow the branches above.
  addTarget(state, rec, objects, record);
  finishOutput(state, rec, record);
}
