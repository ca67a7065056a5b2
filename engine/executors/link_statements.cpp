// Data links in CALC sections: objects = link( ...); and link( ...) = objects;
#include "engine/core/evaluator.h"
#include "engine/datalinks/link.h"
#include "engine/executors/machine.h"
#include "engine/executors/set_members.h"
#include "engine/messages/run_errors.h"
#include "engine/session/output.h"

namespace {

enum { MSG_MIXEDPARENTS = 16, MSG_WRONGCOUNT = 29, MSG_NOMEMBERS = 124 };

// Where the words end that an output link writes: one @WRITE, or a loop that writes its rows.
int expressionend(const VIEW<int>& code, int position) {
  for (int loop = 0;; position += INSTRWORDS(code, position)) {
    if (code[position] == OP_SETUP && loop == 0) loop = JUMPTARGET(code, position + 3);
    if (code[position] == OP_WRITE) return position + 1;
    if (code[position] == OP_WRITEFOR) return loop;
    if (position == loop) loop = 0;
  }
}

} // namespace

void MACHINE::check(int message) {
  if (message != 0) stopwith(RUN_MESSAGE + message);
}

std::string MACHINE::linkargument(const DATALINK& link, int entry) {
  if (!(link.traits & TAKESNUMBERS)) return textargument(entry);
  use(entry);
  if (TAG[entry] != TAG_NUMBER && TAG[entry] != TAG_VAR) stop(RUN_NEEDSNUMBER);
  return FMTDBL16G(VAL[entry]);
}

// The values come member by member, or object by object from a link that reads each by itself.
void MACHINE::readlink(const DATALINK& link, LINKCALL& call) {
  auto parent = [&](const LISTITEM& object) {
    return object.kind == ITEM_ATTR ? ints(work, state, state.sets.ATTRSET)[object.number] : 0;
  };
  const int set = parent(call.objects[0]), members = set ? SETMEMBERCOUNT[set] : 1;
  const int count = static_cast<int>(call.objects.size());
  for (const LISTITEM& object : call.objects)
    if (parent(object) != set) check(MSG_MIXEDPARENTS);
  if (members == 0) check(MSG_NOMEMBERS);
  call.entries = static_cast<int>(std::min<int64_t>(int64_t(members) * count, HUGECOUNT));

  check(link.complete(work, state, call));
  std::vector<LISTTABLE> tables;
  check(link.read(work, state, call, tables));
  const std::vector<CELL>& cells = tables[0].cells;
  state.errors.ERRARG[2] = call.entries;
  if (static_cast<int64_t>(cells.size()) != int64_t(members) * count) check(MSG_WRONGCOUNT);
  refresh();
  for (int i = 0; i < call.entries; i++) {
    int variable = call.objects[i % count].number;
    if (set) variable = MEMBERVARIABLE(work, state, set, i / count + 1, variable - SETATTRSTART[set] + 1);
    store(variable, cells[i].number);
  }
}

// Writes objects, or the results of the expression that follows; the answer is where the statement ends.
int MACHINE::writelink(const DATALINK& link, LINKCALL& call) {
  int next = IP + INSTRWORDS(CODE, IP);
  std::vector<LISTTABLE> tables;
  for (int position = IP + 4; position < next; position += 2) {
    if (CODE[position] == OP_LINEMARK) {
      record.LINE = CODE[position + 1];
      continue;
    }
    call.objects.push_back({CODE[position + 1], CODE[position], {}});
    if (call.objects.back().kind == ITEM_TEXT)
      call.objects.back().text = &chars(work, state, state.output.OUTTEXTS)[CODE[position]];
  }
  check(link.complete(work, state, call));
  if (call.objects.empty()) {
    next = expressionend(CODE, next) + 1;
    EVALRESULT result = EVALINSTR(work, state, code_, IP + 4, next - 1, loops.INDEXSTACK + 1, loops.NINDEX);
    if (result.STATUS != 0) {
      record.ERRINFO = result.ERRINFO;
      record.STATUS = result.STATUS;
      throw STOPPED{};
    }
    tables = {RESULTTABLE(std::move(result.CELLS), result.NCOLS)};
  } else {
    check(LISTMESSAGE(LINKTABLES(work, state, link, call.objects, tables)));
  }
  check(link.write(work, state, call, tables));
  return next;
}

void MACHINE::datalink(const DATALINK& link) {
  const bool input = CODE[IP + 1] == 0;
  const int targets = input ? CODE[IP + 2] : 0, arguments = CODE[IP + (input ? 3 : 2)];
  const int first = SP - arguments - targets + 1;
  int next = IP + INSTRWORDS(CODE, IP);
  LINKCALL call = {.output = !input, .calc = true};
  for (int k = first + targets; k <= SP; k++) call.arguments.push_back(linkargument(link, k));
  for (int k = first; k < first + targets; k++)
    call.objects.push_back({TAG[k] == TAG_ATTR ? ITEM_ATTR : ITEM_SCALAR, AUX1[k], {}});
  if (input)
    readlink(link, call);
  else
    next = writelink(link, call);
  refresh();
  SP = first - 1;
  IP = next;
}
