// The solvers, each an entry that takes a problem and leaves a result.
//
// `problem` is the model's own or one derived from it (with columns and rows added behind the model's);
// parameters, starting points and callbacks are the model's. Each entry fills `result` for the whole of
// `problem`, in the user's signs, keeps model.progress up to date, asks `mustStop` often, and returns 0 or an
// error code; ERR_STOPPED, ERR_TIMELIMIT and ERR_ITERLIMIT leave what was found so far in the result. Whoever
// wants no more than the result may drop the code: its status tells enough, and model.stopCode keeps the
// reason.
#pragma once

#include "platform/persa/model/model.h"

namespace persa {

// Without a starting value a column starts here, where few functions have a pole or a flat place.
inline constexpr double USUALSTART = 1.2345678806304932;
// Whether the user has given it one.
inline bool hasStart(const MODEL& model, int column) {
  const std::vector<double>& start = model.start;
  return column < int(start.size()) && !std::isnan(start[column]) && start[column] != USUALSTART;
}

// Clp. Method: 0 free, 1 primal, 2 dual, 3 barrier. Integers count as continuous. Where the result has a
// basis, that of a similar problem, it starts from there.
[[nodiscard]] int solveLinear(MODEL& model, const PROBLEM& problem, int method, RESULT& result);

// Cbc, with duals from a last linear solve with the integers fixed.
[[nodiscard]] int solveLinearInteger(MODEL& model, const PROBLEM& problem, RESULT& result);

// Ipopt, under a branch and bound when the problem has integers: quadratic and nonlinear problems, from
// model.start. Who wants a proof gets one where the problem consists of functions that proofs know, else the
// best of many starts.
[[nodiscard]] int solveNonlinear(MODEL& model, const PROBLEM& problem, RESULT& result);

inline bool wantsProof(const MODEL& model) {
  return model.global || model.parameters.whole(PAR_USEGLOBAL);
}

// The model's own problem, with helpers where it has semicontinuous columns, sets or forbidden points, by
// whichever of these fits.
[[nodiscard]] int solveMixed(MODEL& model, RESULT& result);

// The duals of an integer solution are those of the problem that is left when its discrete choices are fixed.
[[nodiscard]] int solveFixed(MODEL& model, RESULT& fixed);
PROBLEM withoutIntegers(PROBLEM problem);
PROBLEM withFixedIntegers(const PROBLEM& problem, const std::vector<double>& x); // where x has them

// A stochastic model: the result's point is that of the first scenario, model.stochastic.found has the
// others.
[[nodiscard]] int solveStochastic(MODEL& model, RESULT& result);

// Marks the model as working for as long as it lives: callbacks may run, nothing may change. After `seconds`
// (-1: never) mustStop ends the work.
class WORKING {
public:
  WORKING(MODEL& model, int seconds);
  ~WORKING();
  WORKING(const WORKING&) = delete;

private:
  MODEL& model;
};

// Calls the model's callback when it is time to (at least four times a second, always with `now`) and looks
// at the clock. True: end the work; model.stopCode says why. Only on the thread that called the solve.
bool mustStop(MODEL& model, int location, bool now = false);

// The same for a search with a limit for the iterations that model.progress counts.
bool mustStopSearch(MODEL& model);

// How far a solution may be from the best possible one, as the caller allows.
double gapAskedFor(const MODEL& model, double value);

// How far the bound of a nonlinear problem may be from the value that is called the global optimum, as it is
// printed. Rounding errors can't excuse more: where they are larger than that, nobody knows.
double gapOfClaim(const MODEL& model, double value);

// Notes a new incumbent in model.progress, and hands it to the callback for it. True: end the work.
bool reportSolution(MODEL& model, double objective, const double* x);

// The value of the user's own function; not-a-number: it has none.
double userValue(MODEL& model, const std::vector<double>& arguments);

// One line for the log callback.
void writeLog(MODEL& model, const std::string& line);
void logProgress(MODEL& model); // a line with the figures of the moment

// Fills result.slack, result.infeasibility, result.integerInfeasibility and result.objective from result.x
// for the linear and quadratic rows of a problem without nonlinear ones. Rounds away the noise in result.x.
void measurePoint(const PROBLEM& problem, RESULT& result);

} // namespace persa
