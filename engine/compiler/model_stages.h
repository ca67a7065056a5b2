// Brings the compiled and the generated model up to date with the model text and the options.
#pragma once

#include "engine/core/state.h"

bool NEEDTOCOMPILE(WORKSPACE& work, ENGINESTATE& state);
bool NEEDTOGENERATE(WORKSPACE& work, ENGINESTATE& state);

// Compiles and generates what is out of date; `skipped`: the generated model was still good. False when
// either failed, which has been reported.
bool POSTCOMPILESTAGE(WORKSPACE& work, ENGINESTATE& state, int nsub, const int list[], bool nocompile,
                      bool& skipped);
