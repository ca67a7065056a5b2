/*
 * Builds and prints tables of solution values and set members. BUILDLISTTABLE finds the object
 * that a label names, lets LISTBUILDER collect the wanted items with their headings, and has
 * SELECTLISTROWS fill the table, which writeTable then lays out. SETLISTREPORT chooses between
 * this path, for one object or for set after set, and the crossed tables, which WRITEATTRTABLE
 * delivers line by line. A failure is raised where it is found; the bool that comes back only
 * tells the caller to stop.
 */
#include "engine/reports/list_tables.h"

#include <algorithm>
#include <charconv>

#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/datalinks/attribute_table.h"
#include "engine/datalinks/link.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"
#include "engine/messages/errmsh.h"
#include "engine/session/output.h"
#include "engine/session/value_fields.h"

namespace {

// What a report shows of each element.
struct LISTCOLUMN {
  int kind;
  const char* heading;
  // Such a column is left out while the option DUALCO is below 1.
  bool needsDuals = false;
};
// The order matters here and in the two tables below: a short report takes the first FEW entries,
// which are the label and the main value.
constexpr LISTCOLUMN ATTRIBUTECOLUMNS[] = {{ITEM_ATTRLABEL, "VARIABLE"},  {ITEM_ATTR, "PRIMAL"},
                                           {ITEM_ATTR + 1, "DUAL", true}, {ITEM_ATTRLOWER, "LOWER"},
                                           {ITEM_ATTRUPPER, "UPPER"},     {ITEM_ATTRTYPE, "TYPE"},
                                           {ITEM_ATTRCLASS, "CLASS"}};
constexpr LISTCOLUMN SCALARCOLUMNS[] = {
    {ITEM_LABEL, "VARIABLE"}, {ITEM_SCALAR, "PRIMAL"}, {ITEM_SCALAR + 1, "DUAL", true},
    {ITEM_LOWER, "LOWER"},    {ITEM_UPPER, "UPPER"},   {ITEM_TYPE, "TYPE"},
    {ITEM_CLASS, "CLASS"}};
constexpr LISTCOLUMN ROWCOLUMNS[] = {{ITEM_ROWLABEL, "ROW"},
                                     {ITEM_ROW, "SLACK"},
                                     {ITEM_ROW + 1, "DUAL", true},
                                     {ITEM_ROWSENSE, "TYPE"},
                                     {ITEM_ROWCLASS, "CLASS"}};
constexpr int FEW = 2; // columns of the short reports

// The outline shows the parents of a set behind its name.
std::string_view nameIn(std::string_view label) {
  // A( B) becomes A, and a label without a bracket stays whole because substr accepts npos.
  return label.substr(0, label.find('('));
}

// The object with this name and kind; 0: none. Rows without a name are told by their number.
int findObject(const ENGINESTATE& state, std::string_view label, int kind, bool& single) {
  // A label that begins with a digit is read as a row number when a row is wanted; any other is
  // looked up by name, and a name of another kind counts as not found.
  int number = 0;
  label = nameIn(label);
  single = kind == NAME_ROW && !label.empty() && label[0] >= '0' && label[0] <= '9';
  if (!single) return FINDNAMEINDEX(state, label, number) == kind ? number : 0;
  auto [end, error] = std::from_chars(label.data(), label.data() + label.size(), number);
  // The digits have to fill the whole label, so 12A is refused, as is a number too large for an
  // int. With 12 rows, 0 and 13 are refused as well.
  const bool whole = error == std::errc() && end == label.data() + label.size();
  return whole && number >= 1 && number <= state.rows.NUMCON ? number : 0;
}

// Collects what to gather together with the headings of the resulting columns. The headings live
// with the caller and are emptied at construction, so one vector can serve several tables.
class LISTBUILDER {
public:
  LISTBUILDER(ENGINESTATE& state, std::vector<std::string>& headings) : state_(state), headings_(headings) {
    headings_.clear();
  }

  template <std::size_t COUNT>
  void columns(const LISTCOLUMN (&columns)[COUNT], bool all, int number, bool single = false) {
    for (const LISTCOLUMN& column : columns) {
      // Counts the items taken so far, so a short report stops before it reaches the dual values.
      if (!all && items_.size() >= FEW) break;
      if (column.needsDuals && state_.options.DUALCO < 1) continue;
      items_.push_back({column.kind, number, {}, single});
      headings_.push_back(column.heading);
    }
  }

  void members(int set, bool attributes) {
    const SETSTATE& sets = state_.sets;
    // This one item yields a column for every index of the set, so there may be more headings than
    // items.
    items_.push_back({ITEM_SET, set, {}});
    const int dimension = OBJECTRANGELEN(state_, set), start = ints(state_, sets.SETPARSTART)[set];
    // A set without parents has an empty range in SETPARSTART and is headed by its own name. For
    // any other set each column bears the name of a primitive parent.
    const bool primitive = ints(state_, sets.SETPARSTART)[set + 1] == start;
    for (int k = 0; k < dimension; ++k)
      headings_.push_back(
          GETNAME(state_, sets.SETNAMES, primitive ? set : ints(state_, sets.PRIMPARENTS)[start + k]));
    auto attribute = ints(state_, sets.SETATTRSTART);
    // The attributes of a set lie next to each other, from its own start up to that of the next
    // set.
    for (int a = attribute[set]; attributes && a < attribute[set + 1]; ++a) {
      items_.push_back({ITEM_ATTR, a, {}});
      headings_.push_back(GETNAME(state_, sets.ATTRNAMES, a));
    }
  }

