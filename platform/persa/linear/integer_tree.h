// The tree that Cbc searches, set up as its own program does, but for what the caller has turned off.
#pragma once

#include "platform/persa/model/model.h"

#include <functional>
#include <vector>

class CbcModel;

namespace persa {

// Points of the search's problem whose integers are whole.
struct PLANS {
  std::vector<double> known; // empty: none
  // Hears of a better one at once: a search that is stopped may lose its last one.
  std::function<void(double value, const std::vector<double>& x)> tell;
};

// Cuts, heuristics and branching for a tree over a solved relaxation.
void setUpTree(CbcModel& tree, MODEL& model, const PLANS& plans);

// What makes Cbc faster, most of it in small problems.
void hurry(CbcModel& tree, bool isPart);

} // namespace persa
