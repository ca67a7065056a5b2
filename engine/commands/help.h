// The texts of HELP.
#pragma once

#include "engine/core/state.h"

// The help of a command by its number in CMDTABLE, the general text below 1.
void PRINTHELP(ENGINESTATE& state, int topic, int unit);
