// The parallel arrays of sets, variables and rows: each family is sized and grown together, its new entries
// filled with their defaults, and released with the model.
#pragma once

#include <string_view>

#include "engine/core/state.h"

// What answers false has no memory.
[[nodiscard]] bool GROWOBJECTARRAYS(ENGINESTATE& state);
[[nodiscard]] bool SIZEVARARRAYS(ENGINESTATE& state, int n);
[[nodiscard]] bool SIZEROWARRAYS(ENGINESTATE& state, int n);

// Gives variables first to last their defaults, as new ones have them.
void CLEARVARIABLES(ENGINESTATE& state, int first, int last);

// Make room for `more` further rows or variables, at least 256. Attribute elements stand at the end of the
// variable arrays and move up: their numbers, SETVARSTART and the prompt lists change.
[[nodiscard]] bool GROWROWARRAYS(ENGINESTATE& state, int more);
[[nodiscard]] bool GROWVARARRAYS(ENGINESTATE& state, int more);

// A new scalar variable: its number, 0 when there is no memory.
[[nodiscard]] int ADDSCALARVARIABLE(ENGINESTATE& state, std::string_view name);
// The variables of a set's members, unless it has them or no attributes.
[[nodiscard]] bool RESERVEVARIABLES(ENGINESTATE& state, int set);

// Brings the variables of members that were added late together with those of their set.
[[nodiscard]] bool REPACKVARARRAYS(ENGINESTATE& state, int increment);

// Makes the model a stochastic one whose last stage is at least this one.
[[nodiscard]] bool GROWTOINDEX(ENGINESTATE& state, int stage);
// Makes an ordinary model of a stochastic one.
void RLSSTOCHASTIC(ENGINESTATE& state);

// Release the generated model; the compiled and the generated model. The model text stays.
void RLSGENERATED(ENGINESTATE& state);
void RLSCOMPANDGEN(ENGINESTATE& state);
