// Totals: columns with a cost that an equation defines, as in MIN = TOTAL; TOTAL = @SUM( ...). Such an
// objective says next to nothing to Clp and Cbc. With a multiple of the equation added to it, what the total
// consists of has the costs, and all else stays as it is but the equation's price.
#pragma once

#include "platform/persa/model/model.h"

#include <optional>

namespace persa {

// The problem with costs where they arise, and what the rows' prices lack then. None: they are there already.
std::optional<PROBLEM> withSpreadCosts(const PROBLEM& problem, std::vector<double>& missingPrices);

} // namespace persa
