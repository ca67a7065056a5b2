// The set loops that are open while instruction code runs, and their indices. Every reader of the code runs
// its loops through this, so that all of them visit the same members in the same order.
//
//   case OP_SETUP:   if (!loops.open(work, state, code, position)) ...too many...; position += 2; break;
//   case OP_GETNEXT: position = loops.next() ? position + 2 : JUMPTARGET(code, position + 1); break;
//   case OP_POPSET:  loops.close(); position += 1; break;
#pragma once

#include "engine/core/blocks.h"

class SETLOOPS {
public:
  static constexpr int MAXLOOPS = 20, MAXINDICES = 60;

  // Opens the loop whose SETUP stands at the position; the set's members must be known. False: too many loops
  // or indices. Members whose indices the tests at the loop's head exclude anyway may be stepped over.
  bool open(WORKSPACE& work, const ENGINESTATE& state, const VIEW<int>& code, int position);
  // Puts the next member's indices in place; false when there is none.
  bool next() {
    LOOP& loop = loops_[depth_];
    if (++loop.member > loop.members) return false;
    if (loop.dimension == 0) {
      INDEXSTACK[loop.first] = loop.member;
      return true;
    }
    return step(loop);
  }
  void close();
  // To be called after anything that may have moved blocks while loops are open.
  void refresh(WORKSPACE& work, const ENGINESTATE& state);

  int depth() const { return depth_; }
  int set(int level) const { return loops_[level].set; } // of the loop at a level, from 1

  int NINDEX = 0;                      // open indices
  int INDEXSTACK[MAXINDICES + 1] = {}; // their values, from 1; a caller may put those of a row there first

private:
  struct LOOP {
    int set;
    int dimension;     // 0 for a primitive set
    int first;         // place of its first index
    int member;        // number of the current member
    int members;       // their count
    const int* tuples; // of a set that stores them; null: all combinations
  };
  bool step(LOOP& loop);

  int depth_ = 0;
  LOOP loops_[MAXLOOPS + 1];
  int sizes_[MAXINDICES + 1] = {}; // members of each index's set, where a loop runs over all combinations
};
