// The K best solutions of a 0/1 model, and the packed lists of names for the host.
#pragma once

#include <string>
#include <vector>

#include "engine/core/state.h"

void STOREMULTISOL(ENGINESTATE& state);
// 0 restored, 1 no memory, 2 there is no solution k.
[[nodiscard]] int RESTOREMULTISOL(ENGINESTATE& state, int k);

// The names of the generated model's variables (mode 1) or rows, without blanks.
std::vector<std::string> GETNOPT(ENGINESTATE& state, int mode);

// For the window that offers the solutions found: what each of them is worth, and the value that a scalar
// variable has in each. false: no such variable.
std::vector<double> GETMULTIMIPOBJVALS(const ENGINESTATE& state);
[[nodiscard]] bool GETMULTIMIPTRADEOFFS(ENGINESTATE& state, std::string_view name,
                                        std::vector<double>& values);
