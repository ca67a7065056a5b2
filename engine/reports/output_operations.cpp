/*
 * Carries out the output operations, which are stored as integer records in
 * state.output.HOUTOPCODE. For each pass an OPERATIONS object decodes all the records, then run
 * takes them in order: operations on the same text file are grouped, their tables gathered and
 * hashed, and the group is written through its links if the pass calls for it. The hashes are kept
 * in state.output.WRITTEN, the one thing by which a later pass knows what has been written before.
 * A failure is thrown as FAILED and ends the pass, but files and workbooks are still closed.
 */
#include "engine/reports/output_operations.h"

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/evaluator.h"
#include "engine/core/files.h"
#include "engine/core/option_state.h"
#include "engine/datalinks/attribute_table.h"
#include "engine/datalinks/link.h"
#include "engine/datalinks/output_records.h"
#include "engine/datalinks/workbook_link.h"
#include "engine/executors/error_context.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/set_members.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/interrupts.h"
#include "engine/session/output.h"

namespace {

// A failed operation ends the pass; its message has been raised.
struct FAILED {};

// In place of a hash: an operation that a failure has kept from being written, and is not tried again.
constexpr size_t GIVENUP = 1, FIRSTHASH = 2;

// EVERYTHING ignores the stored hashes, CHANGES writes what differs from them, and AFTERFAILURE
// also lets values written earlier stand, even if they differ now.
enum PASS { EVERYTHING, CHANGES, AFTERFAILURE };

// What is written comes from one of three sources: the objects in call, an expression above 0, or
// a table whose set is above 0. gather tells them apart by these values.
struct OPERATION {
  const DATALINK* link = nullptr;
  LINKCALL call = {.output = true};
  int expression = 0;            // of @WRITE or @WRITEFOR
  TABLELAYOUT table = {};        // of @TABLE
  size_t hash = 0;               // of what it writes
  size_t written = 0;            // of what it has written in this run
  std::vector<LISTTABLE> tables; // what is to be written; none: no solve has found it
  bool ofrun = false;            // it tells of the run itself, by @STATUS() or the like
  bool done = false;

  // The text file that it writes from the beginning; empty: none.
  std::string_view file() const {
    const auto& arguments = call.arguments;
    return link->opcode == OP_TEXT && arguments.size() == 1 ? arguments[0] : std::string_view();
  }
};

size_t hashOf(const std::vector<LISTTABLE>& tables) {
  size_t hash = FIRSTHASH;
  for (const LISTTABLE& table : tables)
    for (const CELL& cell : table.cells)
      hash = hash * 31 + std::hash<double>()(cell.number) + std::hash<std::string>()(cell.text);
  // Keeps 0, for what has not been written, and GIVENUP free: tables without cells hash to 2. The
  // hash covers the numbers and texts of the cells in their order, not the shape of the tables.
  return std::max(hash, FIRSTHASH);
}

class OPERATIONS {
public:
  OPERATIONS(ENGINESTATE& state) : state(state) {
    // Hashes from earlier passes stay, and added elements start at 0, which no real hash equals.
    state.output.WRITTEN.resize(state.output.NOUTOPS);
    for (int k = 1; k <= state.output.NOUTOPS; ++k) all.push_back(read(k));
  }

  // Whatever has been written is saved, also before an operation that failed.
  void run(PASS pass) {
    const int open = int(state.io.KEPTFILES.size());
    try {
      for (size_t k = 0; k < all.size(); ++k) {
        QSBUPDT(int(k) + 1);
        // An operation may have been done already, along with an earlier one that writes the same
        // file.
        if (!all[k].done) write(together(all[k]), pass);
      }
    } catch (const FAILED&) {
      whole = false;
      for (OPERATION& one : all)
        if (!one.done) one.written = GIVENUP;
    }
    for (size_t k = 0; k < all.size(); ++k) state.output.WRITTEN[k] = all[k].written;
    // Both calls stand outside the condition below, where a failure of the first would keep the
    // second from running. CLOSEWORKBOOKS comes first there for the same reason.
    const bool arrived = FLUSHOPENFILES(state), closed = CLOSEOPENFILES(state, open);
    if (!CLOSEWORKBOOKS(state) || !arrived || !closed) {
      ERRMSH(state, MSG_NOTWRITTEN);
      whole = false;
    }
    if (whole) return;
    state.solution.WITHHELD = true;
    ERRMSH(state, MSG_OUTPUTINCOMPLETE);
  }

private:
  // Each call moves on by one word, so the readers below must take the words in just the order in
  // which they are stored.
  int word() { return ints(state, state.output.HOUTOPCODE)[position++]; }
  std::string text() {
    std::string result;
    while (int c = word()) result += char(c);
    return result;
  }

