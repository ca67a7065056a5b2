/*
 * Works out which names an object's elements belong to, so that values can stand beside them.
 * FINDELEMENTSETS takes an object to its set or its constraint, and ELEMENTS answers with one set,
 * or with several whose members combine; member numbers are added where the elements are some of
 * them or come in another order. The matching draws on state.sets.SETPLACES, which NOTEMEMBERROWS
 * and NOTEWRITTENNAMES fill, so names have to be noted before elements are looked up.
 */
#include "engine/datalinks/member_rows.h"

#include <algorithm>
#include <numeric>

#include "engine/executors/model_queries.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/tuple_positions.h"
#include "engine/messages/display_names.h"

namespace {

bool isList(ELEMENTLAYOUT layout) {
  return layout == INLIST || layout == INWRITTENLIST;
}

class ELEMENTS {
public:
  ELEMENTS(const ENGINESTATE& state, const ELEMENTPLACE& place) : state_(state), place_(place) {}

  // A set that has names of its own here stays one set, though its parents might combine to the
  // same members. `named` may also be a larger set; then the answer has the members' numbers in
  // that one.
  ELEMENTSETS ofSet(int set, ELEMENTLAYOUT layout) const {
    const std::vector<int> parents = parentsOf(set);
    const int named = layout == INWRITTENLIST                                    ? namedSet(set, true)
                      : isList(layout) && PLACESOFSET(state_, set, place_.where) ? set
                                                                                 : 0;
    if (parents.empty() || named == set) return {{set}};
    // A stored list that happens to have all members of another set is still one of its own.
    const bool stored = ints(state_, state_.sets.SETKIND)[set] >= 0;
    // Parents of 2 and 3 members combine to a set of 6. For a stored set the count isn't enough:
    // its 6 members could come in another order and land in the wrong cells, so the tuples must
    // ascend, too.
    const bool combines = count(set) == combinations(parents) &&
                          (!stored || (parents.size() > 1 && inOrder(membersOf(set), parents.size())));
    if (!combines && named > 0) return within(named, membersOf(set), parents.size());
    if (!combines && isTable(parents, layout)) return combined(parents, membersOf(set));
    return {combines ? parents : std::vector<int>{set}};
  }

  ELEMENTSETS ofConstraint(int constraint, ELEMENTLAYOUT layout) const {
    const std::vector<int> rows = CONSTRAINTROWS(state_, constraint);
    if (rows.empty()) return {};
    auto starts = ints(state_, state_.rows.HROWFRAMESTART);
    auto frames = ints(state_, state_.rows.HROWFRAMES); // of each row its sets, then their members
    // A row's frame has each index twice, as set and as member: 4 entries make 2 indices. The
    // first row's sets stand for those of all rows.
    const int indices = (starts[rows[0] + 1] - starts[rows[0]]) / 2;
    std::vector<int> sets(indices), members;
    for (int i = 0; i < indices; ++i) sets[i] = frames[starts[rows[0]] + i];
    for (int row : rows)
      for (int i = 0; i < indices; ++i) members.push_back(frames[starts[row] + indices + i]);
    if (const auto loop = state_.sets.ROWLOOPS.find(constraint); loop != state_.sets.ROWLOOPS.end()) {
      const int set = loop->second;
      // With as many rows as members, none was left out, and the rows are treated as the set
      // itself.
      if (int(rows.size()) == count(set)) return ofSet(set, layout);
      const int named = layout == INWRITTENLIST ? namedSet(set, false) : 0;
      if (named == 0 && isTable(sets, layout)) return combined(sets, members);
      return within(named ? named : set, members, indices);
    }
    const bool all = int64_t(rows.size()) == combinations(sets) && inOrder(members, indices);
    return {all ? sets : std::vector<int>()};
  }

private:
  int count(int set) const { return ints(state_, state_.sets.SETMEMBERCOUNT)[set]; }

