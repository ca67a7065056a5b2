// The lines and planes that hold the columns of terms.
#pragma once

#include "platform/persa/global/relaxation.h"

namespace persa {

// Adds to the relaxation what is known of the terms around a point of all columns: everything, or only what
// the point misses by more than `least`. A tangent has to raise the objective by `worth` as well, at the
// prices of the last solve. Answers how many cuts it took.
int addCuts(const SIMPLEPROBLEM& simple, const BOUNDS& box, const std::vector<double>& at, double least,
            double worth, RELAXATION& relaxation);

// How far the lines and planes of a term leave its function at a point, if its columns a and b can be in
// these ranges: what splitting one of them would mend. What tangents see to doesn't count.
double gapOf(const SIMPLEPROBLEM& simple, const TERM& term, INTERVAL a, INTERVAL b,
             const std::vector<double>& at);

} // namespace persa
