// What HELP prints, line for line.
#pragma once

#include <string_view>

extern const std::string_view GENERALHELP;
extern const std::string_view SETHELPHEAD, SETHELPTAIL; // around the table of options

struct HELPTOPIC {
  std::string_view words; // the commands that it is about, with blanks between them
  std::string_view text;
};
extern const HELPTOPIC HELPTOPICS[];
extern const int NHELPTOPICS;
