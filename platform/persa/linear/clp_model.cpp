// Clp as everything here uses it: loads, runs and reads it.
#include "platform/persa/linear/clp_model.h"
#include "platform/persa/linear/clp_answers.h"

#include <ClpDualRowDantzig.hpp>
#include <ClpDualRowSteepest.hpp>
#include <ClpEventHandler.hpp>
#include <ClpFactorization.hpp>
#include <ClpPrimalColumnSteepest.hpp>
#include <ClpSolve.hpp>

#include <algorithm>
#include <cmath>
#include <ranges>

namespace persa {

namespace {

// Clp takes a row of tiny coefficients for one that always holds. By this factor the largest of them comes
// near 1; a power of 2 leaves all their digits.
double rowFactor(const PROBLEM& problem, int row) {
  double largest = 0;
  for (int k = problem.byRow.begin[row]; k < problem.byRow.begin[row + 1]; ++k)
    largest = std::max(largest, std::abs(problem.byRow.value[k]));
  return largest < 1e-15 || largest >= 1e-6 ? 1 : std::ldexp(1, -std::ilogb(largest));
}

} // namespace

// Clp takes costs below its tolerance for none, and works for long to be as exact in millions as in single
// ones. So the largest come near 100, in whatever unit the objective counts; or higher where others are far
// smaller. Cbc has tolerances of its own, which suit costs as people write them: where these come down, it
// calls worse points optimal.
double costFactor(const PROBLEM& problem) {
  constexpr int NEARHUNDRED = 6, CLOSE = 10, NEARTHOUSAND = 10;
  constexpr double NOISE = 1e-9, SMALL = 1e-3;
  double largest = 0;
  for (double cost : problem.cost) largest = std::max(largest, std::abs(cost));
  if (largest < 1e-200) return problem.sense;
  double least = largest;
  for (double cost : problem.cost)
    if (std::abs(cost) > NOISE * largest) least = std::min(least, std::abs(cost));
  const int high = std::ilogb(largest), low = std::ilogb(least);
  const int exponent = largest >= SMALL && problem.hasIntegers()
                           ? std::min(NEARTHOUSAND - low, 0)
                           : NEARHUNDRED - high + std::max(high - low - CLOSE, 0);
  return problem.sense * std::ldexp(1, exponent);
}

// Clp ends the process over much larger numbers.
bool isSteep(double value) {
  constexpr double STEEP = 1e20;
  return !(std::abs(value) <= STEEP);
}

// Nor does it take bounds at the wrong infinity.
bool isAnswered(const PROBLEM& problem, RESULT& result) {
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.lower[j] >= INFINITE || problem.upper[j] <= -INFINITE) result.status = STATUS_INFEASIBLE;
  for (int i = 0; i < problem.rows(); ++i) {
    char type = problem.rowType[i];
    if ((problem.rhs[i] >= INFINITE && (type == 'G' || type == 'E')) ||
        (problem.rhs[i] <= -INFINITE && (type == 'L' || type == 'E')))
      result.status = STATUS_INFEASIBLE;
  }
  if (result.status == STATUS_INFEASIBLE) return true;

  if (isSteep(problem.constant) || std::any_of(problem.cost.begin(), problem.cost.end(), isSteep)) {
    result.errorRow = -1;
  } else {
    const LARGELIST<double>& values = problem.byRow.value;
    auto found = std::find_if(values.begin(), values.end(), isSteep);
    if (found == values.end()) return false;
    const LARGELIST<int>& begin = problem.byRow.begin;
    result.errorRow =
        int(std::upper_bound(begin.begin(), begin.end(), found - values.begin()) - begin.begin()) - 1;
  }
  result.status = STATUS_NUMERR;
  return true;
}

void giveUp(const PROBLEM& problem, RESULT& result) {
  result = RESULT();
  result.status = STATUS_NUMERR;
  result.errorRow = -1;
  double largest = 0;
  for (double cost : problem.cost) largest = std::max(largest, std::abs(cost));
  for (int i = 0; i < problem.rows(); ++i)
    for (int k = problem.byRow.begin[i]; k < problem.byRow.begin[i + 1]; ++k)
      if (std::abs(problem.byRow.value[k]) > largest) {
        largest = std::abs(problem.byRow.value[k]);
        result.errorRow = i;
      }
}