  [[noreturn]] void fail(int message) {
    ERRMSH(state, message);
    throw FAILED{};
  }

  // A record holds the opcode, a count, the source, and the arguments with their number before
  // them. A negative count is itself the object and tells of the run, a positive one is the number
  // of items, and after 0 the next word separates an expression from a table layout.
  OPERATION read(int number) {
    // A record begins one past the end of the one before: if the first ends at word 12, the second
    // starts at 13.
    position = number == 1 ? 1 : ints(state, state.output.HOUTOPEND)[number - 1] + 1;
    OPERATION one;
    one.link = FINDLINK(word());
    one.written = state.output.WRITTEN[number - 1];
    const int count = word();
    one.ofrun = count < 0;
    if (count < 0)
      one.call.objects = {{count, 0, {}}};
    else if (count > 0)
      one.call.objects = readItems(count);
    else if (word() == EXPRESSIONRECORD)
      one.expression = word();
    else
      one.table = readLayout();
    one.call.arguments.resize(word());
    for (std::string& argument : one.call.arguments) argument = text();
    return one;
  }

  std::vector<LISTITEM> readItems(int count) {
    std::vector<LISTITEM> items(count);
    // All the numbers come before all the kinds, so two items are stored as number, number, kind,
    // kind, and one loop could not read them.
    for (LISTITEM& item : items) item.number = word();
    for (LISTITEM& item : items) {
      item.kind = word();
      if (item.kind == ITEM_TEXT) item.text = &chars(state, state.output.OUTTEXTS)[item.number];
    }
    return items;
  }

  TABLELAYOUT readLayout() {
    // Braces evaluate their elements from left to right, which keeps the three words in order. The
    // set must be known before the length of the order can be.
    TABLELAYOUT layout = {word(), word(), word(), {}};
    layout.order.resize(OBJECTRANGELEN(state, layout.set));
    for (int& index : layout.order) index = word();
    return layout;
  }

  // What makes one file: a part of it alone would take the place of the whole.
  std::vector<OPERATION*> together(OPERATION& first) {
    std::vector<OPERATION*> group;
    for (OPERATION& one : all)
      if (&one == &first || (!first.file().empty() && one.file() == first.file())) group.push_back(&one);
    return group;
  }

  // Gathers the whole group before writing any of it, since one change means that all of the file
  // has to be written again. If a member lacks its answer, the others are written only when one of
  // the group tells of the run.
  void write(const std::vector<OPERATION*>& group, PASS pass) {
    bool answered = true, ofrun = false, changed = pass == EVERYTHING;
    for (OPERATION* one : group) {
      if (pass != EVERYTHING && one->written == GIVENUP) return;
      gather(*one);
      // Has to follow gather, which may only then find out that an expression tells of the run.
      // Such an operation counts as changed when the solution status does, whatever its cells
      // hold.
      one->hash = one->ofrun ? FIRSTHASH + state.solution.SOLSTATUS : hashOf(one->tables);
      answered &= !one->tables.empty();
      ofrun |= one->ofrun;
      // For example, a table with a stored hash of 977 does not count as changed after a failure,
      // though its new hash may be another.
      const bool kept = pass == AFTERFAILURE && !one->ofrun && one->written >= FIRSTHASH;
      changed |= !one->tables.empty() && one->hash != one->written && !kept;
    }
    for (OPERATION* one : group) {
      if (one->tables.empty())
        leaveOut(*one);
      else if (changed && (answered || ofrun))
        write(*one);
      one->tables = {};
      one->done = true;
    }
  }

