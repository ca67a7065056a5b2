// The short account of a solve that stands before the solution report.
#pragma once

#include "engine/core/state.h"

void RESULTSUMMARY(ENGINESTATE& state);
