// Which variables belong to a part of the model: those that its statements name. A solve tells something
// about them, and about no others.
#pragma once

#include <functional>

#include "engine/core/state.h"

// Of a submodel, or of what stands outside of all (0).
const NAMEDOBJECTS& NAMEDBY(ENGINESTATE& state, int submodel);
// Calls visit( variable) for all that the submodels being solved name. The whole model also has the
// attributes that nothing names, but for those that the program gives values.
void NAMEDVARIABLES(ENGINESTATE& state, const std::function<void(int)>& visit);
// Takes down which attributes a section gives values; its words stand at the end of INSTRLIST.
void NOTEASSIGNED(ENGINESTATE& state, int first);

// What stands below a solve that it belongs to is too late, unless another one takes it up. The kind is
// ITEM_SCALAR or ITEM_ATTR for data, LATESTATEMENT::WHOLE for a statement outside of submodels.
void NOTESOLVE(ENGINESTATE& state); // of the submodels being solved
void NOTELATE(ENGINESTATE& state, int kind, int number = 0);
