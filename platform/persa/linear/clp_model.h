// A problem as an object of Clp, shared by everything that solves linear programs.
#pragma once

#include "platform/persa/model/solvers.h"

#include <ClpSimplex.hpp>

namespace persa {

inline double clpBound(double value) {
  return value >= INFINITE ? COIN_DBL_MAX : value <= -INFINITE ? -COIN_DBL_MAX : value;
}

// Clp ends the process over bounds at the wrong infinity, and over coefficients and costs beyond reason.
// Whether the problem is one of these: then the result has its status.
bool isAnswered(const PROBLEM& problem, RESULT& result);

// Loads a linear problem. Clp always minimises: costs and constant are those of sense x objective. Unless
// `whole`, rows that never matter may be empty.
void loadClp(ClpSimplex& clp, const PROBLEM& problem, bool whole = false);

// Silence, tolerances, limits, pricing, and a handler through which the model's callback can stop Clp.
void prepareClp(ClpSimplex& clp, MODEL& model);

// Solves; method as in solveLinear. Returns a status; model.stopCode says why it stopped early.
int runClp(ClpSimplex& clp, MODEL& model, int method);

// Reads point, duals, reduced costs and basis, in the user's signs.
void readClp(const ClpSimplex& clp, const PROBLEM& problem, RESULT& result);

} // namespace persa
