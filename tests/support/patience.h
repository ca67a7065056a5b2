// How many times longer than usual a test waits: under the sanitizers all work is slow, and so it is in a
// Debug build.
#pragma once

#ifdef __SANITIZE_ADDRESS__
inline constexpr int PATIENCE = 10;
#elif !defined(NDEBUG)
inline constexpr int PATIENCE = 4;
#else
inline constexpr int PATIENCE = 1;
#endif
