// The solutions that a run has found when several are wanted (option KBESTS): one of them can become the
// current one, and any can be looked at.
#pragma once

#include <vector>

// Opens the window for them, or fills the one that is open. `objectives`: of each solution, the best first.
void offerSolutions(const std::vector<double>& objectives);
