// How many threads the engine may use.
#pragma once

#include "engine/core/state.h"

// Whether several threads of the engine's are at work here. A program may run its sessions in a parallel loop
// of its own.
bool INPARALLEL(const ENGINESTATE& state);

// Threads for every parallel loop of the engine.
int GETNUMTHREADS(const ENGINESTATE& state);
