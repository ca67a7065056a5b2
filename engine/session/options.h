// Access to the user's options by number and by name, and the SET command. The options in force are the
// fields of state.options that bear their names.
#pragma once

#include <string_view>

#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/session/option_table.h"

// An option's value, for code that walks them: a whole number, a real one, or for the hurdle both, whether it
// is set and its value.
struct OPTIONVALUE {
  int whole;
  double real;
  bool operator==(const OPTIONVALUE&) const = default;
};
OPTIONVALUE OPTIONVALUEOF(const USEROPTIONS& options, int option);
void STOREOPTION(USEROPTIONS& options, int option, OPTIONVALUE value);
void DEFAULTOPTIONS(ENGINESTATE& state);

// Number of the option whose name the first six characters are, 0 when there is none. Case counts.
int FINDOPTION(const ENGINESTATE& state, std::string_view name);
void RESETOPTION(ENGINESTATE& state, int option);

enum { OPTION_DONE = 0, OPTION_UNKNOWN = 1, OPTION_REFUSED = 2 };
// Sets an option; an integer option takes `i`, a real one `r`, HURDLE the
// flag `i` and the value `r`. Reports its own errors.
[[nodiscard]] int SETOPTIONBYNAME(ENGINESTATE& state, std::string_view name, int i, double r);

// '*' when the value is not the default, else a blank.
char OPTMARK(const USEROPTIONS& options, int option);

void DOSET(ENGINESTATE& state);
