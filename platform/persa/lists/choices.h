// Choices of the smaller or the greater of two values, written with IF, become MIN and MAX, which searches
// and proofs know more of. People write so what counts to the nearer of two depots, hours above forty, and
// prices that change with the amount.
#pragma once

#include "platform/persa/model/model.h"

#include <optional>

namespace persa {

// None where there is nothing to do. Columns and rows stay the same.
std::optional<PROBLEM> withExtremes(MODEL& model, const PROBLEM& problem);

} // namespace persa
