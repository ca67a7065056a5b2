// Makes sure that a set's members exist before they are read: computes the set, its parents first.
#pragma once

#include "engine/core/state.h"

inline constexpr int MAXSETDIM = 48; // most indices of a set

// 0 when the members of the set are known, 1 after an error, which is reported: raise nothing more.
[[nodiscard]] int RESOLVEOBJECT(ENGINESTATE& state, int set);

// The same for all direct parents of a set.
[[nodiscard]] int RESOLVEOBJECTDEPS(ENGINESTATE& state, int set);

bool ISMEMBERINDEXVALID(const ENGINESTATE& state, int set, int member);

// Whether a tuple lies in the direct parents of a derived set (for a primitive one: is a member number).
bool ISTUPLEVALID(const ENGINESTATE& state, int set, const int tuple[]);
