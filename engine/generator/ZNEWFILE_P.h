// The structural analyser: runs every expression of the model until its rows are complete, and finds the
// variables that the model already determines.
#pragma once

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

// 0 done, else the message to raise, or MSG_REPORTED.
FAILURE STRUCK_P(ENGINESTATE& state, int nsub, const int list[]);
