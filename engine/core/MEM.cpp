/*
 * Hands out blocks of one mapped area of 4-byte words. The blocks in use form a list in address
 * order, so a gap is the distance between two neighbours. CREATEWORKSPACE maps the area and INTMEM
 * lays an empty list over it; both must come before the first request. SETBLK then creates,
 * resizes or releases, and where no gap fits, it compacts the blocks and uses the room at the end.
 * Callers keep handles, because a request can move other blocks, and GETBLKADDR turns a handle
 * into its present address.
 */
#include "engine/core/MEM.h"

#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <deque>
#include <limits>

#include "engine/core/fault.h"
#include "engine/core/state.h"
#include "engine/core/threads.h"

namespace {

constexpr int UNIT = 2;                                  // words of an allocation unit, 8 bytes
constexpr int BYTESPER[9] = {4, 1, 4, 2, 4, 4, 8, 8, 8}; // bytes per element of a block type
constexpr int LOW = 1, HIGH = 2;                         // the sentinels

int32_t* wordAt(const MEMORYSTATE& memory, int64_t position) {
  return memory.WORKBASE->words + (position - 1);
}

// A count below 1 is sized as 1. Five elements of type 1 take 5 bytes, so 2 words; five of type 6
// take 40 bytes, so 10 words.
int64_t roundedWords(int type, int64_t count) {
  int64_t bytes = std::max<int64_t>(count, 1) * BYTESPER[type];
  return (bytes + 7) / 8 * UNIT;
}

// The caller's count for a block of so many words; a count that does not fit an int stays at the largest.
int countOf(int type, int64_t words) {
  return int(std::min<int64_t>(words * 4 / BYTESPER[type], HUGECOUNT));
}

// For the empty sentinel LOW this gives 0, so the first block starts at word 1 without a special
// case.
int endOf(const BLOCKTABLE& table, int handle) {
  return table.start[handle] + table.size[handle] - 1;
}

void link(BLOCKTABLE& table, int handle, int previous) {
  int next = table.next[previous];
  table.next[previous] = handle;
  table.previous[handle] = previous;
  table.next[handle] = next;
  table.previous[next] = handle;
}

void unlink(BLOCKTABLE& table, int handle) {
  table.next[table.previous[handle]] = table.next[handle];
  table.previous[table.next[handle]] = table.previous[handle];
}

// The number is negative when a block shrinks; free memory then rises and the low mark stays.
void usedWords(MEMORYSTATE& memory, int64_t words) {
  memory.MEMFREE -= int(words);
  memory.MEMLOWFREE = std::min(memory.MEMLOWFREE, memory.MEMFREE);
}

// Old and new place may overlap, hence memmove. The links are not touched: a caller that changes
// the order of addresses must relink the block.
void moveBlock(MEMORYSTATE& memory, int handle, int64_t to) {
  BLOCKTABLE& table = memory.table;
  std::memmove(wordAt(memory, to), wordAt(memory, table.start[handle]), table.size[handle] * 4LL);
  table.start[handle] = int(to);
  ++memory.BLOCKSMOVED;
  memory.WORDSMOVED += table.size[handle];
}

// The last block before the first gap, in address order, that holds so many words; 0 when there is none.
int findGap(const BLOCKTABLE& table, int64_t words) {
  // With a block ending at 10 and the next starting at 21, the gap is 21 - 10 - 1 = 10 words.
  for (int block = LOW; block != HIGH; block = table.next[block])
    if (table.start[table.next[block]] - endOf(table, block) - 1 >= words) return block;
  return 0;
}

void refuseInParallel(const ENGINESTATE& state, const char* routine) {
  if (INPARALLEL(state)) throw ENGINEFAULT(std::string(routine) + " inside a parallel region");
}

#ifdef TALMO_MOVE_BLOCKS
// Maps the work area at a new address and makes the old one unreadable, so that every view taken before this
// allocation fails at its next use. The last ranges stay reserved, or the system would hand them out again.
void moveWorkArea(WORKSPACE& work) {
  if (work.file < 0) return;
  static thread_local std::deque<std::pair<void*, size_t>> old;
  size_t bytes = work.size * 4;
  // Both mappings show the same file, so the contents are there without copying.
  void* fresh = mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_SHARED, work.file, 0);
  if (fresh == MAP_FAILED) return;
  mmap(work.words, bytes, PROT_NONE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE | MAP_FIXED, -1, 0);
  old.emplace_back(work.words, bytes);
  if (old.size() > 200) {
    munmap(old.front().first, old.front().second);
    old.pop_front();
  }
  work.words = static_cast<int32_t*>(fresh);
}
#else
void moveWorkArea(WORKSPACE&) {}
#endif

