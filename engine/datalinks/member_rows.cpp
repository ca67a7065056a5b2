#include "engine/datalinks/member_rows.h"

#include <algorithm>

#include "engine/executors/model_queries.h"
#include "engine/executors/object_resolution.h"
#include "engine/messages/display_names.h"

namespace {

class ELEMENTS {
public:
  ELEMENTS(const ENGINESTATE& state, const std::string& where) : state_(state), where_(where) {}

  std::vector<int> ofAttribute(int set, bool list) const {
    const std::vector<int> parents = parentsOf(set);
    if (parents.empty() || (list && PLACESOFSET(state_, set, where_))) return {set};
    // A stored list that happens to have all members of another set is still one of its own.
    const bool stored = ints(state_, state_.sets.SETKIND)[set] >= 0;
    const bool combines = count(set) == combinations(parents) &&
                          (!stored || (parents.size() > 1 && inOrder(membersOf(set), parents.size())));
    return combines ? parents : std::vector<int>{set};
  }

  ELEMENTSETS ofConstraint(int constraint, bool list) const {
    const std::vector<int> rows = CONSTRAINTROWS(state_, constraint);
    if (rows.empty()) return {};
    auto starts = ints(state_, state_.rows.HROWFRAMESTART);
    auto frames = ints(state_, state_.rows.HROWFRAMES); // of each row its sets, then their members
    const int indices = (starts[rows[0] + 1] - starts[rows[0]]) / 2;
    std::vector<int> sets(indices), members;
    for (int i = 0; i < indices; i++) sets[i] = frames[starts[rows[0]] + i];
    for (int row : rows)
      for (int i = 0; i < indices; i++) members.push_back(frames[starts[row] + indices + i]);
    if (const auto loop = state_.sets.ROWLOOPS.find(constraint); loop != state_.sets.ROWLOOPS.end()) {
      const int set = loop->second;
      if (static_cast<int>(rows.size()) == count(set)) return {ofAttribute(set, list)};
      return {{set}, numbersOf(set, members, indices)};
    }
    const bool all = static_cast<int64_t>(rows.size()) == combinations(sets) && inOrder(members, indices);
    return {all ? sets : std::vector<int>()};
  }

private:
  int count(int set) const { return ints(state_, state_.sets.SETMEMBERCOUNT)[set]; }

  int64_t combinations(const std::vector<int>& sets) const {
    int64_t all = !sets.empty();
    for (int set : sets) all *= count(set);
    return all;
  }

  std::vector<int> parentsOf(int set) const {
    auto starts = ints(state_, state_.sets.SETPARSTART);
    auto parents = ints(state_, state_.sets.PRIMPARENTS);
    std::vector<int> sets;
    for (int i = starts[set]; i < starts[set + 1]; i++) sets.push_back(parents[i]);
    return sets;
  }

  // Of a derived set, one tuple after another.
  std::vector<int> membersOf(int set) const {
    std::vector<int> members;
    int tuple[MAXSETDIM + 1];
    for (int member = 1; member <= count(set); member++) {
      const int dimension = MEMBERTUPLE(state_, set, member, tuple);
      members.insert(members.end(), tuple + 1, tuple + 1 + dimension);
    }
    return members;
  }

  // The numbers of some members of a set, which come in its order.
  std::vector<int> numbersOf(int set, const std::vector<int>& members, int indices) const {
    if (parentsOf(set).empty()) return members;
    const std::vector<int> all = membersOf(set);
    std::vector<int> numbers;
    auto next = all.begin();
    for (auto member = members.begin(); member != members.end(); member += indices, next += indices) {
      while (next != all.end() && !std::equal(member, member + indices, next)) next += indices;
      if (next == all.end()) return {};
      numbers.push_back(static_cast<int>(next - all.begin()) / indices + 1);
    }
    return numbers;
  }

  static bool inOrder(const std::vector<int>& members, size_t width) {
    for (size_t at = width; at < members.size(); at += width)
      if (!std::lexicographical_compare(&members[at - width], &members[at], &members[at],
                                        &members[at] + width))
        return false;
    return true;
  }

  const ENGINESTATE& state_;
  const std::string& where_;
};

} // namespace

void NOTEMEMBERROWS(ENGINESTATE& state, int set, NAMEPLACES names) {
  state.sets.SETPLACES.erase(set);
  if (names.rows.empty()) return;
  names.plain = names.height == static_cast<int>(names.rows.size());
  for (size_t i = 0; i < names.rows.size() && names.plain; i++)
    names.plain = names.rows[i] == static_cast<int>(i);
  state.sets.SETPLACES[set] = std::move(names);
}

const NAMEPLACES* PLACESOFSET(const ENGINESTATE& state, int set, const std::string& where) {
  const auto known = state.sets.SETPLACES.find(set);
  return known != state.sets.SETPLACES.end() && known->second.where == where ? &known->second : nullptr;
}

ELEMENTSETS FINDELEMENTSETS(const ENGINESTATE& state, const LISTITEM& object,
                            const std::vector<LISTITEM>& objects, const std::string& where, bool list) {
  const ELEMENTS elements(state, where);
  if (object.kind / 4 == ITEM_ROW / 4 && object.number > 0) return elements.ofConstraint(object.number, list);
  const bool names = object.kind == ITEM_SET;
  if (!names && object.kind / 4 != ITEM_ATTR / 4) return {};
  const int set = names ? object.number : ints(state, state.sets.ATTRSET)[object.number];
  const bool listed = std::any_of(objects.begin(), objects.end(), [&](const LISTITEM& other) {
    return other.kind == ITEM_SET && other.number == set;
  });
  std::vector<int> sets = elements.ofAttribute(set, list);
  if (list && listed && sets.size() > 1) sets = {set};
  return {sets};
}
