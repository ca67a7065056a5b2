/*
 * Finds and adds members of derived sets through an open-addressed hash for each set. The slots
 * hold member numbers alone, while the tuples lie one after another in the set's member list, so a
 * lookup goes from the hash to a slot and then compares in the list. An addition resolves the
 * parents, checks the tuple, makes room, probes, and only then writes list, count and slot. Sets
 * of kind SET_ALL use no slots, since their member numbers are calculated.
 */
#include "engine/executors/TALMOF02.h"

#include <algorithm>
#include <cstring>

#include "engine/executors/object_resolution.h"
#include "engine/messages/display_names.h"

namespace {

constexpr size_t FIRSTSLOTS = 128; // slots are a power of two and at most half full

size_t firstSlot(const int tuple[], int n, size_t slots) {
  return TUPLEHASH(tuple, n) & (slots - 1);
}

struct PROBE {
  int member;  // 0: not there
  size_t slot; // where it is or would go
  int collisions;
};

// Steps from slot to slot, round the end, until it meets the tuple or an empty slot. A table
// without an empty slot would keep the search for an absent tuple going for ever.
PROBE probe(const std::vector<int>& slots, const int* tuples, const int tuple[], int n) {
  size_t slot = firstSlot(tuple, n, slots.size());
  for (int collisions = 0;; ++collisions, slot = (slot + 1) & (slots.size() - 1)) {
    int member = slots[slot];
    if (member == 0 || std::memcmp(tuples + (member - 1LL) * n, tuple, n * sizeof(int)) == 0)
      return {member, slot, collisions};
  }
}

} // namespace

uint64_t TUPLEHASH(const int tuple[], int n) {
  uint64_t h = 0;
  for (int i = 0; i < n; ++i) {
    h = (h ^ uint32_t(tuple[i])) * 0xff51afd7ed558ccdULL;
    // firstSlot() keeps the low bits, so the high half is folded into them.
    h ^= h >> 32;
  }
  return h;
}

bool SETHASHREBUILD(ENGINESTATE& state, int set, int room) {
  int n = OBJECTDIM(state, set), members = ints(state, state.sets.SETMEMBERCOUNT)[set];
  const int* tuples = ints(state, handles(state, state.sets.SETMEMBERS)[set]).begin();
  size_t size = FIRSTSLOTS;
  while (size < 2 * size_t(std::max(room, members))) size *= 2;
  std::vector<int>& slots = state.sets.SETHASH[set].slots;
  try {
    slots.assign(size, 0);
  } catch (const std::bad_alloc&) {
    return false;
  }
  ++state.sets.SETHASHSTATS[3];
  for (int member = 1; member <= members; ++member) {
    // Stored tuples are taken as distinct: they aren't compared, and each gets the next free slot.
    size_t slot = firstSlot(tuples + (member - 1LL) * n, n, size);
    while (slots[slot] != 0) slot = (slot + 1) & (size - 1);
    slots[slot] = member;
  }
  return true;
}

namespace {

// Adds a tuple that fits the parents.
MEMBERADDITION append(ENGINESTATE& state, int set, const int tuple[]) {
  SETSTATE& sets = state.sets;
  if (ints(state, sets.SETKIND)[set] == SET_ALL)
    return SETHASHFIND(state, set, tuple) > 0 ? MEMBER_KNOWN : MEMBER_NOMEMORY;
  int n = OBJECTDIM(state, set), members = ints(state, sets.SETMEMBERCOUNT)[set];
  std::vector<int>& slots = sets.SETHASH[set].slots;
  // This has to precede the probe, because a rebuild rearranges the slots. At 64 members 128 slots
  // no longer do, and room for 129 gives 512.
  if (slots.size() <= 2 * size_t(members) && !SETHASHREBUILD(state, set, 2 * members + 1))
    return MEMBER_NOMEMORY;

  BLOCK<int> list = handles(state, sets.SETMEMBERS)[set];
  PROBE found = probe(slots, ints(state, list).begin(), tuple, n);
  sets.SETHASHSTATS[1] += found.collisions;
  ++sets.SETHASHSTATS[2];
  if (found.member > 0) return MEMBER_KNOWN;

  int64_t needed = (members + 1LL) * n;
  if (ints(state, list).size() < needed) {
    // Doubling makes growth rare; if memory is short, the exact need will do. The first pair needs
    // 2 numbers and asks for 64.
    if (!SIZEBLK(state, list, std::max<int64_t>(2 * needed, 64)) && !SIZEBLK(state, list, needed))
      return MEMBER_NOMEMORY;
    handles(state, sets.SETMEMBERS)[set] = list;
  }
  std::copy_n(tuple, n, ints(state, list).begin() + needed - n);
  ints(state, sets.SETMEMBERCOUNT)[set] = members + 1;
  slots[found.slot] = members + 1;
  return MEMBER_ADDED;
}

} // namespace

MEMBERADDITION SET_HASH_ADD_MEMBER(ENGINESTATE& state, int set, const int tuple[]) {
  if (OBJECTDIM(state, set) < 1) return MEMBER_PRIMITIVE;
  if (RESOLVEOBJECTDEPS(state, set)) return MEMBER_NOPARENTS;
  if (!ISTUPLEVALID(state, set, tuple)) return MEMBER_OUTSIDE;
  return append(state, set, tuple);
}

int SETHASHFIND(const ENGINESTATE& state, int set, const int tuple[]) {
  auto starts = ints(state, state.sets.SETPARSTART);
  int n = starts[set + 1] - starts[set], kind = ints(state, state.sets.SETKIND)[set];
  if (kind == SET_STORED) {
    const std::vector<int>& slots = state.sets.SETHASH[set].slots;
    if (slots.empty()) return 0;
    BLOCK<int> list = handles(state, state.sets.SETMEMBERS)[set];
    return probe(slots, ints(state, list).begin(), tuple, n).member;
  }
  if (kind != SET_ALL) return 0;
  auto parents = ints(state, state.sets.PRIMPARENTS);
  auto counts = ints(state, state.sets.SETMEMBERCOUNT);
  int member = 0; // the last index runs fastest
  // With parents of 3 and 4 members, the tuple (2, 3) gives 1, then 1 * 4 + 2 = 6, and so member
  // 7.
  for (int i = 0; i < n; ++i) {
    int size = counts[parents[starts[set] + i]];
    if (tuple[i] < 1 || tuple[i] > size) return 0;
    member = member * size + tuple[i] - 1;
  }
  return member + 1;
}
