// Numbers as every report prints them: PRECIS significant digits, flush right, aligned by their last digits.
#pragma once

#include <string>

struct ENGINESTATE;

// The widest cell.
inline constexpr int MAXFIELDWIDTH = 32;

// The value as a cell of `width` characters. Magnitudes up to CUTOFF print as zero. With `align` a number
// without an exponent ends four columns before the cell's end, above the mantissas of those that have one.
// A width below PRECIS + 7 gives an empty text.
std::string FORMATVALUEFIELD(const ENGINESTATE& state, double value, int width, bool align);

// A cell of a table of variables or rows, where zero has no exponent.
std::string SOLUTIONCELL(const ENGINESTATE& state, double value);
int SOLUTIONCELLWIDTH(const ENGINESTATE& state);
