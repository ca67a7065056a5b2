// How the values of @SPDISTTABLE belong together.
#pragma once

#include <vector>

#include "engine/core/state.h"

// The members that hold the values of each outcome, one outcome after another, from 0. Where NEED belongs to
// towns and cases, DEMAND to towns, the cases are the outcomes, in whatever order the values stand. Where the
// sets don't tell, outcome follows outcome as written. Empty: an outcome lacks a value.
std::vector<int> OUTCOMEORDER(const ENGINESTATE& state, int values, int random, int probability);
