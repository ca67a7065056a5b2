// The ALTER command: replaces a text in a range of model lines.
#pragma once

#include "engine/core/state.h"

void ALTER(ENGINESTATE& state);