namespace {

// The matrix with each row's entries by its factor.
MATRIX scaled(const MATRIX& byColumn, const std::vector<double>& factor) {
  MATRIX result = byColumn;
  for (int k = 0; k < result.nonzeros(); ++k) result.value[k] *= factor[result.index[k]];
  return result;
}

} // namespace

void loadClp(ClpSimplex& clp, const PROBLEM& problem, bool asWritten) {
  constexpr double ROUNDING = 1e-7;
  const double factor = costFactor(problem);
  int rows = problem.rows(), columns = problem.columns();
  std::vector<double> lower(columns), upper(columns), cost(columns), rowLower(rows, -COIN_DBL_MAX),
      rowUpper(rows, COIN_DBL_MAX);
  for (int j = 0; j < columns; ++j) {
    lower[j] = clpLower(problem.lower[j]);
    upper[j] = clpUpper(problem.upper[j]);
    cost[j] = factor * problem.cost[j];
  }
  std::vector<double> rowScale(rows, 1);
  for (int i = 0; i < rows && !asWritten; ++i) rowScale[i] = rowFactor(problem, i);
  const bool isScaled = std::ranges::any_of(rowScale, [](double scale) { return scale != 1; });
  const MATRIX changed = isScaled ? scaled(problem.byColumn, rowScale) : MATRIX();
  const MATRIX& matrix = isScaled ? changed : problem.byColumn;
  for (int i = 0; i < rows; ++i) {
    char type = problem.rowType[i];
    double rhs = problem.rhs[i];
    // Cgl forgives a row without columns no rounding error.
    if (problem.byRow.begin[i] == problem.byRow.begin[i + 1] && std::abs(rhs) <= ROUNDING) rhs = 0;
    if (std::abs(rhs) < INFINITE) rhs *= rowScale[i];
    if (type == 'L' || type == 'E') rowUpper[i] = clpUpper(rhs);
    if (type == 'G' || type == 'E') rowLower[i] = clpLower(rhs);
  }
  clp.loadProblem(columns, rows, matrix.begin.data(), matrix.index.data(), matrix.value.data(), lower.data(),
                  upper.data(), cost.data(), rowLower.data(), rowUpper.data());
  clp.setObjectiveOffset(-factor * problem.constant);
}

namespace {

// The time that Clp takes follows this within a factor of two, in rosters, where all hangs together, as in
// lots, where next to nothing does.
constexpr double ITERATION = 1e-7 * SECOND, FACTORIZATION = 1e-4 * SECOND;

class LISTENER : public ClpEventHandler {
public:
  LISTENER(MODEL& model, LISTENING how, double limit, double factor)
      : heard(&model), how(how), limit(limit), factor(factor), most(model.parameters[PAR_MIPITERLIMIT]) {}
  ClpEventHandler* clone() const override { return new LISTENER(*this); }

  // -1 goes on, 0 stops. Clp asks this of its copies too.
  int event(Event event) override {
    if (model_ && how == WITHFIGURES) takeFigures(heard->progress);
    if (model_ && event == endOfIteration) countIteration();
    if (event == endOfFactorization) heard->effort += FACTORIZATION;
    const bool canStop = event == endOfIteration || event == endOfFactorization || event == endOfValuesPass;
    const bool isOver = mustStop(*heard, 0) || heard->effort > limit;
    return isOver && canStop && how != PATIENTLY ? 0 : -1;
  }

private:
  void countIteration() {
    const double size = std::min<double>(model_->getNumElements(), model_->factorization()->numberElements());
    heard->effort += ITERATION * std::pow(size, 0.7);
    if (how != COUNTING && how != PATIENTLY) return;
    if (++heard->progress.iterations >= most && most >= 0 && !heard->stopCode)
      heard->stopCode = ERR_ITERLIMIT;
  }

  void takeFigures(PROGRESS& progress) const {
    progress.iterations = model_->numberIterations();
    progress.infeasibility = model_->sumPrimalInfeasibilities();
    progress.objective = model_->objectiveValue() / factor;
  }

  MODEL* heard;
  LISTENING how;
  double limit, factor;
  double most; // iterations of a search
};

} // namespace

void listenTo(ClpSimplex& clp, MODEL& model, LISTENING how, double limit, double factor) {
  LISTENER listener(model, how, limit, factor);
  clp.passInEventHandler(&listener);
}

