// Clp, Cbc and their cuts are built with assertions. Where a problem leads to one, mostly by numbers that are
// far apart, the whole program would end, and with it what its user hasn't saved.
#pragma once

#include <functional>

namespace persa {

// Does the work. False: it came to an assertion. Nothing that it was about to do happens, nor do destructors
// run: what it had taken is lost, and what it was changing must not be used or deleted.
bool survives(const std::function<void()>& work);

} // namespace persa
