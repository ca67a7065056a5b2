// Values of the solution held, by variable and row number.
#pragma once

#include "engine/core/state.h"

// Sets a value that the reports show as zero (option CUTOFF) to 0.
void ZEROTOL(const ENGINESTATE& state, double& value);

// The value of a variable; not a number: it has none, or it is missing, as a solve has found no solution.
double READVALUE(const ENGINESTATE& state, int variable);
// The same for reports: of a model without a solution they show the point at which the solver gave up.
double SHOWNVALUE(const ENGINESTATE& state, int variable);

// Value (SHOWNVALUE) and reduced cost of a variable, not its bounds. Bit 0 of flags: small magnitudes become
// 0.
void GETVARBOUNDS(const ENGINESTATE& state, int variable, int flags, double& value, double& redcost);

// Of a row, not of a variable: its slack or surplus (the objective's value) and dual price, with the signs
// that the reports show.
void GETVARVALUE(const ENGINESTATE& state, int row, int mode, double& slack, double& dual);

// Ranges within which the basis stays the same, of a variable's objective coefficient or of a row's
// right-hand side. 0 done, 1 the solver's model does not have it: zeros, 2 no such variable or row: infinite.
int GETVARATTRVALUE(const ENGINESTATE& state, int variable, int flags, double& increase, double& decrease);
int GETROWATTRVALUE(const ENGINESTATE& state, int row, int flags, double& increase, double& decrease);

// Whether a solution status (QS_...) is that of a point that keeps all constraints.
bool ISSOLVED(int status);
// The objective's value; of a stochastic model the expected one, whichever scenario is loaded.
double OBJECTIVEVALUE(const ENGINESTATE& state);
// Whether rows, and the objective among them, have values from a solution.
bool HASSOLUTION(const ENGINESTATE& state);
// What @STATUS() says for a solution status (QS_...).
int VALUETYPECLASS(int status);