void prepareClp(ClpSimplex& clp, MODEL& model, double factor) {
  constexpr int DEVEX = 0, PARTIAL = 4;            // Clp's primal pricing rules
  constexpr int STEEPEST = 1, PARTIALSTEEPEST = 2; // the dual ones
  const PARAMETERS& parameters = model.parameters;
  clp.setLogLevel(0);
  clp.setPrimalTolerance(std::max(1e-12, parameters[PAR_FEASTOL]));
  // Tighter than asked for: a column that counts in millions may cost next to nothing, and yet be worth much.
  clp.setDualTolerance(std::max(1e-12, parameters[PAR_OPTTOL] / 1000));
  // Without small changes to the costs the dual simplex goes round for long where many are equal.
  constexpr int IFSTUCK = 50;
  clp.setPerturbation(IFSTUCK);
  if (parameters.whole(PAR_ITERLIMIT) >= 0) clp.setMaximumIterations(parameters.whole(PAR_ITERLIMIT));
  if (!parameters.whole(PAR_SCALING)) clp.scaling(0);
  constexpr int USUALREFACTOR = 200, // stands for Clp's own choice
      MOSTPIVOTS = 10000;            // Clp takes memory for each
  if (int pivots = parameters.whole(PAR_REFACTOR); pivots > 0 && pivots != USUALREFACTOR)
    clp.setFactorizationFrequency(std::min(pivots, MOSTPIVOTS));
  if (int pricing = parameters.whole(PAR_PRIMALPRICING); pricing >= 0) {
    ClpPrimalColumnSteepest pivot(pricing == 1 ? DEVEX : PARTIAL);
    clp.setPrimalColumnPivotAlgorithm(pivot);
  }
  if (int pricing = parameters.whole(PAR_DUALPRICING); pricing == 0) {
    ClpDualRowDantzig pivot;
    clp.setDualRowPivotAlgorithm(pivot);
  } else if (pricing > 0) {
    ClpDualRowSteepest pivot(pricing == 1 ? STEEPEST : PARTIALSTEEPEST);
    clp.setDualRowPivotAlgorithm(pivot);
  }
  listenTo(clp, model, WITHFIGURES, INFINITE, factor);
}

std::vector<int> letRowsMiss(ClpSimplex& clp, double price) {
  std::vector<int> first, begin{0}, row;
  std::vector<double> element;
  for (int i = 0; i < clp.numberRows(); ++i) {
    first.push_back(clp.numberColumns() + int(row.size()));
    for (double sign : {1.0, -1.0}) {
      if (sign > 0 ? clp.rowLower()[i] <= -COIN_DBL_MAX : clp.rowUpper()[i] >= COIN_DBL_MAX) continue;
      row.push_back(i);
      element.push_back(sign);
      begin.push_back(int(row.size()));
    }
  }
  first.push_back(clp.numberColumns() + int(row.size()));
  const std::vector<double> cost(row.size(), price);
  clp.addColumns(int(row.size()), nullptr, nullptr, cost.data(), begin.data(), row.data(), element.data());
  return first;
}

