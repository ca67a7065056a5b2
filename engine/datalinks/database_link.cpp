// @ODBC: columns of tables in databases.
#include "engine/datalinks/database_link.h"
#include "engine/core/option_state.h"

#include <algorithm>
#include <cmath>

#include "engine/core/name_tables.h"
#include "engine/datalinks/export_summary.h"
#include "engine/datalinks/link.h"
#include "engine/datalinks/member_rows.h"
#include "engine/datalinks/outside_cells.h"
#include "engine/executors/set_members.h"
#include "engine/messages/numbers.h"
#include "engine/session/output.h"
#include "engine/session/title.h"

namespace {

// Keeps the text in ERRTEXT and hands back MSG_DATABASE, so that a caller can report and return in
// one statement.
FAILURE failWith(ENGINESTATE& state, const std::string& text) {
  state.errors.ERRTEXT = text;
  return MSG_DATABASE;
}

// The names of an object's columns: its own, or those of the sets that a derived set is built over.
std::vector<std::string> columnNames(const ENGINESTATE& state, const LISTITEM& object) {
  const SETSTATE& sets = state.sets;
  std::vector<std::string> names;
  // The parents of set s lie in PRIMPARENTS from SETPARSTART[s] up to, but not including,
  // SETPARSTART[s + 1]: starts of 4 and 6 give entries 4 and 5, and so two columns.
  if (object.kind == ITEM_SET)
    for (int i = ints(state, sets.SETPARSTART)[object.number];
         i < ints(state, sets.SETPARSTART)[object.number + 1]; ++i)
      names.push_back(GETNAME(state, sets.SETNAMES, ints(state, sets.PRIMPARENTS)[i]));
  // Anything but a set, and a set without parents, has one column of its own name. The answer is
  // thus never empty, and its size serves elsewhere as the number of columns of the object.
  if (names.empty()) names.push_back(OBJECTNAME(state, object));
  return names;
}

// The set that an object belongs to, 0 for none.
int setOf(const ENGINESTATE& state, const LISTITEM& object) {
  if (object.kind == ITEM_SET) return object.number;
  // The integer division compares blocks of four kinds: a kind in the block of ITEM_ATTR has its
  // set looked up, and other kinds answer 0.
  return object.kind / 4 == ITEM_ATTR / 4 ? ints(state, state.sets.ATTRSET)[object.number] : 0;
}

// A table left out bears the name of the first set among the objects, else of the first attribute's set.
std::string tableName(const ENGINESTATE& state, const std::vector<LISTITEM>& objects) {
  // The first pass takes sets only, the second any object that has a set. An attribute over A
  // listed before the set B therefore still gives B.
  for (bool sets : {true, false})
    for (const LISTITEM& object : objects)
      if (int set = setOf(state, object); set > 0 && (object.kind == ITEM_SET || !sets))
        return GETNAME(state, state.sets.SETNAMES, set);
  return "";
}

// Columns of one table have one length; what is known of it is compared before a long solve.
bool sameLengths(ENGINESTATE& state, const std::vector<LISTITEM>& objects) {
  // Gathers the names as they are compared, since the message shows them: with lengths 3, 3 and 4
  // it lists all three objects.
  std::string names;
  int rows = 0;
  for (const LISTITEM& object : objects) {
    const int set = setOf(state, object);
    // Kinds below ITEM_ATTR count as one row. A 0 means that the length is not known yet, and such
    // an object is passed over.
    const int length = set > 0                   ? ints(state, state.sets.SETMEMBERCOUNT)[set]
                       : object.kind < ITEM_ATTR ? 1
                                                 : 0; // of rows
    if (length < 1) continue;
    names += (names.empty() ? "" : "   ") + OBJECTNAME(state, object);
    if (rows > 0 && length != rows) return state.errors.ERRTEXT = names, false;
    rows = length;
  }
  return true;
}

// The arguments are the data source, the table and then a column each. They are completed in
// place, so a failure may leave some of them filled in already.
FAILURE completeArguments(ENGINESTATE& state, LINKCALL& call) {
  std::vector<std::string>& arguments = call.arguments;
  const bool bare = call.objects.empty() || call.objects[0].kind < 0; // results and @STATUS() have no names
  std::vector<std::string> columns;
  if (!bare)
    for (const LISTITEM& object : call.objects)
      for (std::string& name : columnNames(state, object)) columns.push_back(std::move(name));
  // Without names each column must be given, at least one. Otherwise the columns are left out
  // altogether or given in full: a set over two parents and an attribute make three columns, so up
  // to 2 arguments or exactly 5 will do.
  const bool fits =
      bare ? arguments.size() > 2 : arguments.size() < 3 || arguments.size() == columns.size() + 2;
  if (!fits) return MSG_ODBCARGUMENTS;
  if (call.output && !call.calc && !bare && !sameLengths(state, call.objects)) return MSG_OUTPUTLENGTHS;
  // New places are empty strings. This has to come before the first two arguments are looked at,
  // as the statement may have given none at all.
  if (!bare) arguments.resize(columns.size() + 2);
  if (arguments[0].empty()) arguments[0] = GETTITLE(state);
  if (arguments[1].empty() && !bare) arguments[1] = tableName(state, call.objects);
  // The title may be empty, and there may be no set to name the table, so both are checked again
  // after the defaults.
  if (arguments[0].empty() || arguments[1].empty()) return MSG_ODBCARGUMENTS;
  for (size_t i = 2; i < arguments.size(); ++i) {
    if (!arguments[i].empty()) continue;
    if (bare) return MSG_DEFAULTCOLUMNS;
    // Two places are taken by source and table, so arguments[2] gets columns[0].
    arguments[i] = columns[i - 2];
    // Such as both columns of a set over pairs: one name cannot stand for two of them.
    if (std::find(&arguments[2], &arguments[i], arguments[i]) != &arguments[i]) return MSG_ODBCARGUMENTS;
  }
  return 0;
}

// A text column may hold numbers, too.
[[nodiscard]] bool takeNumber(CELL& cell) {
  // Text is read without the blanks around it, so " 12 " becomes 12. On failure the cell keeps its
  // text, which failAt quotes.
  if (cell.kind == CELL::TEXT) {
    std::string_view text = cell.text;
    // For text of blanks only the search gives npos; std::min turns that into the size, as substr
    // would throw beyond it.
    text = text.substr(std::min(text.find_first_not_of(' '), text.size()));
    text = text.substr(0, text.find_last_not_of(' ') + 1);
    double number;
    if (text.empty() || !READNUMBER(text, number)) return false;
    cell = number;
  }
  // An empty field is refused rather than taken as 0, and so is a NaN, which clamping would let
  // through.
  if (cell.kind == CELL::EMPTY || std::isnan(cell.number)) return false;
  cell.number = std::clamp(cell.number, -ENGINEINF, ENGINEINF);
  return true;
}

// Names the table among those of all data sources.
std::string tableOf(const LINKCALL& call) {
  return call.arguments[0] + "." + call.arguments[1];
}

// The rows of the objects' elements, where they aren't the first ones.
struct ELEMENTROWS {
  // Rows count from 0, and rows[i] belongs to row i of the object's values.
  std::vector<int> rows, others = {}; // these belong to names of no element
  int height = 0;                     // of all names, with what has none between them

