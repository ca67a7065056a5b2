// Numbered messages. A caller fills the arguments (state.errors.ERRARG, ERRVALUE, ERRTEXT, MSGBUF) and raises
// the message; what follows from the error is the caller's business.
#pragma once

#include "engine/messages/numbers.h"

struct ENGINESTATE;
struct WORKSPACE;

void ERRMSH(WORKSPACE& work, ENGINESTATE& state, int error);
void ERRMSH(ENGINESTATE& state, int error); // for routines that have the state alone

// The text in the scanner's buffer around a position, with a mark below it.
void SHOWERRPOS(ENGINESTATE& state, int unit, int position);
void WRITEERRTEXT(ENGINESTATE& state, int unit, int error); // the line that opens a message
