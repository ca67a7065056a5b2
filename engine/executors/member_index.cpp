/*
 * Sorts a stored set's members into groups that share their values at chosen positions, and keeps
 * the result in state.sets.MEMBERINDEXES. INDEXMEMBERS has build fill an index; MATCHINGMEMBERS
 * looks a tuple's values up in it and returns a slice of its member list. Both sides go through
 * findGroup, so that filling and looking up agree on the slots. An index counts as current only
 * while the set has as many members as when it was built.
 */
#include "engine/executors/member_index.h"

#include <algorithm>
#include <bit>
#include <new>

#include "engine/executors/TALMOF02.h"
#include "engine/executors/object_resolution.h"

namespace {

// The values that stand at the positions.
struct KEY {
  int values[MAXSETDIM];
  int count = 0;
  KEY(const int tuple[], INDEXPOSITIONS positions) {
    // Each step clears the lowest bit that is set: positions 5 (binary 101) take tuple[0], then
    // tuple[2].
    for (; positions != 0; positions &= positions - 1) values[count++] = tuple[std::countr_zero(positions)];
  }
  bool operator==(const KEY& other) const { return std::equal(values, values + count, other.values); }
};

// The group of a key, or the empty slot where it belongs.
struct PLACE {
  int group;
  size_t slot;
};

PLACE findGroup(const MEMBERINDEX& index, const int* tuples, int n, const KEY& key) {
  size_t slots = index.slots.size();
  if (key.count == 1) { // its value is the slot
    size_t slot = size_t(key.values[0]);
    // A value above the greatest one in the set has no slot, nor has a negative one, which turns
    // huge as size_t.
    return {slot < slots ? index.slots[slot] : 0, slot};
  }
  // The number of slots is a power of two, so the mask wraps the search around. More than half of
  // the slots stay empty, so it ends even for a key that isn't there.
  for (size_t slot = TUPLEHASH(key.values, key.count) & (slots - 1);; slot = (slot + 1) & (slots - 1)) {
    int group = index.slots[slot];
    if (group == 0) return {0, slot};
    // Slots hold group numbers only; the tuple of the group's first member stands for the key.
    if (KEY(tuples + (index.firsts[group - 1] - 1LL) * n, index.positions) == key) return {group, slot};
  }
}

void build(MEMBERINDEX& index, const int* tuples, int n) {
  std::vector<int> groups(index.count), sizes;
  if (std::has_single_bit(index.positions)) {
    int greatest = 0, position = std::countr_zero(index.positions);
    for (int member = 0; member < index.count; ++member)
      greatest = std::max(greatest, tuples[int64_t{member} * n + position]);
    index.slots.assign(greatest + 1, 0);
  } else {
    // 5 members ask for 12 slots and get 16.
    index.slots.assign(std::bit_ceil(2 * size_t(index.count) + 2), 0);
  }
  for (int member = 1; member <= index.count; ++member) {
    PLACE place = findGroup(index, tuples, n, KEY(tuples + (member - 1LL) * n, index.positions));
    if (place.group == 0) {
      index.firsts.push_back(member);
      sizes.push_back(0);
      place.group = index.slots[place.slot] = int(index.firsts.size());
    }
    groups[member - 1] = place.group - 1;
    ++sizes[place.group - 1];
  }
  // Values 2, 1, 2 give the groups 1, 2, 1: starts becomes 0, 2, 3 and members 1, 3, 2. Filling in
  // member order keeps the numbers rising within a group.
  index.starts.assign(1, 0);
  for (int size : sizes) index.starts.push_back(index.starts.back() + size);
  index.members.resize(index.count);
  std::vector<int> next(index.starts);
  for (int member = 1; member <= index.count; ++member) index.members[next[groups[member - 1]]++] = member;
}

int membersOf(const ENGINESTATE& state, int set) {
  return ints(state, state.sets.SETMEMBERCOUNT)[set];
}

const int* tuplesOf(const ENGINESTATE& state, int set, int& dimension) {
  auto starts = ints(state, state.sets.SETPARSTART);
  dimension = starts[set + 1] - starts[set];
  return ints(state, handles(state, state.sets.SETMEMBERS)[set]).begin();
}

} // namespace

bool INDEXMEMBERS(ENGINESTATE& state, int set, INDEXPOSITIONS positions) {
  if (ints(state, state.sets.SETKIND)[set] != SET_STORED) return false;
  auto& indexes = state.sets.MEMBERINDEXES;
  auto old = std::find_if(indexes.begin(), indexes.end(), [&](const MEMBERINDEX& index) {
    return index.set == set && index.positions == positions;
  });
  int count = membersOf(state, set), dimension;
  if (old != indexes.end() && old->count == count) return true;
  try {
    MEMBERINDEX index{set, positions, count, {}, {}, {}, {}};
    const int* tuples = tuplesOf(state, set, dimension);
    build(index, tuples, dimension);
    // The old index is replaced only by a finished one, so running out of memory in build leaves
    // it as it was.
    if (old != indexes.end())
      *old = std::move(index);
    else
      indexes.push_back(std::move(index));
  } catch (const std::bad_alloc&) {
    return false;
  }
  return true;
}

std::span<const int> MATCHINGMEMBERS(const ENGINESTATE& state, int set, INDEXPOSITIONS positions,
                                     const int tuple[], bool& indexed) {
  for (const MEMBERINDEX& index : state.sets.MEMBERINDEXES) {
    if (index.set != set || index.positions != positions) continue;
    indexed = index.count == membersOf(state, set);
    if (!indexed) return {};
    int dimension;
    const int* tuples = tuplesOf(state, set, dimension);
    int group = findGroup(index, tuples, dimension, KEY(tuple, positions)).group;
    // Empty with `indexed` true: the index is current and no member matches.
    if (group == 0) return {};
    return {index.members.data() + index.starts[group - 1], index.members.data() + index.starts[group]};
  }
  indexed = false;
  return {};
}
