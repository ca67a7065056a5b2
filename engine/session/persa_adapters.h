// What the engine adds to the solver library's interface, platform/persa/persa9.h, which it calls directly.
// Each function answers the library's code: 0 done.
#pragma once

#include <new>
#include <string>
#include <string_view>

#include "engine/core/fault.h"
#include "engine/core/state.h"
#include "platform/persa/persa9.h"

// Keeps the name and code of a library function that failed, for message 191.
inline void NOTELIBFAILURE(ENGINESTATE& state, std::string_view function, int code) {
  state.errors.MSGBUF = function;
  state.errors.ERRARG[1] = code;
}
[[nodiscard]] inline bool LIBFAILED(ENGINESTATE& state, std::string_view function, int code) {
  if (code != 0) NOTELIBFAILURE(state, function, code);
  return code != 0;
}

// For calls that can fail only through a fault of the engine's own, or for want of memory.
inline void LIBSURE(std::string_view function, int code) {
  if (code == persa::ERR_MEMORY) throw std::bad_alloc();
  if (code != 0) throw ENGINEFAULT(std::string(function) + ' ' + std::to_string(code));
}

struct LIBDIMENSIONS {
  int columns = 0, rows = 0;
  int linear = 0, quadratic = 0; // entries of the rows
  int nonlinearrows = 0, nonlinearobjective = 0;
};
[[nodiscard]] int QSGETDIMENSIONS_F(int model, LIBDIMENSIONS& size);

// Counts that take several calls; the count is 0 when the code is not.
[[nodiscard]] int QSgetNLPConstraintCount(int model, int& count); // constraints with nonlinear terms
[[nodiscard]] int QSgetNLPVarCount(int model, int& count);        // variables that occur nonlinearly
[[nodiscard]] int QSgetQCVarCount(int model, int& count);         // variables in quadratic terms
[[nodiscard]] int QSgetQCRowCount(int model, int& count);         // quadratic rows, the objective among them
[[nodiscard]] int QSgetObjectiveNZCount(int model, int& count);   // variables in the objective