  [[nodiscard]] int gather(LISTTABLE& table) { return SELECTLISTROWS(state_, items_, table); }

private:
  ENGINESTATE& state_;
  std::vector<std::string>& headings_;
  std::vector<LISTITEM> items_;
};

// Returning false lets a caller raise the message and give up in one statement.
bool fail(ENGINESTATE& state, int message) {
  ERRMSH(state, message);
  return false;
}

bool unknown(ENGINESTATE& state, std::string_view label) {
  // The name has to be in ERRTEXT before the message is raised.
  state.errors.ERRTEXT = nameIn(label);
  return fail(state, MSG_UNKNOWNVARIABLE);
}

// Behind numbers is room for an exponent. Where none has one, it goes; else words and the heading keep it,
// too.
void alignExponents(const LISTTABLE& table, int column, std::vector<std::string>& cells) {
  // A number that ends in four blanks has no exponent. If that holds for all, the blanks are cut
  // off; if not, the words and the heading get four blanks so that they end in line with the
  // digits.
  const std::string room(4, ' ');
  auto isNumber = [&](int row) {
    const CELL& cell = table.at(row, column);
    // Limits are numbers by kind but are written as words, so they have no such room behind them.
    return cell.kind == CELL::NUMBER && !LIMITWORD(cell);
  };
  bool none = true;
  // The cell of row r is r + 1, as the heading is cell 0. A column without any number keeps none
  // true and is left as it is.
  for (int r = 0; r < table.rows; ++r) none = none && (!isNumber(r) || cells[r + 1].ends_with(room));
  if (!none) cells[0] += room;
  for (int r = 0; r < table.rows; ++r) {
    std::string& cell = cells[r + 1];
    if (none && isNumber(r)) cell.resize(cell.size() - room.size());
    if (!none && !isNumber(r)) cell += room;
  }
}

// Text columns begin under their heading, numbers end there.
void writeTable(ENGINESTATE& state, const LISTTABLE& table, const std::vector<std::string>& headings) {
  // A column's width is known only when all its cells are, so the lines grow column by column and
  // are written at the end.
  std::vector<std::string> lines(table.rows + 1);
  for (int c = 0; c < table.columns; ++c) {
    // The first row decides for the whole column; a table without rows treats its headings like
    // those of numbers.
    bool isText = table.rows > 0 && table.at(0, c).kind == CELL::TEXT;
    std::vector<std::string> cells = {headings[c]};
    for (int r = 0; r < table.rows; ++r) {
      const CELL& cell = table.at(r, c);
      const char* word = LIMITWORD(cell);
      std::string text = word                        ? word
                         : cell.kind == CELL::NUMBER ? SOLUTIONCELL(state, cell.number)
                                                     : cell.text;
      // A text of blanks alone becomes empty, since npos erases all of it.
      if (!isText) text.erase(0, text.find_first_not_of(' ')); // no wider than it has to be
      cells.push_back(std::move(text));
    }
    if (!isText) alignExponents(table, c, cells);
    // Covers the heading too: under PRIMAL, a cell 12.5 gets a gap of two blanks in front.
    std::size_t width = 0;
    for (const std::string& cell : cells) width = std::max(width, cell.size());
    for (std::size_t i = 0; i < cells.size(); ++i) {
      const std::string gap(width - cells[i].size(), ' ');
      lines[i] += "  " + (isText ? cells[i] + gap : gap + cells[i]);
    }
  }
  for (const std::string& line : lines) WRITELINE(state, state.io.DIVERTFILE, line);
  WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
}

// An attribute, or with place 0 the members of the set, as a table whose last index runs across.
[[nodiscard]] bool writeCrossed(ENGINESTATE& state, int set, int place) {
  const int dimension = OBJECTRANGELEN(state, set);
  std::vector<int> order(dimension);
  // The indices in their natural order, counted from 1.
  for (int k = 0; k < dimension; ++k) order[k] = k + 1;
  const int message =
      WRITEATTRTABLE(state, set, place, order, dimension > 1, false,
                     [&](const std::string& line) { WRITELINE(state, state.io.DIVERTFILE, line); });
  if (message != 0) return fail(state, message);
  WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
  return true;
}

void writeHeading(ENGINESTATE& state, const std::string& name) {
  WRITELINE(state, state.io.DIVERTFILE, "  " + name);
}

void writeSetTable(ENGINESTATE& state, int set) {
  auto attributes = ints(state, state.sets.SETATTRSTART);
  const int first = attributes[set], count = attributes[set + 1] - first;
  // A set without attributes gets a single pass with place 0, for its members. One with three
  // attributes gets places 1 to 3, and place 1 is the attribute at first.
  for (int place = count == 0 ? 0 : 1; place <= count; ++place) {
    writeHeading(state, place == 0 ? GETNAME(state, state.sets.SETNAMES, set)
                                   : GETNAME(state, state.sets.ATTRNAMES, first + place - 1));
    // The message is out already, and the set's remaining attributes are left out.
    if (!writeCrossed(state, set, place)) return;
  }
}

} // namespace

