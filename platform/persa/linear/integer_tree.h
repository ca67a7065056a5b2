// The tree that Cbc searches, set up as its own program does, but for what the caller has turned off.
#pragma once

#include "platform/persa/model/parameters.h"

class CbcModel;

namespace persa {

// Cuts, heuristics and branching for a tree over a solved relaxation.
void setUpTree(CbcModel& tree, const PARAMETERS& parameters);

} // namespace persa
