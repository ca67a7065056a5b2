// The last test of a compiled model: whether the listed members of its sets lie in their parents.
#pragma once

struct ENGINESTATE;

// False after an error, which has been reported.
[[nodiscard]] bool CHECKSPARSESETS(ENGINESTATE& state);
