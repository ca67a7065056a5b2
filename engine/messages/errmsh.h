// Numbered messages. A caller fills the arguments (state.errors.ERRARG, ERRVALUE, ERRTEXT, MSGBUF) and raises
// the message; what follows from the error is the caller's business.
#pragma once

#include "engine/messages/numbers.h"

struct ENGINESTATE;
struct TEXTMARK;

void ERRMSH(ENGINESTATE& state, int error);
void COMPILEERRMSG(ENGINESTATE& state, int error); // shows the model line in work, too

// Of the scanner's buffer.
TEXTMARK PLACEOF(const ENGINESTATE& state, int position);
// The text in the scanner's buffer around a position, with a mark below it.
void SHOWERRPOS(ENGINESTATE& state, int unit, int position);
void WRITEERRTEXT(ENGINESTATE& state, int unit, int error); // the line that opens a message
