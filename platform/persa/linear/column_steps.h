// Continuous columns that go in steps by themselves: what flows through a network, from whole sources to
// whole ends, can as well flow in whole amounts, and in dozens where all of these come in dozens.
#pragma once

#include "platform/persa/model/model.h"

namespace persa {

// What each column is a multiple of in some optimal point, together with all others of which this is said; 0
// where nothing is known, as of integers. With `besideCounts` only in networks that share a row with an
// integer other than 0 or 1.
std::vector<double> columnSteps(const PROBLEM& problem, bool besideCounts = false);

// The network that each continuous column is part of, as the first of its columns; -1: none. In these, each
// row has one size of coefficients for all such columns.
std::vector<int> networksOf(const PROBLEM& problem);

// What two numbers are whole multiples of; about 0 if there is no such thing.
double commonDivisor(double a, double b);

// Whether a value is some steps, but for rounding. Infinite ones are.
bool isMultiple(double value, double step);

} // namespace persa
