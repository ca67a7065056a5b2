// Set hash: finds the member of a derived set by its tuple, and adds members. A tuple holds the member
// numbers in the set's primitive parents.
#pragma once

#include "engine/core/state.h"

enum [[nodiscard]] MEMBERADDITION{
    MEMBER_ADDED,     MEMBER_NOMEMORY,
    MEMBER_KNOWN,     // it is one already
    MEMBER_NOPARENTS, // a parent can't be resolved, and the reason is reported
    MEMBER_OUTSIDE,   // of the direct parents
    MEMBER_PRIMITIVE  // the set is no derived one
};
// Adds a tuple to a derived set.
MEMBERADDITION SET_HASH_ADD_MEMBER(ENGINESTATE& state, int set, const int tuple[]);

// The number of the member with this tuple, 0 when there is none; for any derived set that is resolved.
int SETHASHFIND(const ENGINESTATE& state, int set, const int tuple[]);

// Builds the hash over the members that are stored, with room for more. False: no memory.
[[nodiscard]] bool SETHASHREBUILD(ENGINESTATE& state, int set, int room = 0);

// A number that spreads tuples well over a power of two of slots.
uint64_t TUPLEHASH(const int tuple[], int n);
