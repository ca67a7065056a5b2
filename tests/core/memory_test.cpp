/*
 * Tests the allocator that deals out blocks of a workspace by handle: first rounding, shortage and
 * stale handles with small fixed areas, then a long random run beside a model in ordinary memory.
 * Blocks may move, so the run fetches a block's words through its handle in every step.
 */
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "engine/core/fault.h"
#include "engine/core/state.h"

namespace {

struct Area {
  explicit Area(int words, int handles = 100000) {
    EXPECT_TRUE(CREATEWORKSPACE(work, words));
    // Set before INTMEM, so that the limit holds when the area is set up.
    state.memory.NHANDLES = handles;
    INTMEM(work, state);
  }
  ~Area() { DELETEWORKSPACE(work); }
  // The comma gives back count after SETBLK has rounded it or cut it, so callers see what was
  // granted.
  int set(int type, int count, int& handle) { return status = SETBLK(state, type, count, handle), count; }
  WORKSPACE work;
  ENGINESTATE state;
  int status = 0;
};

TEST(Memory, RoundsRequestsAndCutsThemToWhatIsFree) {
  Area area(100);
  int text = 0, number = 0, rest = 0, none = 0;
  EXPECT_EQ(area.set(1, 1, text), 8);
  EXPECT_EQ(area.set(2, 3, number), 4);
  // 8 characters take 2 of the 100 words and 4 numbers take 4; the 94 left hold 47 items of two
  // words.
  EXPECT_EQ(area.set(6, 1000, rest), 47);
  EXPECT_EQ(area.status, MEM_LESS);
  EXPECT_EQ(area.set(2, 1, none), 1);
  EXPECT_EQ(area.status, MEM_FULL);
  EXPECT_EQ(none, 0);
  EXPECT_EQ(area.state.memory.MEMLOWFREE, 0);

  int kept = rest;
  EXPECT_FALSE(SIZEBLK(area.state, 6, 60, rest));
  EXPECT_EQ(rest, kept);
  RLSBLK(area.state, rest);
  EXPECT_EQ(rest, 0);
  // The released handle is still in this copy, and using it again must be noticed.
  EXPECT_THROW(RLSBLK(area.state, kept), ENGINEFAULT);
}

TEST(Memory, RunsOutOfHandles) {
  Area area(1000, 4);
  int a = 0, b = 0, c = 0;
  area.set(2, 1, a);
  area.set(2, 1, b);
  area.set(2, 1, c);
  // Words are plentiful here; it is the handles that are used up, and releasing one makes room
  // again.
  EXPECT_EQ(area.status, MEM_NOHANDLE);
  RLSBLK(area.state, a);
  area.set(2, 1, c);
  EXPECT_EQ(area.status, MEM_DONE);
}

#ifdef TALMO_MOVE_BLOCKS
constexpr int STEPS = 3000; // each moves the whole area
#else
constexpr int STEPS = 100000;
#endif

// A long random run against a map of what each block must hold.
TEST(Memory, KeepsContentsThroughAnyRun) {
  Area area(20000, 200);
  std::mt19937 random(7);
  std::map<int, std::vector<int>> model;
  auto below = [&](int n) { return int(random() % n); };
  for (int step = 0; step < STEPS; ++step) {
    int action = below(10);
    auto any = model.begin();
    if (!model.empty()) std::advance(any, below(int(model.size())));
    // Of ten steps, about four create a block, three resize one, two release one and one compacts
    // the area.
    if (action < 4 || model.empty()) {
      int handle = 0, count = area.set(2, below(500), handle);
      if (handle) model[handle].assign(count, 0);
    } else if (action < 7) {
      int handle = any->first, count = area.set(2, 1 + below(900), handle);
      // A full area leaves the block as it was; a request that was merely cut returns the smaller
      // count.
      if (area.status != MEM_FULL) any->second.resize(count, 0);
    } else if (action < 9) {
      // Copied first, as erasing ends the iterator.
      int handle = any->first;
      model.erase(any);
      RLSBLK(area.state, handle);
    } else {
      CMPACT(area.state);
    }
    int64_t used = 0;
    for (auto& [handle, values] : model) {
      BLOCK<int> block{handle};
      auto words = ints(area.state, block);
      ASSERT_GE(words.size(), int64_t(values.size())) << "step " << step;
      used += words.size();
      if (values.empty()) continue;
      // The first, the last and one word between stand for the block.
      for (size_t i : {size_t{0}, values.size() / 2, values.size() - 1}) {
        // 0 stands for a word the test has not written yet, so it isn't compared. Written values
        // are at least 1.
        if (values[i]) {
          ASSERT_EQ(words[i + 1], values[i]) << "step " << step;
        }
        words[i + 1] = values[i] = 1 + below(1 << 30);
      }
    }
    // Every word belongs to a block or is free, so a leak shows in the step that causes it.
    ASSERT_EQ(used + area.state.memory.MEMFREE, area.state.memory.MEMTOTAL) << "step " << step;
  }
}

} // namespace
