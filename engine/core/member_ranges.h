// Member ranges such as MON..FRI, JAN2020..MAR2021 or X1..X10.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The number of members from `first` to `last`, -1 when the two do not form a range.
int64_t RANGESIZE(std::string_view first, std::string_view last);

// Appends the members, in capitals; only for ends that form a range.
void RANGEEXPAND(std::string_view first, std::string_view last, std::vector<std::string>& members);
