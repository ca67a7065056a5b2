// Rows that follow from others and that a relaxation lacks: where flows mix, and where equations can be
// multiplied by a column.
#pragma once

#include "platform/persa/simple_terms.h"

namespace persa {

// Adds products and rows that every point of the problem keeps, for shares that are chosen to fit. Bounds are
// the closer for them.
void addImpliedRows(SIMPLEPROBLEM& simple);

} // namespace persa
