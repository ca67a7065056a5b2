#include "engine/datalinks/member_rows.h"

#include <numeric>

#include "engine/executors/model_queries.h"

namespace {

// The rows of all combinations of members, the last set's members fastest.
std::vector<int> combined(const std::vector<std::vector<int>>& sets) {
  std::vector<int> rows = {0};
  for (const std::vector<int>& set : sets) {
    std::vector<int> longer;
    for (int row : rows)
      for (int next : set) longer.push_back(row * (set.back() + 1) + next);
    rows = std::move(longer);
  }
  return rows;
}

class MEMBERROWS {
public:
  MEMBERROWS(WORKSPACE& work, const ENGINESTATE& state, const std::string& table)
      : work_(work), state_(state), table_(table) {}

  std::vector<int> ofSet(int set) const {
    const auto known = state_.sets.SETGAPS.find(set);
    if (known != state_.sets.SETGAPS.end() && known->second.table == table_) return known->second.rows;
    auto starts = ints(work_, state_, state_.sets.SETPARSTART);
    auto parents = ints(work_, state_, state_.sets.PRIMPARENTS);
    std::vector<int> sets;
    for (int i = starts[set]; i < starts[set + 1]; i++) sets.push_back(parents[i]);
    return ofSets(sets, count(set));
  }

  // Of elements that are all combinations of the sets' members; others follow one another.
  std::vector<int> ofSets(const std::vector<int>& sets, int elements) const {
    int64_t combinations = 1;
    for (int set : sets) combinations *= count(set);
    std::vector<int> rows(elements);
    std::iota(rows.begin(), rows.end(), 0);
    if (sets.empty() || elements == 0 || combinations != elements) return rows;
    std::vector<std::vector<int>> each;
    for (int set : sets) each.push_back(ofSet(set));
    return combined(each);
  }

  std::vector<int> ofConstraint(int constraint) const {
    const std::vector<int> rows = CONSTRAINTROWS(work_, state_, constraint);
    if (rows.empty()) return rows;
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

void NOTEMEMBERROWS(ENGINESTATE& state, int set, const std::string& table, std::vector<int> rows) {
  state.sets.SETGAPS.erase(set);
  if (!rows.empty() && rows.back() >= static_cast<int>(rows.size()))
    state.sets.SETGAPS[set] = {table, std::move(rows)};
}

std::vector<int> ROWSOUTSIDE(WORKSPACE& work, const ENGINESTATE& state, const LISTITEM& object,
                             const std::string& table) {
  if (state.sets.SETGAPS.empty()) return {};
  const MEMBERROWS members(work, state, table);
  std::vector<int> rows;
  if (object.kind == ITEM_SET)
    rows = members.ofSet(object.number);
  else if (object.kind / 4 == ITEM_ATTR / 4)
    rows = members.ofSet(ints(work, state, state.sets.ATTRSET)[object.number]);
  else if (object.kind / 4 == ITEM_ROW / 4 && object.number > 0)
    rows = members.ofConstraint(object.number);
  if (rows.empty() || rows.back() < static_cast<int>(rows.size())) return {};
  return rows;
}

void DROPGAPS(std::vector<CELL>& cells, size_t width, const std::vector<int>& rows) {
  if (rows.empty()) return;
  std::vector<CELL> kept;
  for (size_t row : rows)
    for (size_t at = row * width; at < (row + 1) * width; at++)
      kept.push_back(at < cells.size() ? std::move(cells[at]) : CELL());
  for (size_t at = (rows.back() + 1) * width; at < cells.size(); at++) kept.push_back(std::move(cells[at]));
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