// The table grows with the handles in use.
[[nodiscard]] bool addHandle(MEMORYSTATE& memory) {
  // Called when no free handle is left. The new one is the next index, 3 after INTMEM, and its
  // zero link ends the free list.
  BLOCKTABLE& table = memory.table;
  int handle = int(table.start.size());
  if (handle > memory.NHANDLES) return false;
  for (auto* column : {&table.start, &table.size, &table.next, &table.previous}) column->push_back(0);
  table.free = handle;
  return true;
}

[[nodiscard]] int createBlock(ENGINESTATE& state, int type, int& count, int& handle) {
  MEMORYSTATE& memory = state.memory;
  BLOCKTABLE& table = memory.table;
  handle = 0;
  if (memory.MEMFREE < UNIT) return MEM_FULL;
  if (table.free < 1 && !addHandle(memory)) return MEM_NOHANDLE;

  int64_t words = roundedWords(type, count);
  int status = MEM_DONE;
  // More than all free memory can't fit in any gap, so the search is spared.
  int before = words <= memory.MEMFREE ? findGap(table, words) : 0;
  if (!before) {
    // Compacting gathers the free words behind the last block. If even they are too few, the block
    // gets what there is and the status says so.
    CMPACT(state);
    if (memory.MEMFREE < words) {
      status = MEM_LESS;
      words = memory.MEMFREE / UNIT * UNIT;
    }
    before = table.previous[HIGH];
  }
  count = countOf(type, words);

  handle = table.free;
  table.free = table.next[handle];
  memory.LOWFREEHANDLES = std::min(memory.LOWFREEHANDLES, --memory.NFREEHANDLES);
  // The place follows from the block before it, which is why the block is linked right behind that
  // one.
  table.start[handle] = endOf(table, before) + 1;
  table.size[handle] = int(words);
  link(table, handle, before);
  usedWords(memory, words);
  return status;
}

// Lets a block grow where it stands by moving everything behind it up; there is free memory, all at the end.
void shiftBehind(MEMORYSTATE& memory, int handle, int growth) {
  BLOCKTABLE& table = memory.table;
  // Goes from the last block down, so that each one moves into free words and not over a neighbour
  // that has yet to move.
  for (int block = table.previous[HIGH]; block != handle; block = table.previous[block])
    moveBlock(memory, block, table.start[block] + growth);
}

