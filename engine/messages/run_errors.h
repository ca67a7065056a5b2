// Messages for the statuses with which a run of instruction code ends.
#pragma once

struct ENGINESTATE;
struct WORKSPACE;

// The number of the message for a status.
int RUNERRORNUMBER(int status);

// The status of a run that ended with a message.
int STATUSOFMESSAGE(int message);

// Raises it, with the model line on which the error lies.
void COMPILEERRMSG(WORKSPACE& work, ENGINESTATE& state, int status);
