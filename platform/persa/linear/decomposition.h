// Linear problems that are several in one: no row links their blocks, so each can be solved alone.
#pragma once

#include "platform/persa/model/model.h"

#include <functional>

namespace persa {

using BLOCKSOLVER = std::function<int(const PROBLEM&, RESULT&)>;

// Has `solver` take the blocks one after the other when PAR_DECOMPOSE wants it and there are several, else
// the whole problem. The blocks become the model's.
[[nodiscard]] int solveByBlocks(MODEL& model, const PROBLEM& problem, RESULT& result,
                                const BLOCKSOLVER& solver);

} // namespace persa
