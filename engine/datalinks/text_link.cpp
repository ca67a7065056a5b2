// @TEXT: text files, and the screen. Values and names stand in a file split by blanks, commas and line ends;
// "!" opens a comment. A file that has been written stays open, so that later statements go on in it.
#include <algorithm>
#include <charconv>
#include <filesystem>
#include <utility>

#include "engine/core/files.h"
#include "engine/core/name_checks.h"
#include "engine/datalinks/link.h"
#include "engine/datalinks/outside_cells.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/set_members.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/numbers.h"
#include "engine/session/output.h"

namespace {

// Takes the entries of one line.
int readLine(const ENGINESTATE& state, std::string_view line, const std::vector<bool>& named, int most,
             std::vector<CELL>& cells) {
  constexpr std::string_view SEPARATORS = " ,\t\r";
  line = line.substr(0, line.find('!'));
  for (size_t start = line.find_first_not_of(SEPARATORS); start != line.npos;) {
    size_t end = std::min(line.find_first_of(SEPARATORS, start), line.size());
    std::string_view entry = line.substr(start, end - start);
    if (static_cast<int>(cells.size()) == most) return MSG_MANYVALUES;
    if (named[cells.size() % named.size()]) {
      std::string name(entry);
      if (!TAKEOUTSIDENAME(name)) return MSG_TEXTFILEINPUT;
      cells.emplace_back(std::move(name));
    } else {
      double value;
      if (!READNUMBER(state, entry, value)) return MSG_TEXTFILEINPUT;
      cells.emplace_back(value);
    }
    start = line.find_first_not_of(SEPARATORS, end);
  }
  return 0;
}

// What is written, line by line; the results of @WRITE run together and bring their line ends.
std::vector<std::string> linesOf(const ENGINESTATE& state, const LINKCALL& call, const LISTTABLE& table) {
  if (call.objects.empty()) {
    std::string text;
    for (const CELL& cell : table.cells)
      text += cell.kind == CELL::NUMBER ? FMTDBL16G(cell.number) : cell.text;
    return {text};
  }
  if (call.objects[0].kind < 0) return {FMTDBL16G(table.cells[0].number)};
  return LISTLINES(state, table);
}

void show(ENGINESTATE& state, const std::vector<std::string>& lines, bool ended) {
  const int width = std::exchange(state.options.LINLEN, HUGECOUNT); // nothing is cut at the page's edge
  for (const std::string& line : lines) WRITELINEMODE(state, state.io.DIVERTFILE, line, ended);
  state.options.LINLEN = width;
  PRINTB();
}

} // namespace

int COMPLETETEXT(WORKSPACE&, ENGINESTATE&, LINKCALL& call) {
  const auto& arguments = call.arguments;
  if (!call.output) return arguments.size() == 1 ? 0 : MSG_NOTEXTFILENAME;
  const bool wrongmode = arguments.size() == 2 && arguments[1].size() != 1 && !call.calc;
  return arguments.size() > 2 || wrongmode ? FINDLINK(OP_TEXT)->badarguments : 0;
}

int READTEXT(WORKSPACE& work, ENGINESTATE& state, const LINKCALL& call, std::vector<LISTTABLE>& tables) {
  const std::string& file = call.arguments[0];
  state.errors.MSGBUF = file;
  state.errors.ERRARG[2] = call.entries;
  std::vector<bool> named;
  for (const LISTITEM& object : call.objects)
    named.insert(named.end(), object.kind == ITEM_SET ? OBJECTRANGELEN(work, state, object.number) : 1,
                 object.kind == ITEM_SET);
  LISTTABLE& table = tables.emplace_back();
  table.columns = static_cast<int>(named.size());

  int unit = FOPENC(state, file, FILE_READ);
  if (unit == 0) return MSG_TEXTFILENOTOPENED;
  // The cells get room at once, unless the file cannot have so many entries.
  std::error_code error;
  const auto size = std::filesystem::file_size(file, error);
  if (!error && call.entries < HUGECOUNT) table.cells.reserve(std::min<size_t>(call.entries, size / 2 + 1));
  std::string line;
  int message = 0;
  while (message == 0 && FGETSC(state, unit, line))
    message = readLine(state, line, named, call.entries, table.cells);
  if (message == 0 && !FEOFC(state, unit)) message = MSG_TEXTFILENOTREAD;
  if (message == MSG_TEXTFILEINPUT) state.errors.ERRTEXT = line;
  FCLOSEC(state, unit);
  table.rows = static_cast<int>(table.cells.size()) / table.columns;
  return message;
}

int WRITETEXT(WORKSPACE&, ENGINESTATE& state, const LINKCALL& call, const std::vector<LISTTABLE>& tables) {
  const auto& arguments = call.arguments;
  const bool ended = !call.objects.empty();
  const std::vector<std::string> lines = linesOf(state, call, tables[0]);
  if (arguments.empty() || arguments[0].empty()) return show(state, lines, ended), 0;

  state.errors.MSGBUF = arguments[0];
  int unit = FINDOPENFILE(state, arguments[0]);
  if (unit == 0) {
    const bool append =
        arguments.size() > 1 && (arguments[1].starts_with('A') || arguments[1].starts_with('a'));
    unit = FOPENC(state, arguments[0], append ? FILE_APPEND : FILE_REPLACE);
    if (unit == 0) return call.calc ? MSG_NOFILE : MSG_FILENOTOPENED;
    ADDOPENFILE(state, unit);
  }
  for (const std::string& line : lines)
    if (!(ended ? FPUTLINE(state, unit, line) : FPUTTEXT(state, unit, line))) return MSG_NOTWRITTEN;
  return SETTLEFILE(state, unit) ? 0 : MSG_NOTWRITTEN;
}
