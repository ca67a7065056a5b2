// OPTIONTABLE: the user's settings, numbered from 1, as engine/core/options.inc lists them. The values that
// are in force stand in state.options, each under its own name.
#pragma once

#include "engine/core/option_state.h"

enum OPTIONKIND { OPTION_HURDLE = 0, OPTION_INTEGER = 1, OPTION_REAL = 2 };

// The field in which an option's value is in force.
struct OPTIONFIELD {
  int USEROPTIONS::*whole = nullptr;
  double USEROPTIONS::*real = nullptr;
  constexpr OPTIONFIELD() = default;
  constexpr OPTIONFIELD(int USEROPTIONS::*field) : whole(field) {}
  constexpr OPTIONFIELD(double USEROPTIONS::*field) : real(field) {}
};

struct OPTION {
  const char* name;
  OPTIONFIELD field;
  OPTIONKIND kind;
  double initial;
  double lower;
  double upper;     // NO_LIMIT: none
  bool regenerates; // a change makes the generated model out of date
  const char* help; // its line in HELP SET, empty for none
};

inline constexpr double NO_LIMIT = -1;
extern const OPTION OPTIONTABLE[NOPTIONS + 1]; // element 0 is unused