  // A height of 0 stands for places that are not known; the values then simply start at the first
  // row.
  explicit operator bool() const { return height > 0; }
};
ELEMENTROWS rowsOf(const ENGINESTATE& state, const LINKCALL& call, bool written) {
  if (state.sets.SETPLACES.empty()) return {};
  // The first object whose set has usable places in this table decides for all columns.
  for (const LISTITEM& object : call.objects) {
    const auto [sets, members] =
        FINDELEMENTSETS(state, object, call.objects, {tableOf(call)}, written ? INWRITTENLIST : INLIST);
    auto single = [&](int set) { return ints(state, state.sets.SETMEMBERCOUNT)[set] == 1; };
    // Further sets may have only one member each, so that the rows follow the members of the first
    // set alone.
    if (sets.empty() || !std::all_of(sets.begin() + 1, sets.end(), single)) continue;
    const NAMEPLACES* names = PLACESOFSET(state, sets[0], tableOf(call));
    // An object without places in this table, or with plain ones and no choice of members, has
    // nothing to add, and the next one is tried.
    if (!names || (members.empty() && names->plain)) continue;
    if (members.empty()) return {names->rows, {}, names->height};
    // Members count from 1 and rows from 0. With names in rows 0, 2 and 3 and the members 3 and 1,
    // `chosen` becomes 3, 0 and the row left for `others` is 2; the -1 marks what has been taken.
    std::vector<int> rows = names->rows, chosen;
    for (int member : members) {
      if (member > int(names->rows.size())) return {}; // it has come later
      chosen.push_back(names->rows[member - 1]);
      rows[member - 1] = -1;
    }
    std::erase(rows, -1);
    return {std::move(chosen), std::move(rows), names->height};
  }
  return {};
}

// Row and column count from 0 here. The message counts rows from 1, so row 4 is told as 5, and the
// column's name is found behind source and table.
FAILURE failAt(ENGINESTATE& state, const LINKCALL& call, size_t row, size_t column, const CELL& cell) {
  const bool blank = ISBLANKCELL(cell);
  return failWith(state, "Column " + call.arguments[column + 2] + " of table " + call.arguments[1] +
                             (blank ? " has an empty field" : " has no number, but " + cell.text) +
                             " in row " + std::to_string(row + 1));
}

// Turns the fields into names and numbers, and drops rows without a name.
FAILURE takeMembers(ENGINESTATE& state, const LINKCALL& call, const std::vector<bool>& named,
                    std::vector<CELL>& cells) {
  const size_t width = named.size();
  const int height = int(cells.size() / width);
  std::vector<int> rows;
  for (size_t first = 0; first < cells.size(); first += width) {
    // One filled name makes a row that of a member. If another of its names is blank, that is a
    // failure below and not a reason to drop the row.
    bool member = false;
    for (size_t column = 0; column < width; ++column)
      member = member || (named[column] && !ISBLANKCELL(cells[first + column]));
    if (!member) continue;
    // Rows kept are moved up within the same vector. With a width of 2 and the second row dropped,
    // the third goes from cells 4 and 5 to 2 and 3.
    const size_t place = rows.size() * width;
    rows.push_back(int(first / width));
    for (size_t column = 0; column < width; ++column) {
      CELL& cell = cells[first + column];
      if (named[column] && ISBLANKCELL(cell)) return MSG_BLANKMEMBER;
      if (named[column])
        if (const FAILURE failure = TAKENAMECELL(state, cell)) return failure;
      if (!named[column] && !takeNumber(cell)) return failAt(state, call, rows.back(), column, cell);
      // As long as no row has been dropped, both places are the same, and a cell must not be moved
      // onto itself.
      if (place < first) cells[place + column] = std::move(cell);
    }
  }
  cells.resize(rows.size() * width);
  NAMEPLACES places;
  places.where = tableOf(call);
  // These are the rows before any were dropped, and the height counts the dropped ones too. rowsOf
  // looks them up when numbers of the same table are read or written later.
  places.rows = std::move(rows);
  places.height = height;
  for (const LISTITEM& object : call.objects)
    if (object.kind == ITEM_SET) NOTEMEMBERROWS(state, object.number, places);
  return 0;
}

// Whether a table has values just where the model would write those of its elements.
bool holdsWritten(const ELEMENTROWS& elements, size_t width, const std::vector<CELL>& cells) {
  // Fields behind the end of the table count as blank. A row must be filled throughout or blank
  // throughout; one filled in part fits neither question.
  auto has = [&](int row, bool value) {
    for (size_t at = row * width; at < (row + 1) * width; ++at)
      if ((at < cells.size() && !ISBLANKCELL(cells[at])) != value) return false;
    return true;
  };
  return elements && std::ranges::all_of(elements.rows, [&](int row) { return has(row, true); }) &&
         std::ranges::all_of(elements.others, [&](int row) { return has(row, false); });
}

// The same for numbers alone. Rows of members may not be empty, but those behind them.
FAILURE takeNumbers(ENGINESTATE& state, const LINKCALL& call, size_t width, std::vector<CELL>& cells) {
  // Places of names that were read come first. Those of written names are tried only when there
  // are none, and used only if the table is filled in just that pattern.
  ELEMENTROWS elements = rowsOf(state, call, false);
  if (ELEMENTROWS written = elements ? ELEMENTROWS() : rowsOf(state, call, true);
      holdsWritten(written, width, cells))
    elements = std::move(written);
  const size_t members = elements.rows.size();
  std::vector<size_t> rows; // of the members, then those behind all names
  if (elements) {
    rows.assign(elements.rows.begin(), elements.rows.end());
    // With members in rows 0 and 2, a height of 4 and six rows in the table, the rows taken are 0,
    // 2, 4 and 5.
    for (size_t row = elements.height; row < cells.size() / width; ++row) rows.push_back(row);
    std::vector<CELL> kept;
    for (size_t row : rows)
      for (size_t at = row * width; at < (row + 1) * width; ++at)
        kept.push_back(at < cells.size() ? std::move(cells[at]) : CELL());
    cells = std::move(kept);
  }
  // Blank rows at the end are dropped, but not those of members, so that a member without a value
  // is reported below. Without known places `members` is 0, and every blank row at the end goes.
  while (cells.size() > members * width && std::all_of(cells.end() - width, cells.end(), ISBLANKCELL))
    cells.resize(cells.size() - width);
  // The cells have been rearranged by now, so `rows` leads back to the row in the table that the
  // message has to name.
  for (size_t at = 0; at < cells.size(); ++at)
    if (!takeNumber(cells[at]))
      return failAt(state, call, elements ? rows[at / width] : at / width, at % width, cells[at]);
  return 0;
}

// Moves rows to the places that their members have. What stands in between stays; of other members it is
// emptied where that is wanted.
LISTTABLE besideNames(const LISTTABLE& table, const ELEMENTROWS& elements, bool clear) {
  // Without places, or when there is not one for each row, the table stays as it is and starts at
  // the first row.
  if (elements.rows.empty() || elements.rows.size() != size_t(table.rows)) return table;
  // The table only needs to reach the last row that is filled or emptied. Rows 0 and 3 with 1 to
  // be cleared make four rows: values, empty, untouched, values.
  int last = *std::max_element(elements.rows.begin(), elements.rows.end());
  if (clear)
    for (int row : elements.others) last = std::max(last, row);
  LISTTABLE wide = {last + 1, table.columns, {}};
  // Untouched cells differ from the empty ones set below: they stand for fields that keep what
  // they hold.
  wide.cells.resize(size_t(wide.rows) * wide.columns, CELL::untouched());
  auto rowAt = [&](int row) { return wide.cells.begin() + ptrdiff_t(row) * wide.columns; };
  for (int row = 0; row < table.rows; ++row)
    std::copy_n(&table.cells[size_t(row) * table.columns], table.columns, rowAt(elements.rows[row]));
  if (clear)
    for (int row : elements.others) std::fill_n(rowAt(row), table.columns, CELL());
  return wide;
}

// Fields that have the name of their member already keep it as it is spelled there.
[[nodiscard]] bool keepSpelling(ENGINESTATE& state, const LINKCALL& call, DATABASE& database,
                                LISTTABLE& table) {
  // False means that a column could not be read; the caller then takes the reason from the
  // database.
  std::vector<CELL> old;
  size_t column = 0;
  for (const LISTITEM& object : call.objects)
    for (size_t last = column + columnNames(state, object).size(); column < last; ++column) {
      // Columns of numbers are not read, but the loop still counts them, so that `column` keeps
      // matching the arguments.
      if (object.kind != ITEM_SET) continue;
      if (!database.read(call.arguments[1], {call.arguments[column + 2]}, old)) return false;
      // Old and new names are compared row by row, so the table must have its final rows by now.
      // The shorter of the two ends the comparison.
      for (size_t row = 0, at = column; at < table.cells.size() && row < old.size();
           ++row, at += table.columns)
        if (ISNAMECELL(state, old[row], table.cells[at])) table.cells[at] = old[row];
    }
  return true;
}

void traceExport(ENGINESTATE& state, const LINKCALL& call) {
  if (state.io.TRACELEVEL < 5) return;
  auto line = [&](const auto&... pieces) { WRITELINE(state, state.io.OUTFILE, RUNTOGETHER(pieces...)); };
  const std::string &source = call.arguments[0], &table = call.arguments[1];
  std::string objects, columns;
  for (const LISTITEM& object : call.objects) objects += " " + OBJECTNAME(state, object);
  for (size_t i = 2; i < call.arguments.size(); ++i) columns += " " + call.arguments[i];
  line("ENTER ODBCEXP, NPAIRS=", int(call.arguments.size()) - 2);
  line("KODBC=", source);
  // A std::string has a null character behind its last one, so this reads within bounds and prints
  // 0.
  line("ICHAR(KODBC(LENODBC+1)):", int{source.c_str()[source.size()]});
  line("KTABLE=", table);
  line("ICHAR(KTABLE(LENTAB+1)):", int{table.c_str()[table.size()]});
  line("KATTR=", objects);
  line("KCOL=", columns);
}

} // namespace

