// Data links in CALC sections: objects = link( ...); and link( ...) = objects;
#include "engine/core/evaluator.h"
#include "engine/datalinks/link.h"
#include "engine/executors/machine.h"
#include "engine/executors/set_members.h"
#include "engine/session/output.h"

namespace {

// Where the words end that an output link writes: one @WRITE, or a loop that writes its rows. Loops within a
// @WRITE have a row outside of any loop before them.
int expressionEnd(const VIEW<int>& code, int position) {
  bool within = false;
  // Only the exit of the outermost loop is kept; 0 means that the scan is outside any loop. An
  // OP_WRITEFOR met inside a loop, with none met outside before, means that the loop itself writes
  // the rows, so its exit is the end. The scan has no bound of its own and relies on the code
  // containing one of the two.
  for (int loop = 0;; position += INSTRWORDS(code, position)) {
    if (code[position] == OP_SETUP && loop == 0) loop = JUMPTARGET(code, position + 3);
    if (code[position] == OP_WRITE) return position + 1;
    within = within || (code[position] == OP_WRITEFOR && loop == 0);
    if (code[position] == OP_WRITEFOR && !within) return loop;
    if (position == loop) loop = 0;
  }
}

} // namespace

void MACHINE::check(int message) {
  if (message != 0) stopWith(message);
}

std::string MACHINE::linkArgument(const DATALINK& link, int entry) {
  if (!(link.traits & TAKESNUMBERS)) return textArgument(entry);
  use(entry);
  if (TAG[entry] != TAG_NUMBER && TAG[entry] != TAG_VAR) stop(MSG_NUMBEREXPECTED);
  return FMTDBL16G(VAL[entry]);
}

// The variables of an attribute member by member, or one variable.
std::vector<int> MACHINE::variablesOf(const LISTITEM& object) {
  if (object.kind != ITEM_ATTR) return {object.number};
  const int set = ints(state, state.sets.ATTRSET)[object.number];
  std::vector<int> variables(SETMEMBERCOUNT[set]);
  if (variables.empty()) check(MSG_NULLSET);
  // Members and attributes both count from 1 here: attribute 12 of a set whose first is 10 has
  // place 3.
  for (size_t i = 0; i < variables.size(); ++i)
    variables[i] = MEMBERVARIABLE(state, set, int(i) + 1, object.number - SETATTRSTART[set] + 1);
  return variables;
}

void MACHINE::readLink(const DATALINK& link, LINKCALL& call) {
  std::vector<std::vector<int>> targets;
  size_t entries = 0;
  // Targets are resolved before the link is read, because the call must already say how many
  // values are wanted.
  for (const LISTITEM& object : call.objects) {
    targets.push_back(variablesOf(object));
    entries += targets.back().size();
  }
  const auto& setof = ints(state, state.sets.ATTRSET);
  auto parent = [&](const LISTITEM& object) { return object.kind == ITEM_ATTR ? setof[object.number] : 0; };
  // One table with a column for each object needs columns of equal length, so the objects must
  // share a set; a single variable counts as set 0.
  for (const LISTITEM& object : call.objects)
    if (link.secondset && parent(object) != parent(call.objects[0])) check(MSG_OTHERPARENTSET);
  call.entries = int(std::min<size_t>(entries, HUGECOUNT));
  check(link.complete(state, call));
  std::vector<LISTTABLE> tables;
  check(link.read(state, call, tables));
  refresh();

  if (link.secondset) { // one table, a column for each object
    state.errors.ERRARG[2] = call.entries;
    if (tables[0].cells.size() != entries) check(MSG_VALUECOUNT);
    // Cells come row by row. With 2 objects, cell 5 goes to object 5 % 2 = 1 and member 5 / 2 = 2,
    // both counted from 0.
    for (size_t i = 0; i < entries; ++i)
      store(targets[i % targets.size()][i / targets.size()], tables[0].cells[i].number);
    return;
  }
  for (size_t i = 0; i < targets.size(); ++i) {
    const std::vector<CELL>& cells = tables[i].cells;
    state.errors.ERRTEXT = OBJECTNAME(state, call.objects[i]);
    state.errors.ERRARG[2] = int(cells.size());
    state.errors.ERRARG[3] = int(targets[i].size());
    if (cells.size() != targets[i].size()) check(MSG_OBJECTVALUECOUNT);
    for (size_t k = 0; k < cells.size(); ++k) store(targets[i][k], cells[k].number);
  }
}

