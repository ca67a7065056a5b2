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

// In a range that begins with the names, or with the first one after some blanks. Some members alone have
// places only where the range is as long as the names; else they follow one another.
RANGELINE beside(const NAMEPLACES* names, const std::vector<int>& members, bool across, int first,
                 int count) {
  if (!names || names->across != across || (names->plain && members.empty())) return {};
  const int before = first - names->first; // places that the range leaves out
  if (before < 0 || before > *std::min_element(names->rows.begin(), names->rows.end())) return {};
  const bool grows = count == HUGECOUNT;
  if (!members.empty() && (grows || lastOf(names->rows) - before >= count)) return {};
  RANGELINE line = {{}, names->height - before};
  std::vector<bool> chosen(names->rows.size());
  for (int member : members) {
    if (member > int(chosen.size())) return {}; // it has come later
    chosen[member - 1] = true;
    line.places.push_back(names->rows[member - 1] - before);
  }
  for (size_t i = 0; i < chosen.size(); ++i)
    if (!chosen[i]) (members.empty() ? line.places : line.others).push_back(names->rows[i] - before);
  return line;
}

enum PLACEKIND : char { GAP, SPARE, TAKEN };

// What the first places of a line are: beside a gap, beside a name or behind them all, or those of elements.
std::vector<PLACEKIND> kindsOf(const RANGELINE& line, int count) {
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

int RANGELINE::last() const {
  return lastOf(places);
}

int RANGELINE::lastName() const {
  return others.empty() ? last() : std::max(last(), lastOf(others));
}

std::vector<int> RANGECELLS::order(int width, int height) const {
  std::vector<int> cells;
  for (int row : rows.places)
    for (int column : columns.places) cells.push_back(column < width ? row * width + column : HUGECOUNT);
  if (!some.empty()) {
    std::vector<int> taken;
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
  if (state.sets.SETPLACES.empty() && range.columns == width) return {};
  const bool list = range.columns == width || range.rows == 1;
  const ELEMENTLAYOUT layout = written ? (list ? INWRITTENLIST : INWRITTENTABLE) : (list ? INLIST : INTABLE);
  const auto [sets, members] = FINDELEMENTSETS(state, object, objects, sheet, layout);
  if (sets.empty()) return {};
  const std::vector<int> some = sets.size() == 1 ? members : std::vector<int>();
  auto rowsOf = [&](int set) {
    return beside(PLACESOFSET(state, set, sheet), some, false, range.row, range.rows);
  };
  auto columnsOf = [&](int set) {
    return beside(PLACESOFSET(state, set, sheet), some, true, range.column, range.columns);
  };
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
  RANGELINE rows = sets.size() == 2 ? rowsOf(sets[0]) : RANGELINE(), columns = columnsOf(sets.back());
  // One set both ways: the table has the gaps both ways, too.
  if (sets[0] == sets.back())
    if (const NAMEPLACES* names = PLACESOFSET(state, sets[0], sheet); names && !names->plain) {
      if (rows && names->height == range.columns) columns = {names->rows, names->height};
      if (columns && !rows && names->height == range.rows) rows = {names->rows, names->height};
    }
  return {rows ? rows : oneByOne(int(down)), columns ? columns : oneByOne(across), members};
}
