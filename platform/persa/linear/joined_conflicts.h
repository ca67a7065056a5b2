// Rows that let only one of two 0/1 columns be 1, joined to rows that say so of as many as possible. People
// write the rules of a roster or a timetable in pairs; joined, they leave far less between the whole points.
#pragma once

#include "platform/persa/model/model.h"

#include <optional>

namespace persa {

// The problem with such rows where the first of each stood; those that add nothing to them state nothing any
// more. None: there are none to join. Adds to the effort what it took to find out.
std::optional<PROBLEM> withJoinedConflicts(const PROBLEM& problem, double& effort);

} // namespace persa
