// The memory manager: carves the work area into numbered blocks that can be set, grown, moved, compacted
// and released. Nothing here may run inside a parallel region.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/blocks.h"

// Status of a request.
enum { MEM_DONE = 0, MEM_LESS = 1, MEM_FULL = 2, MEM_NOHANDLE = 3 };

// The block table, indexed by handle. Blocks in use are linked in address order from handle 1 to handle 2,
// two empty sentinels; free handles are linked from `free`.
struct BLOCKTABLE {
  std::vector<int> start, size, next, previous;
  int free = 0;
  bool compact = true; // all free words stand behind the last block
};

// The work area itself. CREATEWORKSPACE answers false when the system has not so much memory.
[[nodiscard]] bool CREATEWORKSPACE(WORKSPACE& work, int64_t words);
void DELETEWORKSPACE(WORKSPACE& work);

// Builds an empty block table over the work area and forgets every model array.
void INTMEM(WORKSPACE& work, ENGINESTATE& state);

// Creates (handle 0), resizes or, with a count below 1, releases a block. The count comes back as what the
// block really holds: rounded up, or less than asked with MEM_LESS.
[[nodiscard]] int SETBLK(ENGINESTATE& state, int type, int& count, int& handle);
void RLSBLK(ENGINESTATE& state, int& handle);
void CMPACT(ENGINESTATE& state);

template <class T>
[[nodiscard]] int SETBLK(ENGINESTATE& state, BLOCK<T>& block, int& count) {
  return SETBLK(state, BLOCKTYPE<T>, count, block.handle);
}
template <class T>
void RLSBLK(ENGINESTATE& state, BLOCK<T>& block) {
  RLSBLK(state, block.handle);
}

// A block of exactly `count` elements or more. false: there is no memory, and nothing has changed.
[[nodiscard]] bool SIZEBLK(ENGINESTATE& state, int type, int64_t count, int& handle);
template <class T>
[[nodiscard]] bool SIZEBLK(ENGINESTATE& state, BLOCK<T>& block, int64_t count) {
  return SIZEBLK(state, BLOCKTYPE<T>, count, block.handle);
}
// Gives back what a block has beyond `count` elements. It never grows, so that this can't fail.
void SHRINKBLK(ENGINESTATE& state, int type, int64_t count, int& handle);
template <class T>
void SHRINKBLK(ENGINESTATE& state, BLOCK<T>& block, int64_t count) {
  SHRINKBLK(state, BLOCKTYPE<T>, count, block.handle);
}

// Room for `needed` elements in a block that grows element by element: doubles `capacity` until it suffices.
// Where memory is short, half of what is missing to that, and so on, so that the last elements don't move all
// blocks one by one.
template <class T>
[[nodiscard]] bool GROWBLK(ENGINESTATE& state, BLOCK<T>& block, int& capacity, int64_t needed) {
  if (block && needed <= capacity) return true;
  int64_t size = capacity > 32 ? capacity : 32;
  while (size < needed) size *= 2;
  while (!SIZEBLK(state, block, size)) {
    if (size == needed) return false;
    size = needed + (size - needed) / 2;
  }
  capacity = int(size);
  return true;
}
