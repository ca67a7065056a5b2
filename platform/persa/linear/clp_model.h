// Linear problems as objects of Clp, shared by everything that solves them. Clp ends the process over some
// problems and answers others wrongly. What is done about it stands here and in clp_answers.h, under a line
// that says what Clp does. Where one says "not seen lately", no test fails without it, nor did some 1,000
// random models.
#pragma once

#include "platform/persa/model/solvers.h"

#include <ClpSimplex.hpp>

namespace persa {

// Limits as Clp knows them. One at the wrong infinity is none: `isAnswered` has seen it.
inline double clpLower(double value, double most = INFINITE) {
  return std::abs(value) < most ? value : -COIN_DBL_MAX;
}
inline double clpUpper(double value, double most = INFINITE) {
  return std::abs(value) < most ? value : COIN_DBL_MAX;
}

// Clp minimises the objective times this.
double costFactor(const PROBLEM& problem);

// Whether Clp can't reckon with a cost, a coefficient or a constant.
bool isSteep(double value);

// Whether the problem has bounds at the wrong infinity or steep numbers: then the result has its status.
bool isAnswered(const PROBLEM& problem, RESULT& result);

// For a problem that no solver has survived: names the row, or the objective, with the largest number.
void giveUp(const PROBLEM& problem, RESULT& result);

// Loads a linear problem. Unless `asWritten`, rows of tiny coefficients are scaled up: readClp takes that
// back.
void loadClp(ClpSimplex& clp, const PROBLEM& problem, bool asWritten = false);

// Prices below this part of the costs from which they come are rounding errors.
inline constexpr double PRICENOISE = 1e-13;

// Silence, tolerances, limits, pricing, and the model's callback, which hears of the objective divided by the
// factor.
void prepareClp(ClpSimplex& clp, MODEL& model, double factor = 1);

// Has the model's callback called while Clp runs, also in copies of it. It can stop Clp, but for short last
// steps; so does a limit to the model's effort. With figures it hears of this run alone; counting, of the
// iterations of a whole search.
enum LISTENING { WITHFIGURES, COUNTING, PATIENTLY, QUIETLY };
void listenTo(ClpSimplex& clp, MODEL& model, LISTENING how, double limit = INFINITE, double factor = 1);

// Whether the coefficients are so far apart that Clp's presolve can't be trusted with all it does.
bool isWide(const ClpSimplex& clp);

// Adds columns by which the rows may be missed where they have a limit, at a price. Tells the first one of
// each row, and behind them the number of all columns.
std::vector<int> letRowsMiss(ClpSimplex& clp, double price);

// Solves; method as in solveLinear. Returns a status; model.stopCode says why it stopped early. An optimum
// has prices that leave nothing to gain, what is unbounded has a point and a way on from it, and of what is
// infeasible either prices say so, or a second search that looks for nothing but a point.
int runClp(ClpSimplex& clp, MODEL& model, int method);

// From the optimal basis of a similar problem a few steps lead to that of this one. False: they didn't, and
// the basis is gone.
bool runNearby(ClpSimplex& clp);

// More than a solve takes that comes to an end. Where amounts in billions can't be as exact as asked for, Clp
// goes on for ever.
inline int enoughIterations(const ClpSimplex& clp) {
  return 1000 + 10 * (clp.numberRows() + clp.numberColumns());
}

// The simplex methods alone, from any basis. They return their iterations.
int runDual(ClpSimplex& clp);
int runPrimal(ClpSimplex& clp, bool fromPoint = false);
// The same from nothing, for a large problem that becomes much smaller by simple steps beforehand.
int runPresolved(ClpSimplex& clp);

// Reads point, duals, reduced costs and basis, in the user's signs.
void readClp(const ClpSimplex& clp, const PROBLEM& problem, RESULT& result);

} // namespace persa
