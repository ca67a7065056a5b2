// Ranks of a list of keys, with further keys that break ties.
#pragma once
#include <span>

// Gives each element its rank, 1 for the smallest key. Element e has the tie keys ties[e * columns] on; what
// compares equal in all of them gets consecutive ranks, in an order that depends on the keys alone.
void RANKVALUES(std::span<const double> keys, int columns, std::span<const double> ties,
                std::span<double> ranks);
