// Turns any text into a valid model name: letters, digits and "_", in capitals, at most 64 characters.
#pragma once

#include <string>

// Answers true when the text was a valid name already. `leaddigit` puts "_" before a leading digit.
bool NORMALIZENAME(std::string& text, bool leaddigit);

// Turns the name of a member that comes from outside the model text into capitals, and letters beyond A to Z
// into "_". False when it is no name: other signs may come from a table that is divided in another way.
[[nodiscard]] bool TAKEOUTSIDENAME(std::string& name);
