// @OLE: ranges of cells in workbooks.
#include "engine/datalinks/workbook_link.h"
#include "engine/core/option_state.h"

#include <algorithm>
#include <charconv>
#include <map>

#include "engine/core/files.h"
#include "engine/core/name_tables.h"
#include "engine/datalinks/export_summary.h"
#include "engine/datalinks/link.h"
#include "engine/datalinks/member_rows.h"
#include "engine/datalinks/outside_cells.h"
#include "engine/datalinks/range_cells.h"
#include "engine/executors/set_members.h"
#include "engine/messages/numbers.h"
#include "engine/session/output.h"

namespace {

constexpr const char* STATUSRANGE = "TALMO_STATUS"; // of @STATUS() and its kin

// Leaves the subject in ERRTEXT for the message and hands the number back, so that callers can
// return it in the same step.
FAILURE failFor(ENGINESTATE& state, int message, const std::string& subject) {
  state.errors.ERRTEXT = subject;
  return message;
}

// Columns that an object takes: one for each index of a set's members, otherwise one.
int widthOf(const ENGINESTATE& state, const LISTITEM& object) {
  return object.kind == ITEM_SET ? OBJECTRANGELEN(state, object.number) : 1;
}

// The cells of one range, row by row, or of one for each index side by side. Blanks at the end of such a
// column don't count.
FAILURE joinRanges(std::vector<std::vector<CELL>> ranges, std::vector<CELL>& joined) {
  if (ranges.size() == 1) {
    joined = std::move(ranges[0]);
    return 0;
  }
  // Columns A, B, blank and 1, 2 are both two long after this and join to A, 1, B, 2. Without it a
  // range drawn too long for one index would fail with MSG_RANGELENGTHS. A single range has
  // returned above with its blanks kept.
  for (auto& cells : ranges)
    while (!cells.empty() && ISBLANKCELL(cells.back())) cells.pop_back();
  for (auto& cells : ranges)
    if (cells.size() != ranges[0].size()) return MSG_RANGELENGTHS;
  for (size_t row = 0; row < ranges[0].size(); ++row)
    for (auto& cells : ranges) joined.push_back(std::move(cells[row]));
  return 0;
}

// Whether the names that were read from a workbook are there still, which somebody has saved meanwhile. They
// may have changed places among each other: then each member's values follow its name.
[[nodiscard]] bool findNamesAgain(ENGINESTATE& state, WORKBOOK& book) {
  // Reads the same ranges again for each set whose names came from this workbook. They must still
  // lie at the same addresses, be readable throughout and hold as many names as before; then each
  // member's row is looked up by its name, not by its position.
  for (auto& [set, names] : state.sets.SETPLACES) {
    if (names.ranges.empty() || !names.where.starts_with(book.path() + "!")) continue;
    LISTTABLE now;
    std::vector<int> rows;
    std::vector<std::vector<CELL>> ranges(names.ranges.size());
    for (size_t i = 0; i < ranges.size(); ++i)
      if (CELLRANGE range; book.find(names.ranges[i], range) != WORKBOOK::FOUND ||
                           book.address(range) != names.addresses[i] || !book.read(range, ranges[i]))
        return false;
    if (joinRanges(std::move(ranges), now.cells) != 0) return false;
    now.columns = widthOf(state, {ITEM_SET, set, {}});
    // Rounds up to whole rows, so that at() finds a cell for each index: 7 cells in 3 columns
    // become (7 + 2) / 3 * 3 = 9.
    now.cells.resize((now.cells.size() + now.columns - 1) / now.columns * now.columns);
    if (TAKEGAPPEDSET(state, now, rows) != 0 || rows.size() != names.rows.size()) return false;
    std::map<std::string, int> places;
    for (size_t row = 0; row < rows.size(); ++row) {
      std::string name;
      for (int column = 0; column < now.columns; ++column)
        name += (column > 0 ? "," : "") + now.at(int(row), column).text;
      // Members with several indices are looked up as "(A,B)", so the key is built in that form.
      // If a name occurs twice, emplace keeps its first place.
      places.emplace(now.columns > 1 ? "(" + name + ")" : name, rows[row]);
    }
    names.plain = true;
    for (size_t member = 0; member < rows.size(); ++member) {
      const auto place = places.find(SETMEMBERNAME(state, set, int(member) + 1));
      if (place == places.end()) return false;
      names.rows[member] = place->second;
      // Stays true only while each member lies at its own number, counted from 0. If A and B have
      // changed places, their rows become 1 and 0, and plain is false.
      names.plain = names.plain && place->second == int(member);
    }
  }
  return true;
}

// The workbook, opened when no statement has done so; null: it cannot be.
WORKBOOK* workbook(ENGINESTATE& state, const std::string& named, bool towrite) {
  const std::string name = towrite ? MODELSFILE(state, named) : SOURCEOFMODEL(state, named);
  auto& context = state.io.XLXCONTEXT;
  // Made at the first use and shared by all statements until CLOSEWORKBOOKS saves the workbooks
  // and lets them go.
  if (!context) context = std::make_shared<WORKBOOKS>();
  // The full path is the key, so two spellings of one file lead to the same open workbook instead
  // of two that would overwrite each other when saved.
  auto [entry, fresh] = context->open.try_emplace(FULLPATHC(name));
  // Somebody may have saved it during a long solve.
  if (!fresh && towrite && entry->second.outdated()) fresh = true;
  state.errors.MSGBUF = name;
  if (!fresh) return &entry->second;
  if (entry->second.open(name)) {
    // Before writing, the names are compared with the workbook just opened, since values go beside
    // them. A workbook opened for reading needs no such check.
    if (!towrite || findNamesAgain(state, entry->second)) return &entry->second;
    state.errors.MSGBUF += ", whose names have changed since they were read";
  }
  // An entry that stayed behind would look like an open workbook to the next statement, which
  // would then skip opening it.
  context->open.erase(entry);
  return nullptr;
}

FAILURE findRange(ENGINESTATE& state, WORKBOOK& book, const std::string& name, CELLRANGE& range) {
  switch (book.find(name, range)) {
  case WORKBOOK::FOUND: return 0;
  case WORKBOOK::SCATTERED: return failFor(state, MSG_SCATTEREDRANGE, name);
  default: return failFor(state, MSG_NORANGENAME, name);
  }
}

// One range for several objects is split into one for each, by columns.
FAILURE splitRange(ENGINESTATE& state, LINKCALL& call, int columns) {
  // Needs the workbook open already while arguments are completed, because the range's address and
  // width decide how it is divided.
  WORKBOOK* book = workbook(state, call.arguments[0], call.output);
  if (!book) return MSG_FILENOTOPENED;
  const std::string name = call.arguments[1];
  CELLRANGE range;
  if (int message = findRange(state, *book, name, range)) return message;
  // The arguments stay as they are here; partsOfRanges later puts all tables side by side, and fit
  // lets the cell grow to their size.
  if (call.output && range.rows == 1 && range.columns == 1) return 0; // all grow from one cell
  if (range.columns != columns) {
    state.errors.ERRARG[2] = columns;
    return failFor(state, MSG_RANGECOLUMNS, name);
  }
  call.arguments.resize(1);
  // Cuts the range from left to right. B2:E10 for a set with two indices and two attributes
  // becomes B2:C10, D2:D10 and E2:E10.
  for (const LISTITEM& object : call.objects) {
    range.columns = widthOf(state, object);
    // A part of one cell is written like B2:B2, because grows takes a single cell whose name has
    // no colon for one that may grow.
    std::string part = book->address(range);
    if (part.find(':') == part.npos) part += ':' + part.substr(part.find_last_of('!') + 1); // it may not grow
    call.arguments.push_back(std::move(part));
    range.column += range.columns;
  }
  return 0;
}

// Ranges left out bear the names of their objects: one for each, or one for each index of a set.
void nameRanges(ENGINESTATE& state, LINKCALL& call, size_t columns) {
  std::vector<std::string>& arguments = call.arguments;
  // With no more ranges than objects there is one for each object; otherwise there is one for each
  // column. For a set with two indices and an attribute, two ranges go by object and three by
  // column. The resize adds blank names for those left out, which the loop then fills. Other
  // counts must have been refused before.
  const bool each = arguments.size() - 1 <= call.objects.size();
  arguments.resize(1 + (each ? call.objects.size() : columns));
  size_t next = 1;
  for (const LISTITEM& object : call.objects)
    for (int i = each ? 1 : widthOf(state, object); i > 0; --i, ++next)
      if (arguments[next].empty()) arguments[next] = OBJECTNAME(state, object);
}

// Settles how the ranges are shared out, so that reading and writing can rely on it. The special
// calls go first, as the results of @WRITE have no object to look at and a status has no name to
// borrow.
FAILURE completeArguments(ENGINESTATE& state, LINKCALL& call) {
  std::vector<std::string>& arguments = call.arguments;
  const size_t objects = call.objects.size();
  if (arguments.empty() || arguments[0].empty()) return MSG_NODEFAULTWORKBOOK; // there is no active workbook
  if (objects == 0) { // results of @WRITE have no names
    if (arguments.size() < 2) return MSG_OLEARGUMENTS;
    return std::count(arguments.begin(), arguments.end(), "") > 0 ? int{MSG_DEFAULTCOLUMNS} : 0;
  }
  // A negative kind is a status value, which takes one range at most and has a default name for
  // it.
  if (call.objects[0].kind < 0) {
    if (arguments.size() == 1) arguments.push_back(STATUSRANGE);
    return arguments.size() == 2 ? 0 : MSG_OLEARGUMENTS;
  }
  size_t columns = 0;
  bool latertuples = false; // a derived set behind the first object
  for (const LISTITEM& object : call.objects) {
    const int width = widthOf(state, object);
    // A range cut up for input may start with a set of several indices, but none may follow
    // another object.
    latertuples = latertuples || (columns > 0 && width > 1);
    columns += width;
  }
  const size_t ranges = arguments.size() - 1;
  // A set with three indices and an attribute may have no range, 1, 2 (one for each object) or 4
  // (one for each column); 3 would fit neither way.
  if (ranges > 1 && ranges != objects && ranges != columns) return MSG_OLEARGUMENTS;
  if (ranges == 1 && objects > 1)
    return !call.output && latertuples ? FAILURE(MSG_OLEARGUMENTS) : splitRange(state, call, int(columns));
  // A blank name counts as one range, unlike a range left out. It may take over the object's name
  // only for kinds in the same group of four as ITEM_ROW.
  if (ranges == 1 && arguments[1].empty() && call.objects[0].kind / 4 != ITEM_ROW / 4)
    return MSG_OUTPUTLENGTHS;
  nameRanges(state, call, columns);
  return 0;
}

// The text "1..n" in a single cell stands for the numbers up to n.
[[nodiscard]] bool readCount(const std::vector<CELL>& cells, int& count) {
  // Blanks in front are skipped, but the number must reach the end of the text: "1..12" gives 12,
  // while "1..12 " and a number too large for an int are left to be read as a name. "1..-3" passes
  // with -3, so the caller checks the sign.
  if (cells.size() != 1 || cells[0].kind != CELL::TEXT) return false;
  std::string_view text = cells[0].text;
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  if (!text.starts_with("1..")) return false;
  auto [end, error] = std::from_chars(text.data() + 3, text.data() + text.size(), count);
  return error == std::errc() && end == text.data() + text.size();
}

// The members of a set: from one range, row by row, or from one for each index. `first` is the first one.
FAILURE readNames(ENGINESTATE& state, std::vector<std::vector<CELL>> ranges, int set, NAMEPLACES places,
                  const CELLRANGE& first, LISTTABLE& table) {
  const int dimension = table.columns, width = ranges.size() > 1 ? 1 : dimension;
  places.height = int(ranges[0].size()) / width;
  // Hands over empty places first, so that a count, a failure or a layout that isn't noted below
  // leaves no rows from this reading.
  NOTEMEMBERROWS(state, set, {});
  int count;
  if (ranges.size() == 1 && readCount(ranges[0], count)) {
    if (count < 1) return MSG_SYNTAX;
    // Checked before the loop, so that a huge count in a single cell can't use up the memory.
    if (count > state.memory.MEMTOTAL / (NAMEWIDTH / 4)) return MSG_COMPILERMEMORY;
    for (int i = 1; i <= count; ++i) table.cells.emplace_back(std::to_string(i));
    return 0;
  }
  // In a range of another width the names follow one another.
  if (ranges.size() == 1 && first.columns != dimension) table.columns = 1;
  if (int message = joinRanges(std::move(ranges), table.cells)) return message;
  const int message = TAKEGAPPEDSET(state, table, places.rows);
  // Names lie across when the range isn't as wide as its indices need. Then `first` counts columns
  // and `line` is the row; otherwise it is the other way round.
  places.across = first.columns != width;
  places.first = places.across ? first.column : first.row;
  places.line = places.across ? first.row : first.column;
  // Names in a block of several rows, or tuples strung along a row, have no single line of places
  // that values could follow, so nothing is noted for them.
  if (!places.across || (first.rows == 1 && dimension == 1)) NOTEMEMBERROWS(state, set, std::move(places));
  // The caller gets the rows by dividing by the columns, so the dimension must be back even when
  // the names followed one another: 4 cells of a set with two indices are 4 / 2 = 2 rows.
  table.columns = dimension;
  return message;
}

// A range of one cell grows, but not when it was cut from a larger one.
bool grows(const CELLPATCH& patch) {
  return patch.range.rows == 1 && patch.range.columns == 1 && patch.name.find(':') == patch.name.npos;
}

// Widened before the product, so that a very large range doesn't overflow an int.
size_t sizeOf(const CELLRANGE& range) {
  return size_t(range.rows) * range.columns;
}

// Tells which cell of a range can't be used.
FAILURE failAt(ENGINESTATE& state, const WORKBOOK& book, CELLRANGE range, size_t place) {
  // Places count row by row from 0: place 7 in a range of 3 columns is row 2, column 1. The cell
  // is named only if the range has more than one.
  const int row = int(place / range.columns), column = int(place % range.columns);
  const CELLRANGE cell = {range.sheet, range.row + row, range.column + column, 1, 1};
  if (sizeOf(range) > 1) state.errors.MSGBUF += ", cell " + book.address(cell);
  if (book.isUncomputed(cell))
    state.errors.MSGBUF +=
        ", whose formula has no result yet. Open the workbook in a spreadsheet program and save it there.";
  return MSG_SOURCENOTREAD;
}

// Whether a range has values just where the model would write those of an object.
bool holdsWritten(const RANGECELLS& own, const CELLRANGE& range, const std::vector<CELL>& cells) {
  if (!own) return false;
  // The order lists the elements' cells first and then the free ones, so the first elements()
  // places must be filled and the rest blank. With three elements and the order 0, 2, 4, 5, cells
  // 0, 2 and 4 need values and 5 must have none.
  const std::vector<int> order = own.order(range.columns, int(cells.size()) / range.columns);
  for (size_t i = 0; i < order.size(); ++i) {
    const size_t cell = order[i];
    const bool blank = cell >= cells.size() || ISBLANKCELL(cells[cell]);
    if (blank == (i < own.elements())) return false;
  }
  return true;
}

FAILURE readNumbers(ENGINESTATE& state, const LINKCALL& call, const LISTITEM& object, const WORKBOOK& book,
                    const CELLRANGE& range, std::vector<CELL>& cells) {
  auto find = [&](bool written) {
    return FINDRANGECELLS(state, object, call.objects, book.sheet(range), range, 1, written);
  };
  // What the model wrote earlier should be read back from the same cells, so that layout is tried
  // first. If the values don't lie exactly there, the layout for input is asked for instead.
  RANGECELLS own = find(true);
  if (!holdsWritten(own, range, cells)) own = find(false);
  std::vector<int> order;
  if (own) {
    order = own.order(range.columns, int(cells.size()) / range.columns);
    std::vector<CELL> ordered;
    // Cells behind the last one read count as blank, so that the values still match their
    // elements.
    for (size_t cell : order) ordered.push_back(cell < cells.size() ? cells[cell] : CELL());
    cells = std::move(ordered);
  }
  if (TAKEOUTSIDENUMBERS(cells)) return 0;
  const size_t wrong =
      std::find_if(cells.begin(), cells.end(), [](const CELL& cell) { return cell.kind != CELL::NUMBER; }) -
      cells.begin();
  // After the reordering `wrong` counts elements, and order turns it back into a cell of the
  // range. With the order 0, 2, 4 a text at place 1 is reported at cell 2.
  const FAILURE failure = failAt(state, book, range, own ? order[wrong] : wrong);
  if (double number; cells[wrong].kind == CELL::TEXT)
    state.errors.MSGBUF += READNUMBER(cells[wrong].text, number)
                               ? ", which holds a number as text. Turn it into a number there."
                               : ", which holds a text";
  return failure;
}

// What a range gets: a table, a column of one, or all of them side by side.
struct PART {
  LISTTABLE table;
  std::vector<LISTITEM> objects; // that it shows; none: results of @WRITE
  RANGECELLS own = {};           // cells of its range that belong to the objects; none: the first ones
};

FAILURE partsOfRanges(ENGINESTATE& state, const LINKCALL& call, const std::vector<LISTTABLE>& tables,
                      std::vector<PART>& parts) {
  const size_t ranges = call.arguments.size() - 1;
  // For tables of 2 and 1 columns, two ranges take them whole, three take a column each, and one
  // takes all three columns side by side. Any other number ends in MSG_RANGECOUNT.
  const bool whole = ranges == tables.size();
  for (size_t i = 0; i < tables.size(); ++i) {
    const LISTTABLE& table = tables[i];
    // Makes a list of one object, or an empty one for results of @WRITE, where objects[i] must not
    // be touched.
    const std::vector<LISTITEM> object(!call.objects.empty(),
                                       call.objects.empty() ? LISTITEM() : call.objects[i]);
    if (whole) parts.push_back({table, object});
    for (int column = 0; column < table.columns && !whole; ++column) {
      LISTTABLE& part = parts.emplace_back(PART{{table.rows, 1, {}}, object}).table;
      for (int row = 0; row < table.rows; ++row) part.cells.push_back(table.at(row, column));
    }
  }
  if (ranges == parts.size()) return 0;
  state.errors.ERRARG[1] = int(ranges);
  state.errors.ERRARG[2] = int(tables.size());
  if (ranges != 1) return MSG_RANGECOUNT;

  // The cells are interleaved row by row, which works only if all parts have equally many rows.
  PART all = {{parts[0].table.rows, int(parts.size()), {}}, call.objects};
  for (const PART& part : parts)
    if (part.table.rows != all.table.rows) return MSG_TABLELENGTHS;
  for (int row = 0; row < all.table.rows; ++row)
    for (const PART& part : parts) all.table.cells.push_back(part.table.cells[row]);
  parts = {all};
  return 0;
}

// All columns of a part have the rows of the first object that has any of its own.
void findCells(const ENGINESTATE& state, const WORKBOOK& book, const LINKCALL& call, const CELLPATCH& patch,
               PART& part) {
  const int width = part.table.columns;
  CELLRANGE range = patch.range;
  // A cell that may grow sets no limit yet, so the names beside it are searched as far down as
  // they go; fit sets the real size afterwards.
  if (grows(patch)) {
    range.rows = HUGECOUNT;
    range.columns = width;
  }
  for (const LISTITEM& object : part.objects) {
    part.own = FINDRANGECELLS(state, object, call.objects, book.sheet(range), range, width, true);
    // A layout counts only if it has a place for exactly the values there are. If no object has
    // such a layout, the values fill the first cells.
    if (part.own && part.own.elements() == part.table.cells.size()) return;
  }
  part.own = {};
}

// Fits the values into their range; a range of one cell grows with them.
FAILURE fit(ENGINESTATE& state, const PART& part, CELLPATCH& patch) {
  const LISTTABLE& table = part.table;
  const RANGECELLS& own = part.own;
  const std::string& name = patch.name;
  CELLRANGE& range = patch.range;
  if (grows(patch) && table.rows > 0) {
    // With gaps the range must reach the last element's place, not just the number of rows:
    // elements at 0, 2 and 5 need 6 rows. A table without rows doesn't grow, and the range stays
    // one cell.
    range.rows = own ? own.rows.last() + 1 : table.rows;
    range.columns = table.columns;
    if (!WORKBOOK::exists(range)) return failFor(state, MSG_DYNAMICRANGE, name);
  }
  const size_t room = sizeOf(range);
  // Also when it ends before the last name.
  const size_t needed = !own ? table.cells.size()
                        : own.rows.last() < range.rows && own.columns.last() < range.columns
                            ? 0
                            : (own.rows.last() + size_t{1}) * (own.columns.last() + 1);
  if (room < needed) {
    state.errors.ERRARG[1] = int(room);
    state.errors.ERRARG[2] = int(needed);
    return failFor(state, MSG_SMALLRANGE, name);
  }
  const bool clear = state.options.FILOUT == 1; // the rest
  patch.cells = table.cells;
  if (!own) {
    // Blanks out what an older, longer list may have left: 4 values in a range of 10 add 6 blank
    // cells.
    if (clear) patch.cells.resize(room);
    return 0;
  }
  const int height = clear ? range.rows : own.rows.last() + 1;
  // Starts with cells that are left alone, so that whatever stands beside names of no element
  // survives the write.
  patch.cells.assign(size_t(height) * range.columns, CELL::untouched());
  RANGECELLS filled = own; // blank cells behind the last name are no gap
  filled.rows.end = std::min(filled.rows.end, own.rows.lastName() + 1);
  filled.columns.end = std::min(filled.columns.end, own.columns.lastName() + 1);
  // Elements come first in the order, so the values run out just where the free cells begin. With
  // the order 0, 2, 3 and two values, cells 0 and 2 get them, 3 is cleared if FILOUT is 1, and 1
  // stays untouched.
  const std::vector<int> order = filled.order(range.columns, height);
  for (size_t i = 0; i < order.size(); ++i)
    if (i < table.cells.size())
      patch.cells[order[i]] = table.cells[i];
    else if (clear)
      patch.cells[order[i]] = CELL();
  return 0;
}

// Names that are plain numbers are written as numbers, or nobody could look them up.
void settleNumbers(std::vector<CELL>& cells) {
  for (CELL& cell : cells) {
    double number;
    if (cell.kind == CELL::TEXT && !cell.text.empty() && READNUMBER(cell.text, number) &&
        FMTDBL16G(number) == cell.text)
      cell = number;
  }
}

// A cell that has the name of the member already stays as people have written it.
void settleNames(ENGINESTATE& state, WORKBOOK& book, const std::vector<bool>& named, CELLPATCH& patch) {
  if (std::count(named.begin(), named.end(), true) == 0) return;
  std::vector<CELL> old;
  (void)book.read(patch.range, old); // a cell that has no value has no name either
  // The range may give fewer cells than are to be written; blank ones fill up, so that old[i]
  // exists for each.
  old.resize(std::max(old.size(), patch.cells.size()));
  for (size_t i = 0; i < patch.cells.size(); ++i) {
    CELL& cell = patch.cells[i];
    if (cell.kind == CELL::TEXT && named[i % named.size()] && ISNAMECELL(state, old[i], cell))
      cell = CELL::untouched();
  }
}

} // namespace

