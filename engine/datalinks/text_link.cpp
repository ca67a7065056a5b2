// @TEXT: text files, and the screen. Values and names stand in a file split by blanks, commas and line ends;
// "!" opens a comment. A file that has been written stays open, so that later statements go on in it.
#include <algorithm>
#include <charconv>
#include <filesystem>
#include <utility>

#include "engine/core/files.h"
#include "engine/core/name_checks.h"
#include "engine/core/option_state.h"
#include "engine/datalinks/link.h"
#include "engine/datalinks/outside_cells.h"
#include "engine/executors/opcodes.h"
#include "engine/executors/set_members.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/numbers.h"
#include "engine/session/output.h"

namespace {

constexpr std::string_view SEPARATORS = " ,\t\r";

bool isBlank(std::string_view text) {
  return text.find_first_not_of(SEPARATORS) == text.npos;
}

// How a line is divided by commas, or by tabs.
struct DIVISION {
  size_t fields = 0, empty = 0;
  bool inside = false; // an empty field between two others

  DIVISION(std::string_view line, char separator) {
    for (size_t start = 0; start <= line.size(); ++fields) {
      const size_t end = std::min(line.find(separator, start), line.size());
      const bool blank = isBlank(line.substr(start, end - start));
      empty += blank;
      inside = inside || (blank && start > 0 && end < line.size());
      start = end + 1;
    }
  }
  // Spreadsheet programs write whole rows in a line. Other lists may end a line with a comma, or line up with
  // tabs.
  bool lacksEntry(size_t entries, size_t width) const {
    return empty > 0 && fields % width == 0 && entries % width != 0;
  }
};

// Gathers the entries of a file line by line. None may take the place of one that is missing.
class TEXTTABLE {
public:
  TEXTTABLE(std::vector<bool> columns, size_t most, std::vector<CELL>& cells)
      : named_(std::move(columns)), most_(most), cells_(cells) {}

  FAILURE takeLine(std::string_view whole) {
    const std::string_view line = whole.substr(0, whole.find('!'));
    if (isBlank(line)) {
      const bool numbers = std::count(named_.begin(), named_.end(), true) == 0;
      if (emptyrow_.empty() && numbers && line.find(',') != line.npos) emptyrow_ = whole;
      return 0;
    }
    wrong = emptyrow_.empty() ? whole : emptyrow_;
    if (!emptyrow_.empty()) return MSG_TEXTFILEINPUT;
    const size_t before = cells_.size(), width = named_.size();
    for (size_t start = line.find_first_not_of(SEPARATORS); start != line.npos;) {
      const size_t end = std::min(line.find_first_of(SEPARATORS, start), line.size());
      if (int message = takeEntry(line.substr(start, end - start))) return message;
      start = line.find_first_not_of(SEPARATORS, end);
    }
    const size_t entries = cells_.size() - before;
    const DIVISION commas(line, ','), tabs(line, '\t');
    const bool lacking = commas.lacksEntry(entries, width) || tabs.lacksEntry(entries, width);
    if (commas.inside || (before % width == 0 && lacking)) return MSG_TEXTFILEINPUT;
    return takeRows(whole, before % width, entries);
  }

  // At the end of the file.
  FAILURE finish() {
    wrong = begun_;
    return cells_.size() % named_.size() == 0 ? 0 : int{MSG_TEXTFILEINPUT};
  }

  std::string wrong; // the line that an error is about

private:
  // Lines hold whole rows, or each a part of one: another line has a field too few or too many.
  FAILURE takeRows(std::string_view line, size_t start, size_t entries) {
    const size_t width = named_.size();
    if (start == 0) begun_ = line;
    const bool whole = start == 0 && entries % width == 0;
    if (!whole && (wholelines_ || start + entries > width)) {
      wrong = begun_;
      return MSG_TEXTFILEINPUT;
    }
    wholelines_ = whole;
    return 0;
  }

  FAILURE takeEntry(std::string_view entry) {
    if (cells_.size() == most_) return MSG_MANYVALUES;
    double value;
    std::string name(entry);
    if (!named_[cells_.size() % named_.size()]) {
      if (!READNUMBER(entry, value)) return MSG_TEXTFILEINPUT;
      cells_.emplace_back(value);
    } else {
      if (!TAKEOUTSIDENAME(name)) return MSG_TEXTFILEINPUT;
      cells_.emplace_back(std::move(name));
    }
    return 0;
  }

