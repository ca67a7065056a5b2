// Option CHKDUP: reports set members that bear the name of something in the model.
#pragma once

#include "engine/core/state.h"

void CHKDUPNAMES(ENGINESTATE& state);