// Completes the arguments and traces them, on entry from level 4 on. The second trace comes before
// the message is returned, so it also shows arguments that were refused.
FAILURE COMPLETEWORKBOOK(ENGINESTATE& state, LINKCALL& call) {
  if (state.io.TRACELEVEL >= 4)
    for (const std::string& argument : call.arguments)
      WRITELINE(state, state.io.OUTFILE, " ON ENTRY-> " + argument);
  const int message = completeArguments(state, call);
  TRACELINKARGUMENTS(state, 2, "SSARGS", call.arguments);
  return message;
}

// Fills one table for each object, with `next` running on through the range arguments. It relies
// on COMPLETEWORKBOOK having left one range for each object or one for each column. After a
// failure the tables may be partly filled.
FAILURE READWORKBOOK(ENGINESTATE& state, const LINKCALL& call, std::vector<LISTTABLE>& tables) {
  WORKBOOK* book = workbook(state, call.arguments[0], false);
  if (!book) return MSG_FILENOTOPENED;
  size_t next = 1;
  for (const LISTITEM& object : call.objects) {
    LISTTABLE& table = tables.emplace_back();
    table.columns = widthOf(state, object);
    std::vector<std::vector<CELL>> ranges(call.arguments.size() - 1 == call.objects.size() ? 1
                                                                                           : table.columns);
    CELLRANGE range, first;
    NAMEPLACES places;
    for (std::vector<CELL>& cells : ranges) {
      const std::string& name = call.arguments[next++];
      if (int message = findRange(state, *book, name, range))
        return message == MSG_NORANGENAME && object.kind == ITEM_SET ? int{MSG_NOSHEETRANGE} : message;
      // The position of the names is taken from the first range, even when each index has its own.
      if (&cells == &ranges[0]) first = range;
      places.ranges.push_back(name);
      places.addresses.push_back(book->address(range));
      state.errors.MSGBUF = name;
      const bool whole = book->read(range, cells);
      // A set needs all its cells, so it fails at once. For numbers readNumbers first drops the
      // cells that aren't the object's, and only the remaining ones must be usable.
      if (object.kind == ITEM_SET && !whole)
        return failAt(state, *book, range,
                      std::find(cells.begin(), cells.end(), CELL::untouched()) - cells.begin());
    }
    int message = 0;
    places.where = book->sheet(first);
    if (object.kind == ITEM_SET)
      message = readNames(state, std::move(ranges), object.number, std::move(places), first, table);
    else
      message = readNumbers(state, call, object, *book, range, ranges[0]);
    if (message != 0) return message;
    if (object.kind != ITEM_SET) table.cells = std::move(ranges[0]);
    table.rows = int(table.cells.size()) / table.columns;
  }
  return 0;
}

