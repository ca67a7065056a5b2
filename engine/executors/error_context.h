// What a run tells about an error (ERRCTX), and the state's error words that ERRMSH prints with a message.
// Runs on several threads keep a record each; only the one that is reported is put into the state.
#pragma once

#include "engine/core/state.h"

// Copies what the record holds; empty texts leave the state as it is, numbers and values of 0 too unless the
// record says that they count.
void PUTERRORCONTEXT(ENGINESTATE& state, const ERRCTX& record);
// The reverse: what a routine has left in the state.
void ERRCONTEXTCOPY(ENGINESTATE& state, ERRCTX& record);
