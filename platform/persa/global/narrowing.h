// Bounds drawn closer by what rows and terms say about each other's columns.
#pragma once

#include "platform/persa/global/simple_terms.h"

namespace persa {

// Keeps every point of the problem whose objective is at most `cutoff`. Goes through all rows and terms at
// most `rounds` times, as long as it helps. False: there is no such point.
bool narrow(const SIMPLEPROBLEM& simple, BOUNDS& bounds, double cutoff, int rounds);

// Makes coefficients of 0/1 columns, by which they switch rows off, as small as the other columns allow where
// the objective is at most `cutoff`.
void shrinkSwitches(SIMPLEPROBLEM& simple, double cutoff);

// Finds the columns that are 0 where a 0/1 column is.
void findSwitches(SIMPLEPROBLEM& simple);

} // namespace persa