FAILURE WRITEWORKBOOK(ENGINESTATE& state, const LINKCALL& call, const std::vector<LISTTABLE>& tables) {
  WORKBOOK* book = workbook(state, call.arguments[0], true);
  if (!book) return MSG_FILENOTOPENED;
  std::vector<bool> named; // columns with names of members
  for (size_t i = 0; i < tables.size(); ++i)
    named.resize(named.size() + tables[i].columns, !call.objects.empty() && call.objects[i].kind == ITEM_SET);
  // Lists the objects for messages such as a wrong number of ranges; failFor replaces it where a
  // single range is at fault.
  state.errors.ERRTEXT.clear();
  for (const LISTITEM& object : call.objects)
    if (object.kind >= 0) state.errors.ERRTEXT += OBJECTNAME(state, object) + "   ";
  std::vector<PART> parts;
  if (int message = partsOfRanges(state, call, tables, parts)) return message;

  EXPORTSUMMARY summary("OLE");
  summary.text("Workbook", call.arguments[0]);
  summary.count("Ranges Specified", parts.size());
  // All patches are prepared before the one write below, so a range that is missing or too small
  // stops the statement before a cell has changed.
  std::vector<CELLPATCH> patches(parts.size());
  int64_t mismatches = 0, values = 0;
  auto column = named.begin();
  for (size_t i = 0; i < parts.size(); ++i) {
    const std::string& name = call.arguments[i + 1];
    summary.name(name);
    patches[i].name = name;
    if (int message = findRange(state, *book, name, patches[i].range)) return message;
    findCells(state, *book, call, patches[i], parts[i]);
    if (int message = fit(state, parts[i], patches[i])) return message;
    const auto& [table, objects, own] = parts[i];
    // Measured after fit, so a cell that grew to its table is no mismatch, while 4 values in a
    // range of 10 are.
    const size_t extent = own ? size_t(own.rows.end) * own.columns.end : table.cells.size();
    mismatches += sizeOf(patches[i].range) != extent;
    values += table.cells.size() - std::count(table.cells.begin(), table.cells.end(), CELL::untouched());
    // Must come before settleNumbers, because it compares only texts: a name such as 12 that was a
    // number already would be written over what people have there.
    settleNames(state, *book, {column, column + table.columns}, patches[i]);
    settleNumbers(patches[i].cells);
    column += table.columns;
  }
  if (!book->write(patches)) return failFor(state, MSG_WORKBOOKNOTWRITABLE, book->refusal());
  // Places of names are noted only once the write has worked, and only for sets that fill their
  // range from its first cell. A single row of several columns isn't noted.
  for (size_t i = 0; i < parts.size(); ++i)
    for (const LISTITEM& object : parts[i].objects)
      if (const CELLRANGE& range = patches[i].range;
          object.kind == ITEM_SET && !parts[i].own && (range.rows > 1 || range.columns == 1))
        NOTEWRITTENNAMES(state, object.number, book->sheet(range), range.row, range.column);
  summary.count("Ranges Found", parts.size());
  summary.count("Range Size Mismatches", mismatches);
  summary.count("Values Transferred", values);
  summary.write(state);
  return 0;
}

// Saves and drops all open workbooks; with none open it answers true.
bool CLOSEWORKBOOKS(ENGINESTATE& state) {
  if (!state.io.XLXCONTEXT) return true;
  bool saved = true;
  for (auto& [path, book] : state.io.XLXCONTEXT->open) {
    const FILESTAMP before = STAMPOF(path);
    // The save stands before the &&, so that one workbook that fails doesn't keep the others from
    // being saved.
    saved = book.save() && saved;
    WRITTENBYMODEL(state, path, before);
  }
  state.io.XLXCONTEXT.reset();
  return saved;
}
