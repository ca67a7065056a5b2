// Prices that slopes leave open.
//
// Where nothing flows through a pool, its quality may be anything, and each flow wants another: no slope at
// the point tells what the flow costs. Where more rows hold than are needed to tell where the point is, many
// sets of prices fit. Then each price is what a small step brings: more of a column, or a larger number on
// the right of a row.
#pragma once

#include "platform/persa/model/solvers.h"

namespace persa {

// Measures the prices of a small problem's proven optimum if its slopes leave some open.
void measureOpenPrices(const MODEL& model, const PROBLEM& problem, RESULT& result);

} // namespace persa
