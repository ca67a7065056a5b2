// The tree that Cbc searches, set up as its own program does, but for what the caller has turned off.
#pragma once

#include "platform/persa/parameters.h"

class CbcModel;

namespace persa {

// For probing: with both of its kinds of cuts at once it cuts off optimal points of general integers.
inline constexpr int ONEKINDOFCUT = 2;

// Cuts, heuristics and branching for a tree over a solved relaxation.
void setUpTree(CbcModel& tree, const PARAMETERS& parameters);

} // namespace persa
