// Member ranges such as MON..FRI, JAN2020..MAR2021 or X1..X10.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

// The number of members from `first` to `last`, -1 when the two do not form a range.
int64_t RANGESIZE(std::string_view first, std::string_view last);

// Hands over the members in their order, in capitals, until `take` answers other than 0, which is the result.
[[nodiscard]] int RANGEEXPAND(std::string_view first, std::string_view last,
                              const std::function<int(std::string_view)>& take);
