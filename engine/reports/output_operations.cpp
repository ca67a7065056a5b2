#include "engine/reports/output_operations.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/evaluator.h"
#include "engine/core/files.h"
#include "engine/datalinks/list_rows.h"
#include "engine/datalinks/output_records.h"
#include "engine/executors/error_context.h"
#include "engine/executors/set_members.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/errmsh.h"
#include "engine/messages/run_errors.h"
#include "engine/reports/attribute_table.h"
#include "engine/session/output.h"

namespace {

enum { MSG_OPENING = 48, MSG_WRITING = 195 };

// A failed operation ends the pass; its message has been raised.
struct FAILED {};

class OPERATIONS {
public:
  OPERATIONS(WORKSPACE& work, ENGINESTATE& state) : work(work), state(state) {}

  void run() {
    try {
      for (int k = 1; k <= state.output.NOUTOPS; k++) {
        QSBUPDT(k);
        position = k == 1 ? 1 : ints(work, state, state.output.HOUTOPEND)[k - 1] + 1;
        operation();
      }
      for (auto& [name, unit] : files)
        if (!FCLOSEC(state, unit)) fail(MSG_WRITING);
    } catch (const FAILED&) {
      ERRMSH(work, state, 134);
    }
    for (auto& file : files) FCLOSEC(state, file.second);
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
    int kind = word();
    if (kind == 0) return;
    if (kind != LINK_TEXT) {
      SIGBOXF("Only text files can be written by output statements: the link of this model is not available "
              "yet.");
      throw FAILED{};
    }
    int count = word();
    if (count < 0) return writeValue(PROGRESSVALUE(state, count));
    int first = word();
    if (count == 0 && first == EXPRESSIONRECORD) return writeExpression();
    if (count == 0 && first == TABLERECORD) return writeTable();
    position--;
    writeList(count);
  }

  // The screen, or a file that stays open until the pass is over, so that later statements go on in it.
  void openTarget() {
    target = text();
    bool append = word() == 'A' || ints(work, state, state.output.HOUTOPCODE)[position - 1] == 'a';
    unit = 0;
    if (target.empty()) return;
    for (auto& [name, open] : files)
      if (name == target) unit = open;
    if (unit != 0) return;
    unit = FOPENC(state, target, append ? FILE_APPEND : FILE_WRITE);
    if (unit == 0) {
      state.errors.MSGBUF = target;
      fail(MSG_OPENING);
    }
    files.emplace_back(target, unit);
  }

  void put(const std::string& characters) {
    if (target.empty()) {
      // A long line must not be broken at the width of the page.
      int width = std::exchange(state.options.LINLEN, HUGECOUNT);
      WRITELINEMODE(state, state.io.DIVERTFILE, characters, false);
      state.options.LINLEN = width;
      PRINTB();
    } else if (!FPUTTEXT(state, unit, characters)) {
      fail(MSG_WRITING);
    }
  }
  void putLine(std::string line) {
    line.erase(line.find_last_not_of(' ') + 1);
    if (target.empty())
      WRITELINE(state, state.io.DIVERTFILE, line);
    else
      put(line + '\n');
  }

  std::string cellText(const CELL& cell) const {
    return cell.kind == CELL::TEXT ? cell.text : FMTDBL16G(cell.number);
  }

  void writeExpression() {
    int number = word();
    openTarget();
    auto starts = ints(work, state, state.output.OUTEXPRSTART);
    EVALRESULT result =
        EVALINSTR(work, state, state.output.OUTEXPRCODE, starts[number], starts[number + 1] - 1, nullptr, 0);
    if (result.STATUS == RUN_REPORTED) throw FAILED{};
    if (result.STATUS != 0) {
      PUTERRORCONTEXT(work, state, result.ERRINFO);
      fail(RUNERRORNUMBER(result.STATUS));
    }
    std::string all;
    for (const CELL& cell : result.CELLS) all += cellText(cell);
    put(all);
  }

  void writeTable() {
    int set = word(), place = word(), form = word();
    int dimension = OBJECTRANGELEN(work, state, set);
    std::vector<int> order(dimension);
    for (int k = 0; k < dimension; k++) order[k] = form == TABLE_ORDERED ? word() : k + 1;
    int across = form == TABLE_PLAIN ? 1 : word();
    if (dimension == 1) across = 0;
    openTarget();
    int status = WRITEATTRTABLE(work, state, set, place, order, std::min(across, dimension),
                                [this](const std::string& line) { putLine(line); });
    if (status != TABLE_WRITTEN) fail(status == TABLE_DIMENSIONS ? 238 : 239);
  }

  void writeValue(double value) {
    openTarget();
    putLine(FMTDBL16G(value));
  }

  void writeList(int count) {
    std::vector<LISTITEM> items(count);
    for (LISTITEM& item : items) item.number = word();
    for (LISTITEM& item : items) {
      item.kind = word();
      if (item.kind == ITEM_TEXT) item.text = &chars(work, state, state.output.OUTTEXTS)[item.number];
    }
    openTarget();
    LISTTABLE table;
    if (int status = SELECTLISTROWS(work, state, items, table); status != LIST_DONE) {
      state.errors.ERRARG[1] = status;
      fail(136);
    }
    for (const std::string& line : LISTLINES(state, table)) putLine(line);
  }

  WORKSPACE& work;
  ENGINESTATE& state;
  int position = 0;
  std::string target; // empty: the screen
  int unit = 0;
  std::vector<std::pair<std::string, int>> files;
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
