#include "engine/reports/output_operations.h"

#include <algorithm>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/evaluator.h"
#include "engine/core/files.h"
#include "engine/datalinks/attribute_table.h"
#include "engine/datalinks/link.h"
#include "engine/datalinks/output_records.h"
#include "engine/datalinks/workbook_link.h"
#include "engine/executors/error_context.h"
#include "engine/executors/set_members.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/session/output.h"

namespace {

// A failed operation ends the pass; its message has been raised.
struct FAILED {};

// In place of a hash: neither this operation nor those behind it are tried again.
constexpr size_t GIVENUP = 1, FIRSTHASH = 2;

class OPERATIONS {
public:
  OPERATIONS(WORKSPACE& work, ENGINESTATE& state) : work(work), state(state) {}

  // Whatever has been written is saved, also before an operation that failed.
  void run(bool changes) {
    const int open = static_cast<int>(state.io.KEPTFILES.size());
    std::vector<size_t>& written = state.output.WRITTEN;
    written.resize(state.output.NOUTOPS);
    for (int k = 1; k <= state.output.NOUTOPS && whole; k++) {
      QSBUPDT(k);
      position = k == 1 ? 1 : ints(work, state, state.output.HOUTOPEND)[k - 1] + 1;
      try {
        operation(written[k - 1], changes);
      } catch (const FAILED&) {
        whole = false;
        std::fill(written.begin() + k - 1, written.end(), GIVENUP);
      }
    }
    const bool arrived = FLUSHOPENFILES(state), closed = CLOSEOPENFILES(state, open);
    if (!CLOSEWORKBOOKS(state) || !arrived || !closed) {
      ERRMSH(work, state, MSG_NOTWRITTEN);
      whole = false;
    }
    if (!whole) ERRMSH(work, state, MSG_OUTPUTINCOMPLETE);
  }

private:
  int word() { return ints(work, state, state.output.HOUTOPCODE)[position++]; }
  std::string text() {
    std::string result;
    while (int c = word()) result += static_cast<char>(c);
    return result;
  }

  [[noreturn]] void fail(int message) {
    ERRMSH(work, state, message);
    throw FAILED{};
  }

  // `written` is a hash of what it has written. With `changes` it writes only what is something else now.
  void operation(size_t& written, bool changes) {
    const DATALINK& link = *FINDLINK(word());
    LINKCALL call = {.output = true};
    const std::vector<LISTTABLE> tables = gather(link, call.objects);
    call.arguments.resize(word());
    for (std::string& argument : call.arguments) argument = text();
    if (tables.empty()) {
      // While CALC goes on there may still be a solution.
      if (state.solution.SOLVEDEPTH > 1) return;
      begin();
      return TELLNOANSWER(work, state, link, call);
    }
    const size_t now = ofrun ? state.solution.SOLSTATUS + FIRSTHASH : hashOf(tables);
    if (changes && (written == now || written == GIVENUP)) return;
    written = now;
    begin();
    if (int message = link.write(work, state, call, tables)) {
      if (!(link.traits & STANDSALONE)) fail(message);
      ERRMSH(work, state, message);
      whole = false;
    }
  }

  void begin() {
    if (!begun && state.options.TERSEO == 0) WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
    begun = true;
  }

  // What is to be written. Nothing: no solve has found it.
  std::vector<LISTTABLE> gather(const DATALINK& link, std::vector<LISTITEM>& objects) {
    const int count = word();
    ofrun = count < 0;
    if (count == 0) return word() == EXPRESSIONRECORD ? results() : attributeTable(objects);
    objects = ofrun ? std::vector<LISTITEM>{{count, 0, {}}} : readItems(count);
    std::vector<LISTTABLE> tables;
    const int status = LINKTABLES(work, state, link, objects, tables);
    if (status == LIST_NOANSWER || status == LIST_DONE) return tables;
    if (link.notable) state.errors.ERRARG[1] = status;
    fail(link.notable ? link.notable : LISTMESSAGE(status));
  }

  static size_t hashOf(const std::vector<LISTTABLE>& tables) {
    size_t hash = FIRSTHASH;
    for (const LISTTABLE& table : tables)
      for (const CELL& cell : table.cells)
        hash = hash * 31 + std::hash<double>()(cell.number) + std::hash<std::string>()(cell.text);
    return std::max(hash, FIRSTHASH);
  }

  std::vector<LISTITEM> readItems(int count) {
    std::vector<LISTITEM> items(count);
    for (LISTITEM& item : items) item.number = word();
    for (LISTITEM& item : items) {
      item.kind = word();
      if (item.kind == ITEM_TEXT) item.text = &chars(work, state, state.output.OUTTEXTS)[item.number];
    }
    return items;
  }

  // Of @WRITE or @WRITEFOR.
  std::vector<LISTTABLE> results() {
    int number = word();
    auto starts = ints(work, state, state.output.OUTEXPRSTART);
    EVALRESULT result =
        EVALOUTPUT(work, state, state.output.OUTEXPRCODE, starts[number], starts[number + 1] - 1, nullptr, 0);
    ofrun = result.OFRUN;
    if (result.STATUS == MSG_NOSOLUTION) return {};
    if (result.STATUS == MSG_REPORTED) throw FAILED{};
    if (result.STATUS != 0) {
      PUTERRORCONTEXT(work, state, result.ERRINFO);
      fail(result.STATUS);
    }
    return {RESULTTABLE(std::move(result.CELLS), result.NCOLS)};
  }

  // @TABLE as a list of its lines.
  std::vector<LISTTABLE> attributeTable(std::vector<LISTITEM>& objects) {
    TABLELAYOUT layout = {word(), word(), word(), {}};
    layout.order.resize(OBJECTRANGELEN(work, state, layout.set));
    for (int& index : layout.order) index = word();
    objects = {TABLEOBJECT(work, state, layout)};
    if (!HASANSWERS(work, state, objects)) return {};
    LISTTABLE lines;
    if (int message = TABLELINES(work, state, layout, lines)) fail(message);
    objects = {{ITEM_TEXT, 0, {}}};
    return {lines};
  }

  WORKSPACE& work;
  ENGINESTATE& state;
  int position = 0;
  bool whole = true;
  bool begun = false; // something has been written or told
  bool ofrun = false; // the operation tells of the run itself, by @STATUS() or the like
};

} // namespace

namespace {
void runOutputs(WORKSPACE& work, ENGINESTATE& state, bool changes) {
  if (state.output.NOUTOPS < 1) return;
  QSBREMV();
  QSBPOST(state, state.output.NOUTOPS, " Running output operations ...");
  state.errors.ERRLINE = 0;
  OPERATIONS(work, state).run(changes);
  QSBREMV();
}
} // namespace

void RUNOUTPUTOPS(WORKSPACE& work, ENGINESTATE& state) {
  runOutputs(work, state, false);
}

void RUNCHANGEDOUTPUTS(WORKSPACE& work, ENGINESTATE& state) {
  runOutputs(work, state, true);
}
