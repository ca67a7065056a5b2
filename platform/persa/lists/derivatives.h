// First and second derivatives of the functions that instruction lists are made of.
#pragma once

namespace persa {

// More arguments than this have only a function that chooses one of them, or a user's own.
inline constexpr int MAXARGUMENTS = 4;

// Fills first[i] and, unless null, second (the lower triangle by rows) for a function whose value at
// `argument` is known. Arguments whose bit in `variable` is 0 are constants: their derivatives are 0. Where a
// function jumps or bends, it is the derivative of one side; not-a-number or infinite where there is none.
void derive(int opcode, const double* argument, int count, unsigned variable, double value, double* first,
            double* second);

} // namespace persa