namespace {

// Clp else takes Ctrl-C from the program for the time of the solve, for all threads at once.
ClpSolve solveOptions() {
  constexpr int INTERRUPTS = 2, LEFTALONE = 1;
  ClpSolve options;
  options.setSpecialOption(INTERRUPTS, LEFTALONE);
  return options;
}

// Clp's barrier ends the process, or claims an optimum far out, where a problem has none. So it gets one that
// always has: every row may be missed at a high price, and no column goes far out. False: that was needed, or
// the run has failed.
bool runBarrier(ClpSimplex& clp, bool toCorner) {
  constexpr double FAR = 1e9, DEAR = 1e4, NEXTTONOTHING = 1e-6;
  const int rows = clp.numberRows(), columns = clp.numberColumns();
  ClpSimplex safe(clp);
  double price = 1;
  for (int j = 0; j < columns; ++j) {
    price = std::max(price, std::abs(clp.objective()[j]));
    safe.setColumnBounds(j, std::max(clp.columnLower()[j], -FAR), std::min(clp.columnUpper()[j], FAR));
  }
  letRowsMiss(safe, DEAR * price);

  ClpSolve options = solveOptions();
  options.setSolveType(toCorner ? ClpSolve::useBarrier : ClpSolve::useBarrierNoCross);
  options.setPresolveType(ClpSolve::presolveOff);
  safe.initialSolve(options);
  if (safe.status() != 0) return false;
  const double* x = safe.primalColumnSolution();
  for (int j = 0; j < safe.numberColumns(); ++j)
    if (std::abs(x[j]) > (j < columns ? FAR / 1000 : NEXTTONOTHING)) return false;

  std::copy_n(x, columns, clp.primalColumnSolution());
  std::copy_n(safe.primalRowSolution(), rows, clp.primalRowSolution());
  std::copy_n(safe.dualRowSolution(), rows, clp.dualRowSolution());
  std::copy_n(safe.dualColumnSolution(), columns, clp.dualColumnSolution());
  int iterations = safe.numberIterations();
  if (toCorner) {
    for (int j = 0; j < columns; ++j) clp.setColumnStatus(j, safe.getColumnStatus(j));
    for (int i = 0; i < rows; ++i) clp.setRowStatus(i, safe.getRowStatus(i));
    clp.primal(1);
    iterations += clp.numberIterations();
    if (!isCorner(clp)) { // this leaves alone what the crossover has left between its bounds
      clp.primal();
      iterations += clp.numberIterations();
    }
  } else {
    clp.setProblemStatus(0);
    if (hasGap(clp)) return false;
  }
  clp.setNumberIterations(iterations);
  return clp.status() == 0;
}

std::vector<int> rowLengths(const ClpSimplex& clp) {
  std::vector<int> entries(clp.numberRows());
  eachEntry(clp, [&](int i, int, double) { ++entries[i]; });
  return entries;
}

// Clp's presolve makes bounds of rows that have a single column. Such a row may end up outside the basis
// though it is at none of its limits, with its column in the basis though that is at a bound: then they
// change places.
void straightenLimits(ClpSimplex& clp) {
  auto isLoose = [&](int i) { return clp.getRowStatus(i) == ClpSimplex::superBasic; };
  if (clp.status() != 0 || std::ranges::none_of(std::views::iota(0, clp.numberRows()), isLoose)) return;
  const std::vector<int> entries = rowLengths(clp);
  eachEntry(clp, [&](int i, int j, double) {
    const double value = clp.primalColumnSolution()[j];
    const bool isLow = value == clp.columnLower()[j], isAtBound = isLow || value == clp.columnUpper()[j];
    if (!isLoose(i) || entries[i] != 1 || !isAtBound || clp.getColumnStatus(j) != ClpSimplex::basic) return;
    clp.setRowStatus(i, ClpSimplex::basic);
    clp.setColumnStatus(j, isLow ? ClpSimplex::atLowerBound : ClpSimplex::atUpperBound);
  });
}

// Clp's presolve uses equations of two columns to write one column by the other. It goes through the whole
// column each time, and nothing can stop it: with thousands of them around the same column it takes minutes.
bool hasHub(const ClpSimplex& clp) {
  constexpr double MUCH = 5e9; // some 5 seconds
  const std::vector<int> entries = rowLengths(clp);
  const int* length = clp.matrix()->getVectorLengths();
  double work = 0;
  eachEntry(clp, [&](int i, int j, double) {
    if (entries[i] == 2 && clp.rowLower()[i] == clp.rowUpper()[i]) work += length[j];
  });
  return work > MUCH;
}

} // namespace

// Where numbers are so far apart that rounding errors of one are as large as another, Clp's presolve loses
// track of entries when it writes free columns by others, and ends the process.
bool isWide(const ClpSimplex& clp) {
  constexpr double WIDE = 1e7;
  double least = INFINITE, most = 0;
  for (int k = 0; k < clp.getNumElements(); ++k)
    if (const double size = std::abs(clp.matrix()->getElements()[k]); size > 0) {
      least = std::min(least, size);
      most = std::max(most, size);
    }
  return most > WIDE * least;
}

namespace {

ClpSolve presolveOptions(const ClpSimplex& clp) {
  ClpSolve options = solveOptions();
  if (hasHub(clp)) options.setDoDoubleton(false);
  if (isWide(clp)) options.setDoImpliedFree(false);
  return options;
}

} // namespace

