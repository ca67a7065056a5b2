// Whether the compiled and the generated model are out of date.
#pragma once

#include "engine/core/state.h"

bool NEEDTOCOMPILE(WORKSPACE& work, ENGINESTATE& state);
bool NEEDTOGENERATE(WORKSPACE& work, ENGINESTATE& state);
