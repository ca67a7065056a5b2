// Where the data lie: starts that the model's own numbers suggest.
//
// Far from them a function may be flat, as the normal distribution of an amount around 1000 is next to 1, or
// have no value at all, as the logarithm of its density. But what a column is compared with stands beside it.
#pragma once

#include "platform/numerics/interval.h"
#include "platform/persa/local/nonlinear_program.h"

namespace persa {

// Whether a search that begins at the point learns nothing there: some function has no value, one beyond all
// measure, or no slope.
bool isBlindAt(PROGRAM& program, const std::vector<double>& x);

// The best of some points at which the numbers say something, others for each seed; empty: there is none.
// Columns for which the user has given a start keep it.
std::vector<double> startAmongData(PROGRAM& program, const std::vector<double>& usual, int seed);

// By column: what lies between the numbers that it is compared with; empty without any.
std::vector<INTERVAL> rangesOfData(PROGRAM& program);

} // namespace persa