bool BUILDLISTTABLE(ENGINESTATE& state, int report, std::string_view label, LISTTABLE& table,
                    std::vector<std::string>& headings) {
  // Callers hand in the same table again for the next set, so what the last one left has to go.
  table = {};
  LISTBUILDER list(state, headings);
  bool single = false;
  int number = 0;
  // Sets number and single as well as answering, so it has to run before the list is built from
  // them.
  auto find = [&](int kind) { return (number = findObject(state, label, kind, single)) != 0; };
  bool known = true;
  switch (report) {
  case REPORT_SET:
  case REPORT_SETATTRIBUTES:
    if ((known = find(NAME_SET))) list.members(number, report == REPORT_SETATTRIBUTES);
    break;
  case REPORT_ATTRIBUTE:
  case REPORT_ATTRIBUTEALL:
    if ((known = find(NAME_ATTR))) list.columns(ATTRIBUTECOLUMNS, report == REPORT_ATTRIBUTEALL, number);
    break;
  case REPORT_ROW:
  case REPORT_ROWALL:
    if ((known = find(NAME_ROW))) list.columns(ROWCOLUMNS, report == REPORT_ROWALL, number, single);
    break;
  case REPORT_SCALAR:
  case REPORT_SCALARALL:
    if ((known = find(NAME_SCALAR))) list.columns(SCALARCOLUMNS, report == REPORT_SCALARALL, number);
    break;
  case REPORT_ROWS:
  // The number 0 asks for all rows, and the label isn't looked up.
  case REPORT_ROWSALL: list.columns(ROWCOLUMNS, report == REPORT_ROWSALL, 0); break;
  case REPORT_SCALARS:
  case REPORT_SCALARSALL: list.columns(SCALARCOLUMNS, report == REPORT_SCALARSALL, 0); break;
  default: known = false;
  }
  if (!known) return unknown(state, label);
  // Members and attributes of a set can be listed without a solution. This stands behind the
  // search for the name, so an unknown name is reported first.
  if (!state.solution.SOLVALID && report != REPORT_SET && report != REPORT_SETATTRIBUTES)
    return fail(state, MSG_NOTSOLVED);
  if (const FAILURE failure = LISTMESSAGE(list.gather(table))) return fail(state, failure);
  // Cells that hold the mark for no value are emptied, so that the mark isn't written as a number.
  for (CELL& cell : table.cells)
    if (cell.kind == CELL::NUMBER && cell.number == VARUNSET) cell = {}; // not solved yet
  return true;
}

void SETLISTREPORT(ENGINESTATE& state, int report, std::string_view label) {
  bool single = false;
  LISTTABLE table;
  std::vector<std::string> headings;
  // Written ahead of every check, so it appears even when the label turns out to be unknown.
  WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
  if (report == REPORT_ATTRIBUTETABLE) {
    const int attribute = findObject(state, label, NAME_ATTR, single);
    if (attribute == 0) return (void)unknown(state, label);
    // The place counts from 1 within the set: attribute 7 of a set whose attributes start at 5 has
    // place 3.
    const int set = ints(state, state.sets.ATTRSET)[attribute];
    writeHeading(state, GETNAME(state, state.sets.ATTRNAMES, attribute));
    (void)writeCrossed(state, set,
                       attribute - ints(state, state.sets.SETATTRSTART)[set] + 1); // tells by itself
    return;
  }
  // An empty label asks for the tables of all sets.
  const bool all = report == REPORT_ALLSETS || report == REPORT_ALLSETATTRIBUTES ||
                   (report == REPORT_SETTABLE && label.empty());
  // Stays 0 when all sets are wanted too, so the next line has to test all before it takes 0 for
  // an unknown name.
  const int one = report == REPORT_SETTABLE && !all ? findObject(state, label, NAME_SET, single) : 0;
  if (report == REPORT_SETTABLE && !all && one == 0) return (void)unknown(state, label);
  // What remains here concerns one object, or all rows or scalars in one table; the loop below is
  // for sets alone.
  if (!all && report != REPORT_SETTABLE) {
    if (BUILDLISTTABLE(state, report, label, table, headings)) writeTable(state, table, headings);
    return;
  }
  for (int set = 1; set <= state.sets.NSETS; ++set) {
    // With a single set wanted, the loop passes over all others.
    if (one != 0 && set != one) continue;
    if (report == REPORT_SETTABLE) {
      writeSetTable(state, set);
      continue;
    }
    const std::string name = GETNAME(state, state.sets.SETNAMES, set);
    const int kind = report == REPORT_ALLSETS ? REPORT_SET : REPORT_SETATTRIBUTES;
    // A set that fails raises its message and is left out, and the loop goes on with the next.
    if (BUILDLISTTABLE(state, kind, name, table, headings)) writeTable(state, table, headings);
  }
}
