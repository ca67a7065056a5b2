// The last test of a compiled model: whether the listed members of its sets lie in their parents.
#pragma once

struct ENGINESTATE;

// True after an error, which has been reported.
bool CHECKSPARSESETS(ENGINESTATE& state);
