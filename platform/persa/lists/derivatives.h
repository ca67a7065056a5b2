// First and second derivatives of the functions that instruction lists are made of.
#pragma once

namespace persa {

// Fills first[i] and, unless null, second (the lower triangle by rows) for a function whose value at
// `argument` is known. Those that are not `variable` are constants: their derivatives are 0. Where a function
// jumps or bends, it is the derivative of one side; not-a-number or infinite where there is none.
// The arguments are moved on the way, and put back.
void derive(int opcode, double* argument, int count, const char* variable, double value, double* first,
            double* second);

} // namespace persa
