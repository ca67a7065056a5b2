// Ends for columns that have none, by what some plan costs or how far a network can go. Beside a switch whose
// coefficient of billions stands for "no limit", Cbc takes shares of the switch for nothing; with such ends a
// small one will do.
#pragma once

#include "platform/persa/model/model.h"

#include <optional>

namespace persa {

// The problem with ends that some optimal point of its networks keeps to, such as all demand together for
// each lot of a plan. None: there are none.
std::optional<PROBLEM> withNetworkLimits(const PROBLEM& problem);

// Whether there are costs, and a row that ties columns without an end to such a switch.
bool needsCostLimits(const PROBLEM& problem);

// The problem with ends that no point comes near whose objective is as good as `value`. None: there are none.
std::optional<PROBLEM> withCostLimits(const PROBLEM& problem, double value);

} // namespace persa
