// Lists the tables of sets and attributes for a trace.
#pragma once

#include "engine/core/state.h"

void DUMPDERIVEDSETS(ENGINESTATE& state);
