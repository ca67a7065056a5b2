// The set loops that are open while instruction code runs, and their indices. Every reader of the code runs
// its loops through this, so that all of them visit the same members in the same order.
//
//   case OP_SETUP:   if (!loops.open(state, code, position)) ...too many...; position += 2; break;
//   case OP_GETNEXT: position = loops.next() ? position + 2 : JUMPTARGET(code, position + 1); break;
//   case OP_POPSET:  loops.close(); position += 1; break;
//
// A loop whose head compares its indices with those of the loops around it steps through the matching members
// only. The condition still runs for them, so nothing depends on it but the time.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/blocks.h"

// How many entries the instruction at a position takes from the stack, -1 when that cannot be told.
int STACKPOPS(const ENGINESTATE& state, const VIEW<int>& code, int position);

// Gives the loops of all expressions the member indexes that they step by, so that they need none to be made
// inside a parallel region. The sets must be known.
void INDEXLOOPS(ENGINESTATE& state);

class SETLOOPS {
public:
  static constexpr int MAXLOOPS = 20, MAXINDICES = 60;

  // Opens the loop whose SETUP stands at the position; the set's members must be known. False: too many loops
  // or indices.
  [[nodiscard]] bool open(const ENGINESTATE& state, const VIEW<int>& code, int position);
  // Puts the next member's indices in place; false when there is none.
  bool next() {
    LOOP& loop = loops_[depth_];
    if (++loop.step > loop.steps) return false;
    if (loop.plain) {
      INDEXSTACK[loop.first] = loop.step;
      return true;
    }
    step(loop);
    return true;
  }
  // The innermost loop, just opened, visits only these members of those that it would visit, from 1.
  void visit(int first, int last);
  void close() { NINDEX = loops_[depth_--].first - 1; }
  // To be called after anything that may have moved blocks while loops are open.
  void refresh(const ENGINESTATE& state);

  struct LOOP {
    int set;
    int dimension;
    int first;          // place of its first index
    int step, steps;    // members visited, and to visit
    bool plain;         // a primitive set from its first member to its last
    uint64_t fixed;     // indices that stay the same, a bit each
    const int* tuples;  // of a set that stores them; null: all combinations
    const int* members; // numbers of those to visit; null: all
  };
  LOOP& innermost() { return loops_[depth_]; }
  const LOOP& innermost() const { return loops_[depth_]; }
  // The number of the member that the innermost loop is at.
  int member() const {
    const LOOP& loop = loops_[depth_];
    if (loop.dimension == 0) return INDEXSTACK[loop.first];
    if (loop.members) return loop.members[loop.step - 1];
    if (loop.tuples || !loop.fixed) return loop.step;
    int before = 0; // of all combinations
    for (int i = 0; i < loop.dimension; ++i)
      before = before * sizes(loop)[i] + INDEXSTACK[loop.first + i] - 1;
    return before + 1;
  }

  // The number of the stored set's member with these indices, if an open loop stands there, else 0.
  int memberAt(int set, const double indices[]) const {
    for (int level = depth_; level > 0; --level) {
      const LOOP& loop = loops_[level];
      if (loop.set != set || !loop.tuples || loop.step < 1) continue;
      int i = 0;
      while (i < loop.dimension && INDEXSTACK[loop.first + i] == indices[i]) ++i;
      if (i == loop.dimension) return loop.members ? loop.members[loop.step - 1] : loop.step;
    }
    return 0;
  }

  int depth() const { return depth_; }
  int set(int level) const { return loops_[level].set; } // of the loop at a level, from 1

  ENGINESTATE* indexer = nullptr; // set where a missing member index may be made: not in parallel regions
  int NINDEX = 0;                 // open indices
  int INDEXSTACK[MAXINDICES + 1] = {}; // their values, from 1; a caller may put those of a row there first

  // An index of a loop that its head compares with one outside it, or with a number.
  struct FIXED {
    int place; // among the loop's own indices, from 0
    int outer; // place of the other index on the stack, 0 = number
    int number;
  };

private:
  struct HEAD { // what is known about a loop's head
    int position = 0;
    int visits = 0;
    std::vector<FIXED> fixed;
  };
  void step(LOOP& loop);
  void findTuples(const ENGINESTATE& state, LOOP& loop);
  void fix(const ENGINESTATE& state, LOOP& loop, const HEAD& head);
  // Members of each index's set, where a loop runs over all combinations.
  const int* sizes(const LOOP& loop) const { return sizes_ + loop.first; }

  int depth_ = 0;
  LOOP loops_[MAXLOOPS + 1];
  int sizes_[MAXINDICES + 1] = {};
  HEAD heads_[16]; // the last ones met, by position
};
