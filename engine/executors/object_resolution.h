// Makes sure that a set's members exist before they are read: computes the set, its parents first.
#pragma once

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

inline constexpr int MAXSETDIM = 48; // most indices of a set

// The members of the set are known then. A failure has been reported: raise nothing more.
FAILURE RESOLVEOBJECT(ENGINESTATE& state, int set);

// The same for all direct parents of a set.
FAILURE RESOLVEOBJECTDEPS(ENGINESTATE& state, int set);

bool ISMEMBERINDEXVALID(const ENGINESTATE& state, int set, int member);

// Whether a tuple lies in the direct parents of a derived set (for a primitive one: is a member number).
bool ISTUPLEVALID(const ENGINESTATE& state, int set, const int tuple[]);