  void write(OPERATION& one) {
    // Set before the link is called: if a link that stands alone fails, the message is printed,
    // the pass goes on, and the same content is not tried again by a pass for changes. Other links
    // end the pass through fail.
    one.written = one.hash;
    begin();
    const int message = one.link->write(state, one.call, one.tables);
    if (message == 0) return;
    if (!(one.link->traits & STANDSALONE)) fail(message);
    ERRMSH(state, message);
    whole = false;
  }

  void leaveOut(const OPERATION& one) {
    if (state.solution.SOLVEDEPTH > 1) return; // CALC goes on, and there may still be a solution
    begin();
    TELLNOANSWER(state, *one.link, one.call);
  }

  // Puts one blank line before the first thing written or told in a pass, and none if there is
  // nothing.
  void begin() {
    if (!begun && state.options.TERSEO == 0) WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
    begun = true;
  }

  void gather(OPERATION& one) {
    if (one.expression > 0) return evaluate(one);
    if (one.table.set > 0) return layOut(one);
    const int status = LINKTABLES(state, *one.link, one.call.objects, one.tables);
    // Neither status is a failure. If the tables are still empty, the group's write passes the
    // operation to leaveOut.
    if (status == LIST_NOANSWER || status == LIST_DONE) return;
    if (one.link->notable) state.errors.ERRARG[1] = status;
    fail(one.link->notable ? FAILURE(one.link->notable) : LISTMESSAGE(status));
  }

  void evaluate(OPERATION& one) {
    auto starts = ints(state, state.output.OUTEXPRSTART);
    const int first = starts[one.expression], last = starts[one.expression + 1] - 1;
    EVALRESULT result = EVALOUTPUT(state, state.output.OUTEXPRCODE, first, last, nullptr, 0);
    one.ofrun = result.OFRUN;
    // Leaves the tables empty, which stands for a missing answer.
    if (result.STATUS == MSG_NOSOLUTION) return;
    // The message is out already, so this throws directly instead of going through fail, which
    // would print another.
    if (result.STATUS == MSG_REPORTED) throw FAILED{};
    if (result.STATUS != 0) {
      PUTERRORCONTEXT(state, result.ERRINFO);
      fail(result.STATUS);
    }
    one.tables = {RESULTTABLE(std::move(result.CELLS), result.NCOLS)};
  }

  // @TABLE as a list of its lines.
  void layOut(OPERATION& one) {
    // The table object serves the check for answers, and leaveOut if there are none. Once the
    // lines exist, a single text item takes its place, as the link is then handed plain lines.
    one.call.objects = {TABLEOBJECT(state, one.table)};
    if (!HASANSWERS(state, one.call.objects)) return;
    LISTTABLE lines;
    if (int message = TABLELINES(state, one.table, lines)) fail(message);
    one.call.objects = {{ITEM_TEXT, 0, {}}};
    one.tables = {lines};
  }

  ENGINESTATE& state;
  std::vector<OPERATION> all;
  int position = 0;
  // Cleared by any failure; run then marks the solution as withheld and reports the output as
  // incomplete.
  bool whole = true;
  bool begun = false; // something has been written or told
};

void runOutputs(ENGINESTATE& state, PASS pass) {
  if (state.output.NOUTOPS < 1) return;
  const AFTERSOLVE writing(state);
  QSBREMV();
  QSBPOST(state, state.output.NOUTOPS, " Running output operations ...");
  state.errors.ERRLINE = 0;
  OPERATIONS(state).run(pass);
  QSBREMV();
}

} // namespace

// Writes whatever has its answers, changed or not, and so renews the hashes that RUNCHANGEDOUTPUTS
// compares with.
void RUNOUTPUTOPS(ENGINESTATE& state) {
  runOutputs(state, EVERYTHING);
}

void RUNCHANGEDOUTPUTS(ENGINESTATE& state, bool failed) {
  runOutputs(state, failed ? AFTERFAILURE : CHANGES);
}