bool OPENDBLINK(ENGINESTATE& state, const std::string& source) {
  auto& link = state.io.HDBLINK;
  // The names are compared exactly; another spelling of the same source opens it anew.
  if (link && link->source == source) return true;
  // The former link is given up before the new source is tried, so a failure leaves none open.
  link = std::make_shared<DATABASELINK>();
  if (link->database.open(source, state.io.DBUID, state.io.DBPWD)) {
    // Set only after success, so that the comparison above cannot match a link that never opened.
    link->source = source;
    return true;
  }
  // The reason belongs to the link and has to be copied before the link is dropped.
  state.errors.ERRTEXT = "Data source " + source + ": " + link->database.error();
  CLOSEDBLINK(state);
  return false;
}

void CLOSEDBLINK(ENGINESTATE& state) {
  state.io.HDBLINK.reset();
}

FAILURE COMPLETEDATABASE(ENGINESTATE& state, LINKCALL& call) {
  const int message = completeArguments(state, call);
  // Traced after a failure, too, with whatever has been filled in by then.
  TRACELINKARGUMENTS(state, 4, call.output ? "ODBCARG3" : "ODBCARGS", call.arguments);
  return message;
}

FAILURE READDATABASE(ENGINESTATE& state, const LINKCALL& call, std::vector<LISTTABLE>& tables) {
  const std::string& name = call.arguments[1];
  // Needs at least the source and the table among the arguments, which COMPLETEDATABASE sees to.
  const std::vector<std::string> columns(call.arguments.begin() + 2, call.arguments.end());
  if (!OPENDBLINK(state, call.arguments[0])) return MSG_DATABASE;
  DATABASE& database = state.io.HDBLINK->database;
  LISTTABLE& table = tables.emplace_back();
  if (!database.read(name, columns, table.cells)) return failWith(state, database.error());

  // One flag for each column, true where it holds names: a set over two parents followed by an
  // attribute gives true, true, false.
  std::vector<bool> named;
  for (const LISTITEM& object : call.objects)
    named.resize(named.size() + columnNames(state, object).size(), object.kind == ITEM_SET);
  // With names in the table, they decide which rows count; numbers alone are matched to rows by
  // the places noted earlier.
  const bool members = std::count(named.begin(), named.end(), true) > 0;
  if (int message = members ? takeMembers(state, call, named, table.cells)
                            : takeNumbers(state, call, named.size(), table.cells))
    return message;
  table.columns = int(named.size());
  table.rows = int(table.cells.size() / named.size());
  // In CALC the number of cells must match exactly. The message gets rows, not cells: 12 entries
  // in 2 columns are 6 expected rows.
  if (call.calc && call.entries != int(table.cells.size())) {
    state.errors.ERRTEXT = OBJECTNAME(state, call.objects[0]);
    state.errors.ERRARG[2] = table.rows;
    state.errors.ERRARG[3] = call.entries / table.columns;
    return MSG_OBJECTVALUECOUNT;
  }
  return 0;
}

