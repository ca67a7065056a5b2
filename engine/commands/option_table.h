// OPTIONTABLE: the 134 user settings, numbered from 1 in this order. The values that are in force stand in
// state.options, each under its own name.
#pragma once

enum OPTIONKIND { OPTION_HURDLE = 0, OPTION_INTEGER = 1, OPTION_REAL = 2 };

struct OPTION {
  const char* name;
  OPTIONKIND kind;
  double initial;
  double lower;
  double upper;     // NO_LIMIT: none
  bool regenerates; // a change makes the generated model out of date
  const char* help; // its line in HELP SET, empty for none
};

inline constexpr double NO_LIMIT = -1;
inline constexpr int NOPTIONS = 134;
extern const OPTION OPTIONTABLE[NOPTIONS + 1]; // element 0 is unused
