// The tree that Cbc searches, set up as its own program does, but for what the caller has turned off.
#pragma once

#include "platform/persa/model/model.h"

class CbcModel;

namespace persa {

// Cuts, heuristics and branching for a tree over a solved relaxation.
void setUpTree(CbcModel& tree, MODEL& model);

} // namespace persa
