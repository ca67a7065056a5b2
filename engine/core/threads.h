// How many threads the engine may use.
#pragma once

#include "engine/core/state.h"

// Threads for every parallel loop of the engine.
int GETNUMTHREADS(const ENGINESTATE& state);
