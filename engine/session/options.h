// Access to the user's options by number and by name, and the SET command. The options in force are the
// fields of state.options that bear their names; IOPTVAL and DOPTVAL are a working copy for code that walks
// them.
#pragma once

#include <string_view>

#include "engine/core/state.h"
#include "engine/session/option_table.h"

void GATHEROPTIONS(ENGINESTATE& state);  // fields to working copy
void SCATTEROPTIONS(ENGINESTATE& state); // working copy to fields
void DEFAULTOPTIONS(ENGINESTATE& state);

// Number of the option whose name the first six characters are, 0 when there is none. Case counts.
int FINDOPTION(const ENGINESTATE& state, std::string_view name);
void RESETOPTION(ENGINESTATE& state, int option);

enum { OPTION_DONE = 0, OPTION_UNKNOWN = 1, OPTION_REFUSED = 2 };
// Sets an option in the working copy and in force; an integer option takes `i`, a real one `r`, HURDLE the
// flag `i` and the value `r`. Reports its own errors.
int SETOPTIONBYNAME(ENGINESTATE& state, std::string_view name, int i, double r);

// '*' when the working copy's value is not the default, else a blank.
char OPTMARK(const ENGINESTATE& state, int option);

void DOSET(WORKSPACE& work, ENGINESTATE& state);