  int64_t combinations(const std::vector<int>& sets) const {
    // 0 without sets, so that a constraint without indices doesn't pass as complete. The product
    // of counts may exceed an int.
    int64_t all = !sets.empty();
    for (int set : sets) all *= count(set);
    return all;
  }

  std::vector<int> parentsOf(int set) const {
    auto starts = ints(state_, state_.sets.SETPARSTART);
    auto parents = ints(state_, state_.sets.PRIMPARENTS);
    std::vector<int> sets;
    for (int i = starts[set]; i < starts[set + 1]; ++i) sets.push_back(parents[i]);
    return sets;
  }

  // Of a derived set, one tuple after another.
  std::vector<int> membersOf(int set) const {
    std::vector<int> members;
    // MEMBERTUPLE fills it from index 1, hence the extra place.
    int tuple[MAXSETDIM + 1];
    for (int member = 1; member <= count(set); ++member) {
      const int dimension = MEMBERTUPLE(state_, set, member, tuple);
      members.insert(members.end(), tuple + 1, tuple + 1 + dimension);
    }
    return members;
  }

  // The set whose names elements stand beside: this one, or one that it is a part of; 0: none. Names before
  // the elements' line come first. `all`: each member of this set has an element.
  int namedSet(int set, bool all) const {
    auto starts = ints(state_, state_.sets.SETDIRSTART);
    auto parents = ints(state_, state_.sets.DIRPARENTS);
    int found = 0;
    // Climbs as long as a set has exactly one direct parent. `all` holds for the first set alone:
    // a larger one may have members without an element.
    for (; set > 0; set = starts[set + 1] - starts[set] == 1 ? parents[starts[set]] : 0, all = false) {
      const NAMEPLACES* names = PLACESOFSET(state_, set, place_.where);
      if (!names || !BEGINSWITHNAMES(place_, *names, all)) continue;
      if (names->line < place_.line) return set;
      if (found == 0) found = set;
    }
    return found;
  }

  // Whether elements written into some places of a table leave out the others. One that has a single row or
  // column looks like a list.
  bool isTable(const std::vector<int>& sets, ELEMENTLAYOUT layout) const {
    if (sets.size() < 2 || layout != INWRITTENLIST) return sets.size() > 1 && layout == INWRITTENTABLE;
    // The last set's members go across, the first one's down. Sets of 1 and 5 members have 5
    // combinations, as many as the line has members, so a single row can be their whole table.
    const int line = place_.across ? sets.back() : sets.front();
    if (combinations(sets) != count(line)) return false;
    const NAMEPLACES* names = PLACESOFSET(state_, line, place_.where);
    return place_.count == count(line) || (names && BEGINSWITHNAMES(place_, *names, false));
  }

  // Elements of a table, by their indices.
  ELEMENTSETS combined(const std::vector<int>& sets, const std::vector<int>& elements) const {
    if (combinations(sets) > HUGECOUNT) return {};
    std::vector<int> numbers;
    for (auto element = elements.begin(); element != elements.end(); element += sets.size()) {
      int number = 0;
      // The last index runs fastest, and numbers begin at 1: with sets of 3 and 4 members, (2, 3)
      // gives 1, then 1 * 4 + 2 = 6, and is number 7.
      for (size_t i = 0; i < sets.size(); ++i) number = number * count(sets[i]) + element[i] - 1;
      numbers.push_back(number + 1);
    }
    return {sets, std::move(numbers)};
  }

  // Elements as members of a set, by their indices.
  ELEMENTSETS within(int set, const std::vector<int>& elements, size_t width) const {
    std::vector<int> numbers;
    std::vector<double> tuple(width);
    for (auto element = elements.begin(); element != elements.end(); element += width) {
      std::copy_n(element, width, tuple.begin());
      const int number = TUPLETOPOSITION(state_, 0, set, tuple.data(), int(width) - 1);
      // One element outside the set voids the answer, as numbers and elements have to match one
      // for one.
      if (number == 0) return {};
      numbers.push_back(number);
    }
    return {{set}, std::move(numbers)};
  }

