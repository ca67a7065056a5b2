// What the engine adds to the solver library's interface, platform/persa/persa9.h, which it calls directly.
// Each function answers the library's code: 0 done.
#pragma once

#include <string_view>

#include "engine/core/state.h"
#include "platform/persa/persa9.h"

// Keeps the name and code of a library function that failed, for message 191. The answer is whether it did.
inline bool LIBFAILED(ENGINESTATE& state, std::string_view function, int code) {
  if (code == 0) return false;
  state.errors.MSGBUF = function;
  state.errors.ERRARG[1] = code;
  return true;
}

struct LIBDIMENSIONS {
  int columns = 0, rows = 0;
  int linear = 0, quadratic = 0; // entries of the rows
  int nonlinearrows = 0, nonlinearobjective = 0;
};
int QSGETDIMENSIONS_F(int model, LIBDIMENSIONS& size);

// Counts that take several calls; the count is 0 when the code is not.
int QSgetNLPConstraintCount(int model, int& count); // constraints with nonlinear terms
int QSgetNLPVarCount(int model, int& count);        // variables that occur nonlinearly
int QSgetQCVarCount(int model, int& count);         // variables in quadratic terms
int QSgetQCRowCount(int model, int& count);         // rows with quadratic terms, the objective among them
int QSgetObjectiveNZCount(int model, int& count);   // variables in the objective
