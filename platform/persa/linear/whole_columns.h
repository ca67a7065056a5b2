// Continuous columns that are whole by themselves: what flows through a network, from whole sources to whole
// ends, can as well flow in whole amounts.
#pragma once

#include "platform/persa/model/model.h"

namespace persa {

// Whether each column is whole in some optimal point, together with all others of which this is said.
// Integers are not counted among them. With `besideCounts` only those of networks that share a row with an
// integer other than 0 or 1.
std::vector<bool> wholeColumns(const PROBLEM& problem, bool besideCounts = false);

} // namespace persa