// Writes objects, or the results of the expression that follows; the answer is where the statement ends.
FAILURE MACHINE::writeLink(const DATALINK& link, LINKCALL& call) {
  int next = IP + INSTRWORDS(CODE, IP);
  std::vector<LISTTABLE> tables;
  // The words are pairs of number and kind, with line marks among them that move record.LINE.
  for (int position = IP + 4; position < next; position += 2) {
    if (CODE[position] == OP_LINEMARK) {
      record.LINE = CODE[position + 1];
      continue;
    }
    call.objects.push_back({CODE[position + 1], CODE[position], {}});
    if (call.objects.back().kind == ITEM_TEXT)
      call.objects.back().text = &chars(state, state.output.OUTTEXTS)[CODE[position]];
  }
  if (call.objects.empty()) next = expressionEnd(CODE, next) + 1;
  // In this mode nothing is evaluated or written, but the position behind the statement is still
  // returned.
  if (state.solution.LOOKING) {
    state.program.RANQUIETLY = true;
    return next;
  }
  check(link.complete(state, call));
  if (call.objects.empty()) {
    EVALRESULT result = EVALOUTPUT(state, code_, IP + 4, next - 1, loops.INDEXSTACK + 1, loops.NINDEX);
    // A missing solution is told and the run goes on behind the statement. Other failures stop it
    // and take ERRINFO along, which check() doesn't accept.
    if (result.STATUS == MSG_NOSOLUTION) return TELLNOANSWER(state, link, call), next;
    if (result.STATUS != 0) {
      record.ERRINFO = result.ERRINFO;
      record.STATUS = result.STATUS;
      throw STOPPED{};
    }
    tables = {RESULTTABLE(std::move(result.CELLS), result.NCOLS)};
  } else if (call.objects[0].kind == ITEM_TABLE) {
    TABLELAYOUT layout = {call.objects[0].number, call.objects[1].number, call.objects[2].number, {}};
    for (size_t i = 3; i < call.objects.size(); ++i) layout.order.push_back(call.objects[i].number);
    // The whole table stands in as one object while answers are looked for. It is then replaced by
    // a text item, since link.write gets finished lines.
    call.objects = {TABLEOBJECT(state, layout)};
    if (!HASANSWERS(state, call.objects)) return TELLNOANSWER(state, link, call), next;
    check(TABLELINES(state, layout, tables.emplace_back()));
    call.objects = {{ITEM_TEXT, 0, {}}};
  } else {
    const int status = LINKTABLES(state, link, call.objects, tables);
    if (status == LIST_NOANSWER) return TELLNOANSWER(state, link, call), next;
    check(LISTMESSAGE(status));
  }
  check(link.write(state, call, tables));
  return next;
}

bool MACHINE::dataLink(int opcode) {
  const DATALINK* link = FINDLINK(opcode);
  // False leaves the stack and IP as they were, so the caller can still treat the opcode as
  // something else.
  if (!link) return false;
  const bool input = CODE[IP + 1] == 0;
  const int targets = input ? CODE[IP + 2] : 0, arguments = CODE[IP + (input ? 3 : 2)];
  // Targets lie on the stack below the arguments. With SP 10, 2 targets and 3 arguments, first is
  // 6, the targets are 6 and 7 and the arguments 8 to 10. Output has no targets there; writeLink
  // takes its objects from the code.
  const int first = SP - arguments - targets + 1;
  int next = IP + INSTRWORDS(CODE, IP);
  LINKCALL call = {.output = !input, .calc = true};
  for (int k = first + targets; k <= SP; ++k) call.arguments.push_back(linkArgument(*link, k));
  for (int k = first; k < first + targets; ++k)
    call.objects.push_back({TAG[k] == TAG_ATTR ? ITEM_ATTR : ITEM_SCALAR, AUX1[k], {}});
  if (input)
    readLink(*link, call);
  else
    next = writeLink(*link, call);
  refresh();
  SP = first - 1;
  IP = next;
  return true;
}
