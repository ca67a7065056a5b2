// Functions that bend, written with more columns and rows instead, where that says the same: a greatest value
// that a minimum presses down is the least column above all its arguments.
#pragma once

#include "platform/persa/model/model.h"

#include <optional>

namespace persa {

// Replaces ABS, MAX and MIN where it can. The new columns and rows stand behind the problem's own. With
// `hopeful` also where nothing presses, as in an equation: then a solution counts only if it solves the
// problem itself. None: nothing to replace.
std::optional<PROBLEM> withoutKinks(MODEL& model, const PROBLEM& problem, bool hopeful);

} // namespace persa
