// The order in which equations that need each other's variables can be solved. An element is one equation
// with the variable assigned to it.
#pragma once

#include <vector>

// For each element from 1 the elements whose variables its equation holds: list[start[e]] to
// list[start[e + 1] - 1].
struct DEPENDENCIES {
  std::vector<int> start, list;
  int count() const { return static_cast<int>(start.size()) - 2; }
};

// Elements by position, and the first position of each block of elements that must be solved together; all
// from 1.
struct BLOCKSEQUENCE {
  std::vector<int> order, start;
  int blocks() const { return static_cast<int>(start.size()) - 1; }
};

// Blocks so that each needs only the variables of the blocks before it and its own.
BLOCKSEQUENCE BLOCKORDER(const DEPENDENCIES& needs);

// Regroups them: first single elements that need no larger block, then the larger ones and whatever feeds
// them, then the single elements that are left.
void REORDERBLOCKS(const DEPENDENCIES& needs, BLOCKSEQUENCE& blocks);
