#include "engine/datalinks/member_rows.h"

#include <numeric>

#include "engine/executors/model_queries.h"

namespace {

// The rows of all combinations of members, the last set's members fastest.
OUTSIDEROWS combined(const std::vector<OUTSIDEROWS>& sets) {
  OUTSIDEROWS all = {{0}, 1, 1};
  for (const OUTSIDEROWS& set : sets) {
    std::vector<int> longer;
    for (int row : all.rows)
      for (int next : set.rows) longer.push_back(row * set.height + next);
    all = {std::move(longer), all.height * set.height, set.height};
  }
  return all;
}

class MEMBERROWS {
public:
  MEMBERROWS(WORKSPACE& work, const ENGINESTATE& state, const std::string& table)
      : work_(work), state_(state), table_(table) {}

  OUTSIDEROWS ofSet(int set) const {
    const auto known = state_.sets.SETGAPS.find(set);
    if (known != state_.sets.SETGAPS.end() && known->second.table == table_) return known->second.places;
    auto starts = ints(work_, state_, state_.sets.SETPARSTART);
    auto parents = ints(work_, state_, state_.sets.PRIMPARENTS);
    std::vector<int> sets;
    for (int i = starts[set]; i < starts[set + 1]; i++) sets.push_back(parents[i]);
    return ofSets(sets, count(set));
  }

  // Of elements that are all combinations of the sets' members; others follow one another.
  OUTSIDEROWS ofSets(const std::vector<int>& sets, int elements) const {
    int64_t combinations = 1;
    for (int set : sets) combinations *= count(set);
    OUTSIDEROWS all = {std::vector<int>(elements), elements, elements};
    std::iota(all.rows.begin(), all.rows.end(), 0);
    if (sets.empty() || elements == 0 || combinations != elements) return all;
    std::vector<OUTSIDEROWS> each;
    for (int set : sets) each.push_back(ofSet(set));
    return combined(each);
  }

  OUTSIDEROWS ofConstraint(int constraint) const {
    const std::vector<int> rows = CONSTRAINTROWS(work_, state_, constraint);
    if (rows.empty()) return {};
    auto starts = ints(work_, state_, state_.rows.HROWFRAMESTART);
    auto frames = ints(work_, state_, state_.rows.HROWFRAMES); // sets, then members
    const int first = starts[rows[0]], indices = (starts[rows[0] + 1] - first) / 2;
    std::vector<int> sets;
    for (int i = 0; i < indices; i++) sets.push_back(frames[first + i]);
    return ofSets(sets, static_cast<int>(rows.size()));
  }

private:
  int count(int set) const { return ints(work_, state_, state_.sets.SETMEMBERCOUNT)[set]; }

  WORKSPACE& work_;
  const ENGINESTATE& state_;
  const std::string& table_;
};

} // namespace

void NOTEMEMBERROWS(ENGINESTATE& state, int set, const std::string& table, OUTSIDEROWS places) {
  state.sets.SETGAPS.erase(set);
  if (!places.rows.empty() && places.height > static_cast<int>(places.rows.size()))
    state.sets.SETGAPS[set] = {table, std::move(places)};
}

OUTSIDEROWS ROWSOUTSIDE(WORKSPACE& work, const ENGINESTATE& state, const LISTITEM& object,
                        const std::string& table) {
  if (state.sets.SETGAPS.empty()) return {};
  const MEMBERROWS members(work, state, table);
  OUTSIDEROWS all;
  if (object.kind == ITEM_SET)
    all = members.ofSet(object.number);
  else if (object.kind / 4 == ITEM_ATTR / 4)
    all = members.ofSet(ints(work, state, state.sets.ATTRSET)[object.number]);
  else if (object.kind / 4 == ITEM_ROW / 4 && object.number > 0)
    all = members.ofConstraint(object.number);
  return all.height > static_cast<int>(all.rows.size()) ? all : OUTSIDEROWS();
}

void DROPGAPS(std::vector<CELL>& cells, size_t width, const OUTSIDEROWS& places) {
  if (places.rows.empty()) return;
  std::vector<CELL> kept;
  for (size_t row : places.rows)
    for (size_t at = row * width; at < (row + 1) * width; at++)
      kept.push_back(at < cells.size() ? std::move(cells[at]) : CELL());
  for (size_t at = places.height * width; at < cells.size(); at++) kept.push_back(std::move(cells[at]));
  cells = std::move(kept);
}

void INSERTGAPS(LISTTABLE& table, const std::vector<int>& rows) {
  if (rows.empty() || rows.size() != static_cast<size_t>(table.rows)) return;
  std::vector<CELL> cells(static_cast<size_t>(rows.back() + 1) * table.columns, CELL::untouched());
  for (size_t row = 0; row < rows.size(); row++)
    for (int column = 0; column < table.columns; column++)
      cells[static_cast<size_t>(rows[row]) * table.columns + column] =
          std::move(table.cells[row * table.columns + column]);
  table.cells = std::move(cells);
  table.rows = rows.back() + 1;
}
