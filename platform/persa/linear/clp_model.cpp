// Clp as everything here uses it: loads, runs, doubts and reads it.
#include "platform/persa/linear/clp_model.h"

#include <ClpDualRowDantzig.hpp>
#include <ClpDualRowSteepest.hpp>
#include <ClpEventHandler.hpp>
#include <ClpFactorization.hpp>
#include <ClpPrimalColumnSteepest.hpp>
#include <ClpSolve.hpp>

#include <algorithm>
#include <cmath>
#include <memory>

namespace persa {

namespace {

// Clp takes costs below its tolerance for none, and a row of such coefficients for one that always holds. By
// this factor the largest of them comes near 1; a power of 2 leaves all their digits.
double factorFor(double largest, double small, double least) {
  return largest < least || largest >= small ? 1 : std::ldexp(1, -std::ilogb(largest));
}

double rowFactor(const PROBLEM& problem, int row) {
  double largest = 0;
  for (int k = problem.byRow.begin[row]; k < problem.byRow.begin[row + 1]; ++k)
    largest = std::max(largest, std::abs(problem.byRow.value[k]));
  return factorFor(largest, 1e-6, 1e-15);
}

} // namespace

double costFactor(const PROBLEM& problem) {
  double largest = 0;
  for (double cost : problem.cost) largest = std::max(largest, std::abs(cost));
  return problem.sense * factorFor(largest, 1e-3, 1e-200);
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
  LISTENER(MODEL& model, LISTENING how, double limit)
      : heard(&model), how(how), limit(limit), factor(costFactor(model.problem)),
        most(model.parameters[PAR_MIPITERLIMIT]) {}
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

void listenTo(ClpSimplex& clp, MODEL& model, LISTENING how, double limit) {
  LISTENER listener(model, how, limit);
  clp.passInEventHandler(&listener);
}

void prepareClp(ClpSimplex& clp, MODEL& model) {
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
  listenTo(clp, model, WITHFIGURES);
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

// Whether all that isn't in the basis is at a bound, or at 0 without one. If not, it may stand at one that
// Clp has invented, so far out that rounding alone misses the rows.
bool isCorner(const ClpSimplex& clp) {
  for (int i = 0; i < clp.numberRows() + clp.numberColumns(); ++i) {
    const ClpSimplex::Status status = clp.getStatus(i);
    if (status == ClpSimplex::superBasic) return false;
    if (i < clp.numberColumns() && status == ClpSimplex::isFree && clp.primalColumnSolution()[i] != 0)
      return false;
  }
  return true;
}

// Whether prices say that something could still be gained.
bool hasGap(const ClpSimplex& clp) {
  double gap = 0, dearest = 1;
  for (int j = 0; j < clp.numberColumns(); ++j) dearest = std::max(dearest, std::abs(clp.objective()[j]));
  auto add = [&](int count, const double* price, const double* value, const double* lower,
                 const double* upper) {
    for (int i = 0; i < count; ++i)
      if (std::abs(price[i]) > 1e-7 * dearest)
        gap += std::abs(price[i] * (value[i] - (price[i] > 0 ? lower[i] : upper[i])));
  };
  add(clp.numberColumns(), clp.dualColumnSolution(), clp.primalColumnSolution(), clp.columnLower(),
      clp.columnUpper());
  add(clp.numberRows(), clp.dualRowSolution(), clp.primalRowSolution(), clp.rowLower(), clp.rowUpper());
  return !(gap <= 1e-5 * (1 + std::abs(clp.objectiveValue())));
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

// Whether weights on the rows show that no point meets them all: together they ask for more than the columns
// can give. What rounding may have left of a weight says nothing where a limit is infinite.
bool isContradiction(const ClpSimplex& clp, const double* weight) {
  constexpr double ROUNDING = 1e-9;
  const int rows = clp.numberRows(), columns = clp.numberColumns();
  const CoinPackedMatrix& matrix = *clp.matrix();
  double heaviest = 0;
  for (int i = 0; i < rows; ++i) heaviest = std::max(heaviest, std::abs(weight[i]));
  std::vector<double> sum(columns), size(columns);
  for (int j = 0; j < columns; ++j)
    for (CoinBigIndex k = matrix.getVectorFirst(j); k < matrix.getVectorLast(j); ++k) {
      const double term = matrix.getElements()[k] * weight[matrix.getIndices()[k]];
      sum[j] += term;
      size[j] += std::abs(term);
    }
  for (const double sign : {1.0, -1.0}) {
    double lack = 0, terms = 0;
    auto add = [&](double times, double noise, double lower, double upper) {
      const double end = times > 0 ? lower : upper;
      if (std::abs(end) >= COIN_DBL_MAX) {
        if (std::abs(times) > noise) lack = -INFINITY;
        return;
      }
      lack += times * end;
      terms += std::abs(times * end);
    };
    for (int i = 0; i < rows; ++i)
      add(sign * weight[i], ROUNDING * heaviest, clp.rowLower()[i], clp.rowUpper()[i]);
    for (int j = 0; j < columns; ++j)
      add(-sign * sum[j], ROUNDING * size[j], clp.columnLower()[j], clp.columnUpper()[j]);
    if (lack > ROUNDING * terms) return true;
  }
  return false;
}

// Whether Clp can show why it calls a problem infeasible. Its presolve can't; then it is solved once more.
bool isInfeasible(const ClpSimplex& clp) {
  std::unique_ptr<double[]> weight(clp.infeasibilityRay());
  if (!weight) {
    constexpr unsigned KEEPPROOF = 32;
    ClpSimplex again(clp); // the original may lose its way
    again.setSpecialOptions(again.specialOptions() | KEEPPROOF);
    again.dual();
    weight.reset(again.infeasibilityRay());
  }
  return weight && isContradiction(clp, weight.get());
}

// Only with these does Clp call feasible models infeasible, most often in its dual simplex.
bool hasFreeColumns(const ClpSimplex& clp) {
  const int* rows = clp.matrix()->getVectorLengths();
  for (int j = 0; j < clp.numberColumns(); ++j)
    if (rows[j] == 0 || (clp.columnLower()[j] == -COIN_DBL_MAX && clp.columnUpper()[j] == COIN_DBL_MAX))
      return true;
  return false;
}

// Whether Clp can show a way on which costs fall for ever, within all limits.
bool isUnbounded(const ClpSimplex& clp) {
  constexpr double ROUNDING = 1e-10;
  const std::unique_ptr<double[]> way(clp.unboundedRay());
  if (!way) return false;
  const int rows = clp.numberRows(), columns = clp.numberColumns();
  const CoinPackedMatrix& matrix = *clp.matrix();
  double longest = 0, gain = 0, terms = 0;
  std::vector<double> sum(rows), size(rows);
  for (int j = 0; j < columns; ++j) {
    longest = std::max(longest, std::abs(way[j]));
    gain -= clp.objective()[j] * way[j];
    terms += std::abs(clp.objective()[j] * way[j]);
    for (CoinBigIndex k = matrix.getVectorFirst(j); k < matrix.getVectorLast(j); ++k) {
      const double term = matrix.getElements()[k] * way[j];
      sum[matrix.getIndices()[k]] += term;
      size[matrix.getIndices()[k]] += std::abs(term);
    }
  }
  auto isOpen = [](double step, double noise, double lower, double upper) {
    return std::abs(step) <= noise || (step > 0 ? upper >= COIN_DBL_MAX : lower <= -COIN_DBL_MAX);
  };
  for (int j = 0; j < columns; ++j)
    if (!isOpen(way[j], ROUNDING * longest, clp.columnLower()[j], clp.columnUpper()[j])) return false;
  for (int i = 0; i < rows; ++i)
    if (!isOpen(sum[i], ROUNDING * size[i], clp.rowLower()[i], clp.rowUpper()[i])) return false;
  return gain > ROUNDING * terms;
}

bool isWithinLimits(const ClpSimplex& clp) {
  auto areWithin = [](int count, const double* value, const double* lower, const double* upper) {
    for (int i = 0; i < count; ++i) {
      const double leeway = 1e-6 * std::max(1.0, std::abs(value[i]));
      if (value[i] < lower[i] - leeway || value[i] > upper[i] + leeway) return false;
    }
    return true;
  };
  return areWithin(clp.numberColumns(), clp.primalColumnSolution(), clp.columnLower(), clp.columnUpper()) &&
         areWithin(clp.numberRows(), clp.primalRowSolution(), clp.rowLower(), clp.rowUpper());
}

// Whether Clp knows that its point misses rows, or its prices costs, once all is in the problem's own units.
bool isMissed(const ClpSimplex& clp) {
  constexpr int MISSESROWS = 2, MISSESBOTH = 4;
  return clp.secondaryStatus() == MISSESROWS || clp.secondaryStatus() == MISSESBOTH;
}

// Clp sometimes calls a point optimal that is no corner, or where something has a price that is at none of
// its bounds; then the model may even be unbounded. At an optimum prices times distances from the bounds come
// to nothing. Nor needs a column to go as far out as Clp takes some.
bool isOptimum(const ClpSimplex& clp) {
  constexpr double FAR = 1e10;
  const double* x = clp.primalColumnSolution();
  return isCorner(clp) && !hasGap(clp) &&
         std::none_of(x, x + clp.numberColumns(), [](double value) { return std::abs(value) > FAR; });
}

enum : int { OPTIMAL, INFEASIBLE, UNBOUNDED, STOPPED, GAVEUP, STOPPEDBYUS }; // how Clp says that it has ended

// Whether what Clp says holds for the problem as it was loaded.
bool isCertain(const ClpSimplex& clp) {
  switch (clp.status()) {
  case OPTIMAL: return !isMissed(clp) && isOptimum(clp);
  case INFEASIBLE: return !hasFreeColumns(clp) || isInfeasible(clp);
  case UNBOUNDED: return isUnbounded(clp);
  case GAVEUP: return false;
  default: return true;
  }
}

// Whether the problem contradicts what Clp says.
bool isWrong(const ClpSimplex& clp) {
  return clp.status() == OPTIMAL     ? !isWithinLimits(clp)
         : clp.status() == UNBOUNDED ? !isUnbounded(clp)
                                     : clp.status() == GAVEUP;
}

// Clp scales problems and makes them smaller, and may lose its way in either. The second time it does
// neither, or begins at a point that meets the rows.
void solveAgain(ClpSimplex& clp) {
  const bool hasPoint = clp.status() == OPTIMAL;
  ClpSimplex again(clp);
  if (hasPoint) {
    again.scaling(0);
    again.setPrimalTolerance(std::min(clp.primalTolerance(), 1e-9));
    if (!isMissed(clp)) again.allSlackBasis(true);
  } else {
    std::fill_n(again.objective(), again.numberColumns(), 0.0);
    again.allSlackBasis(true);
    again.primal();
    clp.setProblemStatus(again.status() == INFEASIBLE ? INFEASIBLE : GAVEUP);
    if (again.status() != OPTIMAL) return;
    std::copy_n(clp.objective(), clp.numberColumns(), again.objective());
  }
  again.primal();
  if (!hasPoint && again.status() == INFEASIBLE) again.setProblemStatus(UNBOUNDED); // lost on the way there
  if (!isWrong(again))
    clp = again;
  else if (isWrong(clp))
    clp.setProblemStatus(GAVEUP);
}

// Clp's presolve uses equations of two columns to write one column by the other. It goes through the whole
// column each time, and nothing can stop it: with thousands of them around the same column it takes minutes.
bool hasHub(const ClpSimplex& clp) {
  constexpr double MUCH = 5e9; // some 5 seconds
  const CoinPackedMatrix& matrix = *clp.matrix();
  const int* length = matrix.getVectorLengths();
  std::vector<char> entries(clp.numberRows());
  auto eachEntry = [&](auto visit) {
    for (int j = 0; j < clp.numberColumns(); ++j) {
      const CoinBigIndex begin = matrix.getVectorStarts()[j];
      for (CoinBigIndex k = begin; k < begin + length[j]; ++k) visit(matrix.getIndices()[k], j);
    }
  };
  eachEntry([&](int i, int) { entries[i] = char(std::min(entries[i] + 1, 3)); });
  double work = 0;
  eachEntry([&](int i, int j) {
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
  if (!isCertain(clp)) solveAgain(clp);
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

void readClp(const ClpSimplex& clp, const PROBLEM& problem, RESULT& result) {
  const int rows = problem.rows(), columns = problem.columns();
  const double factor = costFactor(problem), *x = clp.primalColumnSolution(), *dual = clp.dualRowSolution(),
               *reduced = clp.dualColumnSolution();
  result.x.resize(columns);
  result.reducedCost.resize(columns);
  result.dual.resize(rows);
  for (int j = 0; j < columns; ++j) {
    result.x[j] = x[j];
    result.reducedCost[j] = reduced[j] / factor + 0.0; // no negative zeros
  }
  for (int i = 0; i < rows; ++i) result.dual[i] = dual[i] * rowFactor(problem, i) / factor + 0.0;
  result.basis.assign(clp.statusArray(), clp.statusArray() + rows + columns);
  measurePoint(problem, result);
}

} // namespace persa
