// Other models that the solver library makes of the generated one, as text of the modelling language.
#pragma once

#include <string_view>

#include "engine/core/state.h"

// Lists the text of a model that the library has derived, and ends that model. `keep`: the text becomes the
// model text; statements of the model don't do that, because the compiler is still reading it.
void SHOWDERIVEDMODEL(ENGINESTATE& state, int model, std::string_view title, bool keep);

// The dual of a linear program.
void DUALMODEL(ENGINESTATE& state, bool keep);

// Of a stochastic model: all its scenarios at once as an ordinary model, or one of them, from 1.
void DETEQMODEL(ENGINESTATE& state, bool keep);
void SCENARIOMODEL(ENGINESTATE& state, int scenario, bool keep);

// The matrix as three sets with their data, and a model over them. false: the model is not linear, or the
// library failed, which has been reported.
[[nodiscard]] bool VECTORIZEDMODEL(ENGINESTATE& state);
