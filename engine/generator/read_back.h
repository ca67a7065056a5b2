// The model as the solver library holds it, read back as a matrix by columns into state.gen.RB...
#pragma once

#include "engine/core/state.h"

// 0 done, 1 no memory, 2 a library call failed: MSGBUF and ERRARG name it.
int GETSOLVERMODEL(ENGINESTATE& state);
void RLSREADBACKBLKS(ENGINESTATE& state);
