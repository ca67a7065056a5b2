// Logarithms of products become sums of logarithms. People write a likelihood as the logarithm of the product
// of many densities, which leaves what numbers can hold long before its logarithm is large.
#pragma once

#include "platform/persa/model/model.h"

#include <optional>

namespace persa {

// None where there is nothing to do. Columns and rows stay the same.
std::optional<PROBLEM> withSumsOfLogarithms(MODEL& model, const PROBLEM& problem);

} // namespace persa