[[nodiscard]] int resizeBlock(ENGINESTATE& state, int type, int& count, int handle) {
  MEMORYSTATE& memory = state.memory;
  BLOCKTABLE& table = memory.table;
  if (handle >= int(table.start.size()) || table.start[handle] < 1) throw ENGINEFAULT("SETBLK");

  // Growth is the change in words and may be negative. Every branch below only makes room; size
  // and free memory are settled once at the end.
  int64_t words = roundedWords(type, count);
  int64_t growth = words - table.size[handle];
  if (growth <= 0) {
    // A smaller block leaves a hole unless it is the last one.
    if (growth < 0 && table.next[handle] != HIGH) table.compact = false;
  } else if (table.start[table.next[handle]] - table.start[handle] < words) {
    // No room behind it: the highest gap that is large enough takes the block.
    int after = HIGH;
    while (after != LOW && table.start[after] - endOf(table, table.previous[after]) - 1 <= words)
      after = table.previous[after];
    if (after != LOW) {
      int before = table.previous[after];
      moveBlock(memory, handle, endOf(table, before) + 1);
      // When the gap lies directly before the block, it just slides down and its neighbours stay
      // the same.
      if (before != handle && after != handle) {
        unlink(table, handle);
        link(table, handle, before);
      }
      table.compact = false;
    } else {
      CMPACT(state);
      if (memory.MEMFREE == 0) return MEM_FULL;
      // A block of 10 words that asks for 30 with 12 free grows by 12 to 22, and the answer is
      // MEM_LESS.
      if (memory.MEMFREE < growth) growth = memory.MEMFREE;
      shiftBehind(memory, handle, int(growth));
    }
  }
  bool less = table.size[handle] + growth < words;
  table.size[handle] += int(growth);
  usedWords(memory, growth);
  count = countOf(type, table.size[handle]);
  return less ? MEM_LESS : MEM_DONE;
}

} // namespace

void BLOCKINDEXFAULT(int64_t i, int64_t count) {
  throw ENGINEFAULT("element " + std::to_string(i) + " of a block of " + std::to_string(count));
}

bool CREATEWORKSPACE(WORKSPACE& work, int64_t words) {
  // The upper limit keeps words * 4 from overflowing.
  if (words < UNIT || words > std::numeric_limits<int64_t>::max() / 4) return false;
  words = words / UNIT * UNIT;
  int flags = MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE;
#ifdef TALMO_MOVE_BLOCKS
  // A file behind the area lets moveWorkArea map the same words at a second address.
  work.file = memfd_create("work area", 0);
  if (work.file < 0 || ftruncate(work.file, words * 4) != 0) return false;
  flags = MAP_SHARED;
#endif
  void* area = mmap(nullptr, words * 4, PROT_READ | PROT_WRITE, flags, work.file, 0);
  if (area == MAP_FAILED) return false;
  madvise(area, words * 4, MADV_HUGEPAGE); // a large model is entered many pages at a time
  work.words = static_cast<int32_t*>(area);
  work.size = words;
  return true;
}

void DELETEWORKSPACE(WORKSPACE& work) {
  if (work.words) munmap(work.words, work.size * 4);
  if (work.file >= 0) close(work.file);
  work = {};
}

void INTMEM(WORKSPACE& work, ENGINESTATE& state) {
  MEMORYSTATE& memory = state.memory;
  // A total of 0 asks for the whole area; a larger one than the area is cut to it.
  if (memory.MEMTOTAL == 0 || memory.MEMTOTAL > work.size)
    memory.MEMTOTAL = int(std::min<int64_t>(work.size, HUGECOUNT));
  memory.MEMTOTAL = memory.MEMTOTAL / UNIT * UNIT;
  memory.MEMFREE = memory.MEMLOWFREE = memory.MEMTOTAL;
  memory.WORKBASE = &work;
  memory.WORDSMOVED = 0;
  memory.BLOCKSMOVED = memory.NCOMPACTS = 0;
  // The two sentinels take handles too.
  memory.NFREEHANDLES = memory.LOWFREEHANDLES = memory.NHANDLES - 2;

  BLOCKTABLE& table = memory.table;
  for (auto* column : {&table.start, &table.size, &table.next, &table.previous}) column->assign(HIGH + 1, 0);
  table.start[LOW] = 1;
  // HIGH stands one past the last word, so the room at the end is measured like any gap: with 100
  // words, 101 - 0 - 1 = 100.
  table.start[HIGH] = memory.MEMTOTAL + 1;
  table.next[LOW] = HIGH;
  table.previous[HIGH] = LOW;
  table.free = 0;
  table.compact = true;

  // These two must outlive the reset of state.gen below, so they are put back afterwards.
  int environment = state.gen.QSENV, model = state.gen.QSMODEL;
  state.text = {};
  state.sets = {};
  state.program = {};
  state.vars = {};
  state.rows = {};
  state.gen = {};
  state.scalar = {};
  state.solution = {};
  state.stoch = {};
  state.output = {};
  state.gen.QSENV = environment;
  state.gen.QSMODEL = model;
}

