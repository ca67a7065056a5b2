// Functions that bend or jump, written as linear rows with integers: the greatest of some values is one of
// them and none is above it.
#pragma once

#include "platform/persa/model/model.h"

namespace persa {

struct LINEARISATION {
  std::shared_ptr<PROBLEM> problem; // null: there was nothing to do
  bool hasAssumedBounds = false;    // PAR_LINEARBIGM stands where the model has no bounds
};

// Makes linear what it can, as PAR_LINEARISE says: 2 ABS, MAX and MIN, 3 also IF, comparisons and logic. New
// columns and rows stand behind the problem's own.
LINEARISATION linearise(MODEL& model, const PROBLEM& problem);

// Whether the result may come from the assumed bounds alone.
bool reachesAssumedBounds(const MODEL& model, const RESULT& result);

// A value that need only be held on one side may leave a row less slack than it has. And with assumed bounds
// nothing is proven.
void restoreBends(MODEL& model, RESULT& result);

} // namespace persa
