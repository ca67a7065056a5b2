// A problem in the form that Ipopt asks for, and one run of it.
#pragma once

#include "platform/persa/lists/evaluator.h"
#include "platform/persa/model/solvers.h"

#include <algorithm>
#include <cmath>

namespace persa {

enum OUTCOME {
  OUT_SOLVED,     // a point that no step improves
  OUT_INFEASIBLE, // no feasible point near the end of the search
  OUT_UNBOUNDED,
  OUT_NOVALUE, // something has no value at the starting point
  OUT_FAILED,
  OUT_STOPPED // model.stopCode says why
};

// What one search left, in the user's signs.
struct SEARCHRESULT {
  OUTCOME outcome = OUT_FAILED;
  std::vector<double> x, dual;
  std::vector<double> lowerDual, upperDual; // of the bounds, for a search that goes on from here; or empty
  std::vector<double> pull;                 // the reduced costs of a point where functions bend; else empty
  bool hasDuals = false;
  double objective = 0, violation = 0;
  double iterations = 0, bound = 0;
  int steps = 0;                         // branches
  bool hasBound = false, isExact = true; // isExact: no branch was given up for another reason than its value
};

// Objectives are as good as each other when they differ by less of their size. What the user asks for beyond
// that is in the parameters.
inline constexpr double SAME = 1e-9;       // of points that are as exact as digits allow
inline constexpr double LASTDIGITS = 1e-7; // of points where searches have ended

// Exponentials get farther than this, and soon to the end of all numbers.
inline constexpr double HUGEVALUE = 1e100;

class PROGRAM {
public:
  PROGRAM(MODEL& model, const PROBLEM& problem);

  MODEL& model;
  const PROBLEM& problem;
  const std::shared_ptr<EVALUATOR> shared; // with other programs of the problem
  EVALUATOR& evaluator;
  std::vector<int> rows;                   // of the problem, without those that state nothing
  std::vector<double> lower, upper, start; // at first the problem's bounds; a search may draw them closer
  LARGELIST<double> lowest, highest;       // the problem's bounds, with what the linear rows imply
  int jacobianSize = 0;
  double iterationsBefore = 0;  // of earlier searches
  int mostIterations = 3000;    // of one search
  double mostEffort = HUGE_VAL; // of the model: then searches give up
  bool hasGoal = true;          // or else searches are for any feasible point
  double leeway = 0;            // by which the solver may miss every row
  bool isExact = false;         // allows no more than a search can do, whatever the model's tolerance
  bool isConvexForm = false;    // the problem is known to be one

  // The place next to x that the column may take.
  double within(int column, double x) const {
    return std::clamp(x, lower[column], std::max(lower[column], upper[column]));
  }

  // The next search begins at the point, or next to it within the bounds. It may have to leave the point's
  // whole numbers alone.
  void startFrom(const std::vector<double>& x, bool holdsIntegers = true);

  // The derivatives of a row as EVALUATOR::gradient gives them, or from differences if the caller prefers
  // these.
  [[nodiscard]] bool gradient(int row, const double* x, double* derivative);
  // What a step of a search costs but for the functions, and with them.
  double effortOfAlgebra() const {
    constexpr double STEP = 2000, ENTRY = 5;
    return STEP + ENTRY * double(problem.columns() + jacobianSize + evaluator.hessianRow.size());
  }
  double effortOfStep() const { return effortOfAlgebra() + evaluator.effortOfPoint(); }
  bool hasLinearRows() const { return std::ranges::count(problem.rowKind, LINEAR) == problem.rows(); }
  bool usesDifferences() const { return model.parameters.whole(PAR_DERIVATIVES) != 0; }
  bool hasHessian() const { return evaluator.hasHessian() && !usesDifferences(); }

  // By how much the point misses a row or bound at most; not-a-number when a row has no value.
  double violation(const double* x);
  double objective(const double* x) { return evaluator.value(-1, x); }
  // What the objective, or a row, changes by with the last bits of the columns and of all that is computed
  // from them: no value at the point is known better.
  double lastBitsOf(const std::vector<double>& x, int row = -1);
  // What the point costs for certain. Far out the last bits may decide about any amount, and a sum of squares
  // may seem to be 0.
  double costAt(const std::vector<double>& x) { return problem.sense * objective(x.data()) + lastBitsOf(x); }
  // Whether the point solves the problem, and is worth what was found in another form of it.
  bool confirms(const std::vector<double>& x, double found) {
    const double value = objective(x.data());
    return violation(x.data()) <= allowed() &&
           std::abs(value - found) <= 10 * LASTDIGITS * std::max(1.0, std::abs(value));
  }
  // How far a search may miss a row, and how far the point that it leaves.
  double tolerance() const { return allowed() / 2; }
  double allowed() const { return isExact ? 2e-9 : std::max(2e-9, model.parameters[PAR_NLPFEASTOL]); }
  // Moves the columns, each by a share of its size, to where the rows hold in their own digits: next to a
  // pole the little that a row may be missed by would be worth any amount. One column may stay. False: they
  // can't. `digits`: of a row's terms, that it may be missed by.
  [[nodiscard]] bool followRows(std::vector<double>& x, int fixed = -1, double digits = 1e-9);
  // The same by steps for all rows together, where they share columns: takes longer, and finds more.
  [[nodiscard]] bool followAllRows(std::vector<double>& x, double digits = 1e-9);
  // Puts columns to 0 that are too small for any of their rows to tell.
  void dropUnnoticed(std::vector<double>& x);
  static constexpr double NEARBY = 1e6; // where rows tell what they ask for
  // Farther out, rounding takes as much from a row's terms as the row asks for: rows may seem to hold that
  // contradict each other.
  bool isBlurred(const std::vector<double>& x);
  // Whether the objective has no end: points ever farther out are feasible and better, or ever closer ones
  // are, as a logarithm has no end next to 0.
  bool hasNoEnd(const std::vector<double>& x) { return improvesForever(x) || fallsIntoPole(x); }
  bool improvesForever(std::vector<double> x);
  bool fallsIntoPole(const std::vector<double>& x);
  // Whether the objective can't go on for ever, by its form alone.
  bool hasEnd();
  // Whether whole numbers may bring the objective ever closer to where it ends, the larger they are: no proof
  // comes to an end then.
  bool closesInForever() const;

private:
  bool holds(int row, const std::vector<double>& x, double digits = 1e-9);
  bool comesFromNearby(const std::vector<double>& x);
  bool hasRay();
  bool hasPole(std::vector<double> x, int column, double side);
  std::optional<bool> knownEnd, knownRay;
};

// Gives a program its bounds back at the end of a scope that draws them closer.
class KEPTBOUNDS {
public:
  explicit KEPTBOUNDS(PROGRAM& program) : lower(program.lower), upper(program.upper), program(program) {}
  ~KEPTBOUNDS() {
    program.lower = lower;
    program.upper = upper;
  }
  KEPTBOUNDS(const KEPTBOUNDS&) = delete;

  const std::vector<double> lower, upper;

private:
  PROGRAM& program;
};

// Ipopt from program.start, within program.lower and upper; integers count as continuous. Its tolerances hold
// in units that it takes from the slopes at the start, so that a slope may count as none at the end though it
// matters to the user. With `from` it goes on from that point, in units of the numbers there.
SEARCHRESULT searchContinuous(PROGRAM& program, const SEARCHRESULT* from = nullptr);

} // namespace persa
