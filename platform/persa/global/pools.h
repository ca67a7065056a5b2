// Rows that follow from others and that a relaxation lacks: where flows mix, and where equations can be
// multiplied by a column.
#pragma once

#include "platform/persa/global/simple_terms.h"

namespace persa {

// Adds products and rows that every point of the problem keeps, for shares that are chosen to fit. Bounds are
// the closer for them.
void addImpliedRows(SIMPLEPROBLEM& simple);

// Keeps the qualities of pools where they can be, and tells their columns. That of an empty pool could be
// anything: a search would look for it far away, where its product with next to nothing makes a point seem
// better than any.
std::vector<int> limitQualities(SIMPLEPROBLEM& simple);

} // namespace persa