int runClp(ClpSimplex& clp, MODEL& model, int method) {
  ClpSolve options = presolveOptions(clp);
  if (method == 1) options.setSolveType(ClpSolve::usePrimal);
  if (method == 2) options.setSolveType(ClpSolve::useDual);
  if (!model.parameters.whole(PAR_PRESOLVE)) options.setPresolveType(ClpSolve::presolveOff);
  if (method != 3 || !runBarrier(clp, model.parameters.whole(PAR_CROSSOVER))) {
    if (method == 3) clp.allSlackBasis(true);
    clp.initialSolve(options);
  }
  straightenLimits(clp);
  confirm(clp);
  switch (clp.status()) {
  case 0: return STATUS_OPTIMAL;
  case 1: return STATUS_INFEASIBLE;
  case 2: return STATUS_UNBOUNDED;
  case 3:
    if (!model.stopCode) model.stopCode = ERR_ITERLIMIT;
    break;
  case 4: // also a model without coefficients that is infeasible and unbounded at once
    return clp.getNumElements() == 0 && clp.numberPrimalInfeasibilities() > 0 ? STATUS_INFEASIBLE
                                                                              : STATUS_NUMERR;
  case 5: break;
  default: return STATUS_NUMERR;
  }
  return clp.primalFeasible() ? STATUS_FEASIBLE : STATUS_UNKNOWN;
}

bool runNearby(ClpSimplex& clp) {
  clp.dual();
  if (clp.status() == 0 && isOptimum(clp)) return true;
  clp.allSlackBasis(true);
  return false;
}

int runDual(ClpSimplex& clp) {
  clp.dual();
  return clp.numberIterations();
}

int runPresolved(ClpSimplex& clp) {
  ClpSolve options = presolveOptions(clp);
  options.setSolveType(ClpSolve::usePrimal);
  // With so many rows, mostly sparse ones, a new factorization costs more than many steps on an old one.
  constexpr int MANYROWS = 20'000, SELDOM = 1000;
  if (clp.numberRows() > MANYROWS) clp.setFactorizationFrequency(SELDOM);
  clp.initialSolve(options);
  return clp.numberIterations();
}

// A long run leaves something of the changes that Clp makes against cycling.
int runPrimal(ClpSimplex& clp, bool fromPoint) {
  constexpr int LONG = 100, ATTEMPTS = 3;
  int iterations = 0;
  for (int attempt = 0; attempt < ATTEMPTS; ++attempt) {
    clp.primal(fromPoint);
    iterations += clp.numberIterations();
    if (clp.status() != 0 || clp.numberIterations() < LONG) break;
  }
  return iterations;
}

namespace {

void dropRoundingErrors(const PROBLEM& problem, RESULT& result) {
  std::vector<double> noise(problem.columns());
  for (int j = 0; j < problem.columns(); ++j) {
    double terms = std::abs(problem.cost[j]);
    for (auto [i, value] : problem.byColumn.line(j)) terms += std::abs(value * result.dual[i]);
    noise[j] = PRICENOISE * terms;
    if (std::abs(result.reducedCost[j]) <= noise[j]) result.reducedCost[j] = 0;
  }
  for (int i = 0; i < problem.rows(); ++i) {
    bool counts = false;
    for (auto [j, value] : problem.byRow.line(i)) counts |= std::abs(value * result.dual[i]) > noise[j];
    if (!counts) result.dual[i] = 0;
  }
}

} // namespace

void readClp(const ClpSimplex& clp, const PROBLEM& problem, RESULT& result) {
  const int rows = problem.rows(), columns = problem.columns();
  const double factor = costFactor(problem), *x = clp.primalColumnSolution(), *dual = clp.dualRowSolution(),
               *reduced = clp.dualColumnSolution();
  result.x.assign(x, x + columns);
  result.reducedCost.resize(columns);
  result.dual.resize(rows);
  for (int j = 0; j < columns; ++j) result.reducedCost[j] = reduced[j] / factor;
  for (int i = 0; i < rows; ++i) result.dual[i] = dual[i] * rowFactor(problem, i) / factor;
  dropRoundingErrors(problem, result);
  result.basis.assign(clp.statusArray(), clp.statusArray() + rows + columns);
  measurePoint(problem, result);
}

} // namespace persa
