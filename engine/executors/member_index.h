// Finds the members of a stored set that have given values at some of their indices, so that a loop inside
// others steps through the matching members only.
#pragma once

#include <cstdint>
#include <span>

#include "engine/core/state.h"

// Positions are a bit each: bit 0 the first index, bit 1 the second.
using INDEXPOSITIONS = uint64_t;

// Builds the index, unless it is there; not inside a parallel region. False: no memory, or no stored set.
[[nodiscard]] bool INDEXMEMBERS(ENGINESTATE& state, int set, INDEXPOSITIONS positions);

// The numbers of the members whose tuples agree with `tuple` at the positions, in rising order. `indexed` is
// false when there is no such index or the set has grown since: look through all members then. From any
// thread.
std::span<const int> MATCHINGMEMBERS(const ENGINESTATE& state, int set, INDEXPOSITIONS positions,
                                     const int tuple[], bool& indexed);
