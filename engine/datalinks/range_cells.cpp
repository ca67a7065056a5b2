/*
 * Finds the cells of a workbook's range that an object's elements belong in. FINDRANGECELLS asks
 * FINDELEMENTSETS for the sets and describes rows and columns each by a RANGELINE: places of
 * elements, places of other names, and where the names end. RANGECELLS::order then turns both
 * lines into cell numbers, counted row by row from 0.
 */
#include "engine/datalinks/range_cells.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "engine/datalinks/member_rows.h"

namespace {

RANGELINE oneByOne(int count) {
  RANGELINE line = {std::vector<int>(count), count};
  std::iota(line.places.begin(), line.places.end(), 0);
  return line;
}

int lastOf(const std::vector<int>& places) {
  return *std::max_element(places.begin(), places.end());
}

// In a range that begins with the names of a set; all members, or some.
RANGELINE beside(const ENGINESTATE& state, int set, const std::vector<int>& members,
                 const ELEMENTPLACE& place) {
  // Plain names with all members need no line of their own: one by one comes to the same.
  const NAMEPLACES* names = PLACESOFSET(state, set, place.where);
  if (!names || (names->plain && members.empty())) return {};
  if (!BEGINSWITHNAMES(place, *names, members.empty())) return {};
  const int before = place.first - names->first;
  RANGELINE line = {{}, names->height - before};
  std::vector<bool> chosen(names->rows.size());
  for (int member : members) {
    // The set has grown since its names were noted, so this member has no place.
    if (member > int(chosen.size())) return {}; // it has come later
    chosen[member - 1] = true;
    // In the order of the members, not of the rows. With names at rows 0, 2, 5 and a range that
    // begins with them, member 2 gets place 2, and 0 and 5 become `others`.
    line.places.push_back(names->rows[member - 1] - before);
  }
  for (size_t i = 0; i < chosen.size(); ++i)
    if (!chosen[i]) (members.empty() ? line.places : line.others).push_back(names->rows[i] - before);
  return line;
}

enum PLACEKIND : char { GAP, SPARE, TAKEN };

// What the first places of a line are: beside a gap, beside a name or behind them all, or those of elements.
std::vector<PLACEKIND> kindsOf(const RANGELINE& line, int count) {
  // Later steps override earlier ones: places 0 and 2 with an end of 4 make 5 kinds TAKEN, GAP,
  // TAKEN, GAP, SPARE.
  std::vector<PLACEKIND> kinds(count, GAP);
  std::fill(kinds.begin() + std::min(line.end, count), kinds.end(), SPARE);
  auto set = [&](const std::vector<int>& places, PLACEKIND kind) {
    for (int place : places)
      if (place < count) kinds[place] = kind;
  };
  set(line.others, SPARE);
  set(line.places, TAKEN);
  return kinds;
}

} // namespace

// Needs at least one place.
int RANGELINE::last() const {
  return lastOf(places);
}

int RANGELINE::lastName() const {
  return others.empty() ? last() : std::max(last(), lastOf(others));
}

// The elements' cells come first, in the elements' order, then those that are left over beside
// names or behind them. Cells in a gap are left out.
std::vector<int> RANGECELLS::order(int width, int height) const {
  std::vector<int> cells;
  // A column beyond the width would count as a cell of the next row: with a width of 3, row 1 and
  // column 4 give 7, which is row 2, column 1. HUGECOUNT marks it instead.
  for (int row : rows.places)
    for (int column : columns.places) cells.push_back(column < width ? row * width + column : HUGECOUNT);
  if (!some.empty()) {
    std::vector<int> taken;
    // Numbers of combinations begin at 1 and must differ, as each cell is taken once. Cells 0 to 5
    // with numbers 5 and 2 become 4, 1, 0, 2, 3, 5.
    for (int number : some) taken.push_back(std::exchange(cells[number - 1], -1));
    std::erase(cells, -1);
    cells.insert(cells.begin(), taken.begin(), taken.end());
  }
  const std::vector<PLACEKIND> down = kindsOf(rows, height), across = kindsOf(columns, width);
  for (int row = 0; row < height; ++row)
    for (int column = 0; column < width; ++column)
      if (down[row] != GAP && across[column] != GAP && (down[row] == SPARE || across[column] == SPARE))
        cells.push_back(row * width + column);
  return cells;
}

RANGECELLS FINDRANGECELLS(const ENGINESTATE& state, const LISTITEM& object,
                          const std::vector<LISTITEM>& objects, const std::string& sheet,
                          const CELLRANGE& range, int width, bool written) {
  const bool list = range.columns == width || range.rows == 1;
  const ELEMENTLAYOUT layout = written ? (list ? INWRITTENLIST : INWRITTENTABLE) : (list ? INLIST : INTABLE);
  const ELEMENTPLACE inRows = {sheet, false, range.row, range.rows, range.column};
  const ELEMENTPLACE inColumns = {sheet, true, range.column, range.columns, range.row};
  const auto [sets, members] =
      FINDELEMENTSETS(state, object, objects, range.columns == width ? inRows : inColumns, layout);
  if (sets.empty()) return {};
  // With several sets the numbers are of combinations, not of one set's members, and go into the
  // result for order() to use.
  const std::vector<int> some = sets.size() == 1 ? members : std::vector<int>();
  auto rowsOf = [&](int set) { return beside(state, set, some, inRows); };
  auto columnsOf = [&](int set) { return beside(state, set, some, inColumns); };
  if (sets.size() == 1) {
    if (range.columns == width)
      if (RANGELINE rows = rowsOf(sets[0])) return {rows, oneByOne(width)};
    return {oneByOne(1), width == 1 ? columnsOf(sets[0]) : RANGELINE()};
  }

  // A table: the members of the last set go across.
  auto count = [&](int set) { return ints(state, state.sets.SETMEMBERCOUNT)[set]; };
  const int across = count(sets.back());
  int64_t down = 1;
  for (size_t i = 0; i + 1 < sets.size(); ++i) down *= count(sets[i]);
  if (range.columns < across || range.rows < down) return {};
  // Rows that combine more than one set have no single set's names beside them.
  RANGELINE rows = sets.size() == 2 ? rowsOf(sets[0]) : RANGELINE(), columns = columnsOf(sets.back());
  // One set both ways: the table has the gaps both ways, too.
  if (sets[0] == sets.back())
    if (const NAMEPLACES* names = PLACESOFSET(state, sets[0], sheet); names && !names->plain) {
      // Names were noted in one direction; the other takes over their gaps if it is just as long,
      // such as 4 columns for names at 0, 1, 3 with a height of 4.
      if (rows && names->height == range.columns) columns = {names->rows, names->height};
      if (columns && !rows && names->height == range.rows) rows = {names->rows, names->height};
    }
  return {rows ? rows : oneByOne(int(down)), columns ? columns : oneByOne(across), members};
}
