// What the output statements of DATA sections write. Texts, data and figures of the run go out always, values
// that a solve has to find only when it has found them.
#pragma once

#include "engine/core/state.h"

// After a solve.
void RUNOUTPUTOPS(ENGINESTATE& state);

// At the end of a run whose CALC sections have solved, or of one that has failed: what has changed since it
// was written. What a solve has found and written stays when CALC goes wrong after it.
void RUNCHANGEDOUTPUTS(ENGINESTATE& state, bool failed);