  // Whether the tuples ascend strictly; equal neighbours fail. Together with a full count this
  // means that each combination occurs once.
  static bool inOrder(const std::vector<int>& members, size_t width) {
    for (size_t at = width; at < members.size(); at += width)
      if (!std::lexicographical_compare(&members[at - width], &members[at], &members[at],
                                        &members[at] + width))
        return false;
    return true;
  }

  const ENGINESTATE& state_;
  const ELEMENTPLACE& place_;
};

} // namespace

// Earlier places go first, so a call without rows just forgets them. Names are `plain` if they
// follow one another from the start to the end: rows 0, 1, 3 with a height of 4 are not.
void NOTEMEMBERROWS(ENGINESTATE& state, int set, NAMEPLACES names) {
  state.sets.SETPLACES.erase(set);
  if (names.rows.empty()) return;
  names.plain = names.height == int(names.rows.size());
  for (size_t i = 0; i < names.rows.size() && names.plain; ++i) names.plain = names.rows[i] == int(i);
  state.sets.SETPLACES[set] = std::move(names);
}

// The pointer leads into SETPLACES: noting the same set again makes it invalid.
const NAMEPLACES* PLACESOFSET(const ENGINESTATE& state, int set, const std::string& where) {
  const auto known = state.sets.SETPLACES.find(set);
  return known != state.sets.SETPLACES.end() && known->second.where == where ? &known->second : nullptr;
}

// Needs at least one name, which NOTEMEMBERROWS ensures for stored places. With names from 3 on,
// at rows 2, 3 and 6 of them, a range from 5 leaves out 2 places and begins with the first name.
// For some members alone it must have more than 6 - 2 = 4 places.
bool BEGINSWITHNAMES(const ELEMENTPLACE& place, const NAMEPLACES& names, bool all) {
  const auto [first, last] = std::minmax_element(names.rows.begin(), names.rows.end());
  const int before = place.first - names.first; // places that the range leaves out
  if (names.across != place.across || before < 0 || before > *first) return false;
  return all || (place.count < HUGECOUNT && *last - before < place.count);
}

void NOTEWRITTENNAMES(ENGINESTATE& state, int set, const std::string& where, int first, int line) {
  const int count = ints(state, state.sets.SETMEMBERCOUNT)[set];
  // Places on any other sheet or in any other table count as well: they are not replaced.
  if (count == 0 || state.sets.SETPLACES.contains(set)) return;
  NAMEPLACES names;
  names.where = where;
  names.first = first;
  names.line = line;
  names.height = count;
  names.rows.resize(count);
  std::iota(names.rows.begin(), names.rows.end(), 0);
  NOTEMEMBERROWS(state, set, std::move(names));
}

ELEMENTSETS FINDELEMENTSETS(const ENGINESTATE& state, const LISTITEM& object,
                            const std::vector<LISTITEM>& objects, const ELEMENTPLACE& place,
                            ELEMENTLAYOUT layout) {
  const ELEMENTS elements(state, place);
  // Dividing by 4 puts an object's values together with its @DUAL, @RANGEU and @RANGED, which add
  // 1 to 3 to the kind.
  if (object.kind / 4 == ITEM_ROW / 4 && object.number > 0)
    return elements.ofConstraint(object.number, layout);
  const bool names = object.kind == ITEM_SET;
  if (!names && object.kind / 4 != ITEM_ATTR / 4) return {};
  const int set = names ? object.number : ints(state, state.sets.ATTRSET)[object.number];
  const bool listed = std::any_of(objects.begin(), objects.end(), [&](const LISTITEM& other) {
    return other.kind == ITEM_SET && other.number == set;
  });
  if (names && layout == INWRITTENTABLE) layout = INTABLE;
  if (!isList(layout) || !listed) return elements.ofSet(set, layout);
  // The statement itself has the names beside these elements, so names of a larger set don't
  // matter. A set that would combine its parents is listed member by member instead.
  const ELEMENTSETS own = elements.ofSet(set, INLIST);
  return own.sets.size() > 1 ? ELEMENTSETS{{set}} : own;
}