FAILURE WRITEDATABASE(ENGINESTATE& state, const LINKCALL& call, const std::vector<LISTTABLE>& tables) {
  traceExport(state, call);
  const std::string &source = call.arguments[0], &name = call.arguments[1];
  const std::vector<std::string> columns(call.arguments.begin() + 2, call.arguments.end());
  const bool clear = state.options.FILOUT == 1;
  // The rows are moved first, because keepSpelling compares each of them with the same row of the
  // database.
  LISTTABLE table = besideNames(tables[0], rowsOf(state, call, true), clear);
  if (!OPENDBLINK(state, source)) return MSG_DATABASE;
  DATABASE& database = state.io.HDBLINK->database;
  if (!keepSpelling(state, call, database, table)) return failWith(state, database.error());
  int64_t rows = 0;
  if (!database.write(name, columns, table.cells, clear, rows)) return failWith(state, database.error());
  // Fewer rows written than asked for means that the table is too short. This returns before the
  // names are noted and the report is printed.
  if (rows < table.rows) {
    state.errors.ERRTEXT = name;
    state.errors.ERRARG[1] = int(rows);
    state.errors.ERRARG[2] = table.rows;
    return MSG_SMALLTABLE;
  }
  // Noted for rowsOf, so that numbers read from this table later can be matched to the rows of
  // these names.
  for (const LISTITEM& object : call.objects)
    if (object.kind == ITEM_SET) NOTEWRITTENNAMES(state, object.number, tableOf(call), 0, 0);
  EXPORTSUMMARY summary("ODBC");
  summary.text("ODBC Data Source", source);
  summary.text("Data Table Name", name);
  summary.count("Columns Specified", columns.size());
  for (const std::string& column : columns) summary.name(column);
  // The count of the model's own rows, without the gaps that besideNames may have put between
  // them.
  summary.count("TALMO Column Length", tables[0].rows);
  summary.count("Database Column Length", rows);
  summary.write(state);
  return 0;
}
