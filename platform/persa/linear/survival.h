// Clp, Cbc and their cuts are built with assertions. Where a problem leads to one, mostly by numbers that are
// far apart, the whole program would end, and with it what its user hasn't saved.
//
// So the solve is left at that place, by a jump over the packages' functions. A process of its own for each
// solve would be cleaner, but a small one takes 0.05 ms, and a process 3 ms, with a gigabyte of data 50. Nor
// could callbacks change anything in the program from there.
#pragma once

#include "platform/persa/model/model.h"

#include <functional>

namespace persa {

// Does the work. False: it came to an assertion. Nothing that it was about to do happens, nor do destructors
// run: what it had taken is lost, and what it was changing must not be used or deleted.
bool survives(const std::function<void()>& work);

// The same for a solve. What callers have set in the model is there again, whatever the solve had in its
// place.
bool survives(MODEL& model, const std::function<void()>& solve);

} // namespace persa