int SETBLK(ENGINESTATE& state, int type, int& count, int& handle) {
  refuseInParallel(state, "SETBLK");
  if (count <= 0) {
    RLSBLK(state, handle);
    return MEM_DONE;
  }
  // Comes before the block is touched, so that nothing below works with an address in the old
  // mapping.
  moveWorkArea(*state.memory.WORKBASE);
  return handle > 0 ? resizeBlock(state, type, count, handle) : createBlock(state, type, count, handle);
}

bool SIZEBLK(ENGINESTATE& state, int type, int64_t count, int& handle) {
  if (count > HUGECOUNT) return false;
  const int64_t held = handle > 0 ? state.memory.table.size[handle] : 0;
  // Only the growth has to be free: from 10 to 30 words with 12 free, 20 is too much, and the
  // block stays as it is.
  if (roundedWords(type, count) - held > state.memory.MEMFREE) return false; // before blocks are moved for it
  int got = int(count);
  return SETBLK(state, type, got, handle) == MEM_DONE;
}

void SHRINKBLK(ENGINESTATE& state, int type, int64_t count, int& handle) {
  // Rounding can make the wanted size equal to the present one; then there is nothing to give
  // back.
  if (handle <= 0 || roundedWords(type, count) >= state.memory.table.size[handle]) return;
  // The request is smaller than the block, so a refusal can only mean a damaged state.
  if (!SIZEBLK(state, type, count, handle)) throw ENGINEFAULT("SHRINKBLK");
}

void RLSBLK(ENGINESTATE& state, int& handle) {
  if (handle <= 0) return;
  refuseInParallel(state, "RLSBLK");
  MEMORYSTATE& memory = state.memory;
  BLOCKTABLE& table = memory.table;
  if (handle >= int(table.start.size()) || table.start[handle] < 1) throw ENGINEFAULT("RLSBLK");
  // Releasing the last block leaves no hole, as its words join the free end.
  if (table.next[handle] != HIGH) table.compact = false;
  unlink(table, handle);
  memory.MEMFREE += table.size[handle];
  ++memory.NFREEHANDLES;
  // A start of 0 marks the handle as released; the tests on start below 1 rely on it.
  table.start[handle] = table.size[handle] = table.previous[handle] = 0;
  table.next[handle] = table.free;
  // The handle goes to the head of the free list and is the next one given out, so a copy kept
  // elsewhere may soon name another block.
  table.free = handle;
  handle = 0;
}

void CMPACT(ENGINESTATE& state) {
  refuseInParallel(state, "CMPACT");
  MEMORYSTATE& memory = state.memory;
  BLOCKTABLE& table = memory.table;
  if (table.compact) return;
  ++memory.NCOMPACTS;
  int64_t end = 0;
  // Ascending order makes every move go down into room already vacated. With blocks at 1 to 10 and
  // 15 to 20, the second moves to 11 and ends at 16.
  for (int block = table.next[LOW]; block != HIGH; block = table.next[block]) {
    if (table.start[block] != end + 1) moveBlock(memory, block, end + 1);
    end += table.size[block];
  }
  table.compact = true;
}

BLOCKPLACE GETBLKADDR(const ENGINESTATE& state, int handle) {
  const BLOCKTABLE& table = state.memory.table;
  if (handle <= 0) return {nullptr, 0};
  if (handle >= int(table.start.size()) || table.start[handle] < 1) throw ENGINEFAULT("GETBLKADDR");
  // The size is in words, so the caller converts it to elements. The address holds until a block
  // is next moved.
  return {wordAt(state.memory, table.start[handle]), table.size[handle]};
}
