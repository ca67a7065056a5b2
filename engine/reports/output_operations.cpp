#include "engine/reports/output_operations.h"

#include <algorithm>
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

class OPERATIONS {
public:
  OPERATIONS(WORKSPACE& work, ENGINESTATE& state) : work(work), state(state) {}

  // Whatever has been written is saved, also before an operation that failed.
  void run() {
    const int open = static_cast<int>(state.io.KEPTFILES.size());
    try {
      for (int k = 1; k <= state.output.NOUTOPS; k++) {
        QSBUPDT(k);
        position = k == 1 ? 1 : ints(work, state, state.output.HOUTOPEND)[k - 1] + 1;
        operation();
      }
    } catch (const FAILED&) {
      whole = false;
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

  void operation() {
    const DATALINK& link = *FINDLINK(word());
    LINKCALL call = {.output = true};
    std::vector<LISTTABLE> tables;
    int count = word();
    if (count < 0)
      call.objects = {{count, 0, {}}};
    else if (count > 0)
      call.objects = readItems(count);
    else if (word() == EXPRESSIONRECORD)
      tables = {results()};
    else
      tables = {attributeTable(call.objects)};

    if (tables.empty())
      if (int status = LINKTABLES(work, state, link, call.objects, tables); status != LIST_DONE) {
        if (link.notable) state.errors.ERRARG[1] = status;
        fail(link.notable ? link.notable : LISTMESSAGE(status));
      }
    call.arguments.resize(word());
    for (std::string& argument : call.arguments) argument = text();
    if (int message = link.write(work, state, call, tables)) {
      if (!(link.traits & STANDSALONE)) fail(message);
      ERRMSH(work, state, message);
      whole = false;
    }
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
  LISTTABLE results() {
    int number = word();
    auto starts = ints(work, state, state.output.OUTEXPRSTART);
    EVALRESULT result =
        EVALINSTR(work, state, state.output.OUTEXPRCODE, starts[number], starts[number + 1] - 1, nullptr, 0);
    if (result.STATUS == MSG_REPORTED) throw FAILED{};
    if (result.STATUS != 0) {
      PUTERRORCONTEXT(work, state, result.ERRINFO);
      fail(result.STATUS);
    }
    return RESULTTABLE(std::move(result.CELLS), result.NCOLS);
  }

  // @TABLE as a list of its lines.
  LISTTABLE attributeTable(std::vector<LISTITEM>& objects) {
    TABLELAYOUT layout = {word(), word(), word(), {}};
    layout.order.resize(OBJECTRANGELEN(work, state, layout.set));
    for (int& index : layout.order) index = word();
    LISTTABLE lines;
    if (int message = TABLELINES(work, state, layout, lines)) fail(message);
    objects = {{ITEM_TEXT, 0, {}}};
    return lines;
  }

  WORKSPACE& work;
  ENGINESTATE& state;
  int position = 0;
  bool whole = true;
};

} // namespace

void RUNOUTPUTOPS(WORKSPACE& work, ENGINESTATE& state) {
  if (state.output.NOUTOPS < 1) return;
  QSBREMV();
  QSBPOST(state, state.output.NOUTOPS, " Running output operations ...");
  if (state.options.TERSEO == 0) WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
  state.errors.ERRLINE = 0;
  OPERATIONS(work, state).run();
  QSBREMV();
}
