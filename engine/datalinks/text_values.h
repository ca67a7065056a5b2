// Values and names of set members in text files, split by blanks, commas and line ends; "!" opens a comment.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct ENGINESTATE;

struct TEXTVALUES {
  int count = 0;                  // values and names
  std::vector<double> values;     // in their order, without the names
  std::vector<std::string> names; // in their order, in capitals
};

// Reads a file whose columns hold names where `named` says so, and at most `most` entries. 0 done, 1 the file
// cannot be opened, 2 nor read, 3 invalid input (ERRTEXT is the line), 5 more entries.
int READTEXTFILEVALUES(ENGINESTATE& state, std::string_view file, const std::vector<bool>& named, int most,
                       TEXTVALUES& found);
