// The lines and planes that hold the columns of terms.
#pragma once

#include "platform/persa/relaxation.h"

namespace persa {

// Adds to the relaxation what is known of the terms around a point of all columns: everything, or only what
// the point misses by more than `least`. Answers how many cuts it took.
int addCuts(const SIMPLEPROBLEM& simple, const BOUNDS& root, const BOUNDS& box, const std::vector<double>& at,
            double least, RELAXATION& relaxation);

// By how much a point misses a term on the sides where that matters.
double missOf(const SIMPLEPROBLEM& simple, const TERM& term, const std::vector<double>& at);

} // namespace persa
