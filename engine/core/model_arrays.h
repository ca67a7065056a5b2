// The parallel arrays of sets, variables and rows: each family is sized and grown together, its new entries
// filled with their defaults, and released with the model.
#pragma once

#include <string_view>

#include "engine/core/state.h"

// Statuses as SETBLK's: 0 is success.
int GROWOBJECTARRAYS(WORKSPACE& work, ENGINESTATE& state);
int SIZEVARARRAYS(WORKSPACE& work, ENGINESTATE& state, int n);
int SIZEROWARRAYS(WORKSPACE& work, ENGINESTATE& state, int n);

// Gives variables first to last their defaults, as new ones have them.
void CLEARVARIABLES(WORKSPACE& work, ENGINESTATE& state, int first, int last);

// Make room for `more` further rows or variables, at least 256. Attribute elements stand at the end of the
// variable arrays and move up: their numbers, SETVARSTART and the prompt lists change.
int GROWROWARRAYS(WORKSPACE& work, ENGINESTATE& state, int more);
int GROWVARARRAYS(WORKSPACE& work, ENGINESTATE& state, int more);

// A new scalar variable: its number, 0 when there is no memory.
int ADDSCALARVARIABLE(WORKSPACE& work, ENGINESTATE& state, std::string_view name);
// The variables of a set's members, unless it has them or no attributes. 0, or 1 without memory.
int RESERVEVARIABLES(WORKSPACE& work, ENGINESTATE& state, int set);

// Brings the variables of members that were added late together with those of their set.
int REPACKVARARRAYS(WORKSPACE& work, ENGINESTATE& state, int increment);

// Makes the model a stochastic one whose last stage is at least this one. False: no memory.
bool GROWTOINDEX(WORKSPACE& work, ENGINESTATE& state, int stage);
// Makes an ordinary model of a stochastic one.
void RLSSTOCHASTIC(WORKSPACE& work, ENGINESTATE& state);

// Release the generated model; the compiled and the generated model. The model text stays.
void RLSGENERATED(WORKSPACE& work, ENGINESTATE& state);
void RLSCOMPANDGEN(WORKSPACE& work, ENGINESTATE& state);
