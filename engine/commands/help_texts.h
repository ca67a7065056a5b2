// What HELP prints, line for line.
#pragma once

#include <string_view>

extern const std::string_view GENERALHELP;
extern const std::string_view SETHELPHEAD, SETHELPTAIL; // around the table of options

struct HELPTOPIC {
  int first, last; // commands of CMDTABLE that share the text
  std::string_view text;
};
extern const HELPTOPIC HELPTOPICS[];
extern const int NHELPTOPICS;
