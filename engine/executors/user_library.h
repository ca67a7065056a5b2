// The user's own function library, MYUSER.so beside the program, which computes @USER.
#pragma once

#include "engine/core/state.h"

void LOADMYUSERDLL(ENGINESTATE& state);
void CALLMYUSER(ENGINESTATE& state, int count, double* args, double& result);
void FREEMYUSERDLL(ENGINESTATE& state);
