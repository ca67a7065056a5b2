// Formats that users write for numbers and texts, such as '%8.2f' or '12s'.
#pragma once

#include <string>
#include <string_view>

// The format as the model writes it, with its "%" in place and cut to 31 characters.
std::string OUTPUTFORMAT(std::string_view text);

// Checks a format and puts its letters right: one conversion of a number (or of a text), widths below 100 and
// nothing else. Only what passes may reach the two routines below.
[[nodiscard]] bool FIXCFORMAT(std::string& format, bool numeric);

std::string SPRINTFDBL(const std::string& format, double value);
std::string SPRINTFC(const std::string& format, const std::string& text);

// Whether an argument says that there is none.
bool ISNONE(std::string_view text);
