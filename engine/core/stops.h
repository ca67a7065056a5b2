// Whether the work in hand must stop.
#pragma once

struct ENGINESTATE;

// 0, or a STOP_ code, which stays until the next solve. Any thread may ask.
int POLLINTERRUPT(ENGINESTATE& state);
bool TIMELIMITREACHED(ENGINESTATE& state);