  const std::vector<bool> named_; // columns
  const size_t most_;
  std::vector<CELL>& cells_;
  std::string emptyrow_; // of numbers: nothing may follow it
  std::string begun_;    // the line in which the last row begins
  bool wholelines_ = false;
};

// What is written, line by line; the results of @WRITE run together and bring their line ends.
std::vector<std::string> linesOf(const ENGINESTATE& state, const LINKCALL& call, const LISTTABLE& table) {
  if (call.objects.empty()) {
    std::string text;
    for (const CELL& cell : table.cells)
      text += cell.kind == CELL::NUMBER ? FMTDBL16G(cell.number) : cell.text;
    return {text};
  }
  if (call.objects[0].kind < 0) return {FMTDBL16G(table.cells[0].number)};
  return LISTLINES(state, table, !call.arguments.empty() && !call.arguments[0].empty());
}

void show(ENGINESTATE& state, const std::vector<std::string>& lines, bool ended) {
  const int width = std::exchange(state.options.LINLEN, HUGECOUNT); // nothing is cut at the page's edge
  for (const std::string& line : lines) WRITELINEMODE(state, state.io.DIVERTFILE, line, ended);
  state.options.LINLEN = width;
  PRINTB();
}

} // namespace

FAILURE COMPLETETEXT(ENGINESTATE&, LINKCALL& call) {
  const auto& arguments = call.arguments;
  if (!call.output) return arguments.size() == 1 ? 0 : MSG_NOTEXTFILENAME;
  const bool wrongmode = arguments.size() == 2 && arguments[1].size() != 1 && !call.calc;
  return arguments.size() > 2 || wrongmode ? FINDLINK(OP_TEXT)->badarguments : 0;
}

FAILURE READTEXT(ENGINESTATE& state, const LINKCALL& call, std::vector<LISTTABLE>& tables) {
  const std::string file = SOURCEOFMODEL(state, call.arguments[0]);
  state.errors.MSGBUF = file;
  state.errors.ERRARG[2] = call.entries;
  std::vector<bool> named;
  for (const LISTITEM& object : call.objects)
    named.insert(named.end(), object.kind == ITEM_SET ? OBJECTRANGELEN(state, object.number) : 1,
                 object.kind == ITEM_SET);
  LISTTABLE& table = tables.emplace_back();
  table.columns = int(named.size());

  int unit = FOPENC(state, file, FILE_READ);
  if (unit == 0) return MSG_TEXTFILENOTOPENED;
  // The cells get room at once, unless the file cannot have so many entries.
  std::error_code error;
  const auto size = std::filesystem::file_size(file, error);
  if (!error && call.entries < HUGECOUNT) table.cells.reserve(std::min<size_t>(call.entries, size / 2 + 1));
  TEXTTABLE reader(std::move(named), call.entries, table.cells);
  std::string line;
  int message = 0;
  while (message == 0 && FGETSC(state, unit, line)) message = reader.takeLine(line);
  if (message == 0) message = FEOFC(state, unit) ? reader.finish() : FAILURE(MSG_TEXTFILENOTREAD);
  if (message == MSG_TEXTFILEINPUT) state.errors.ERRTEXT = reader.wrong;
  CLOSEINPUT(state, unit);
  table.rows = int(table.cells.size()) / table.columns;
  return message;
}

FAILURE WRITETEXT(ENGINESTATE& state, const LINKCALL& call, const std::vector<LISTTABLE>& tables) {
  const auto& arguments = call.arguments;
  const bool ended = !call.objects.empty();
  const std::vector<std::string> lines = linesOf(state, call, tables[0]);
  if (arguments.empty() || arguments[0].empty()) return show(state, lines, ended), 0;

  const std::string file = MODELSFILE(state, arguments[0]);
  state.errors.MSGBUF = file;
  int unit = FINDOPENFILE(state, file);
  if (unit == 0) {
    const bool append =
        arguments.size() > 1 && (arguments[1].starts_with('A') || arguments[1].starts_with('a'));
    unit = FOPENC(state, file, append ? FILE_APPEND : FILE_REPLACE);
    if (unit == 0) return call.calc ? MSG_NOFILE : MSG_FILENOTOPENED;
    ADDOPENFILE(state, unit);
  }
  std::string text;
  for (const std::string& line : lines) (text += line) += ended ? "\n" : "";
  // A program in CALC goes on, and hears at its end what has not arrived.
  const bool written = call.calc ? FPUTTEXT(state, unit, text) : FPUTWHOLE(state, unit, text);
  return written && SETTLEFILE(state, unit) ? 0 : MSG_NOTWRITTEN;
}
