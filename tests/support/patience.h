// How many times longer than usual a test waits: under the sanitizers all work is slow.
#pragma once

#ifdef __SANITIZE_ADDRESS__
inline constexpr int PATIENCE = 10;
#else
inline constexpr int PATIENCE = 1;
#endif
