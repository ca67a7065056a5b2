// From the compiled model to the model in the solver library: the driver of a generation.
#pragma once

#include "engine/core/state.h"

// Generates the model with the `nsub` submodels of `list` (0: the statements outside submodels) and leaves it
// loaded in state.gen.QSMODEL. Every failure has been reported when the answer is false.
[[nodiscard]] bool GENMODEL(ENGINESTATE& state, int nsub, const int list[]);

// Compiles and generates what is out of date; `skipped`: the generated model was still good. False when
// either failed, which has been reported.
[[nodiscard]] bool POSTCOMPILESTAGE(ENGINESTATE& state, int nsub, const int list[], bool nocompile,
                                    bool& skipped);
