/*
 * Solves the linear relaxation of a SIMPLEPROBLEM within a box of column bounds, and turns the
 * duals that Clp returns into a bound that doesn't depend on Clp's tolerances. Cuts gather in a
 * list and follow the problem's own rows in Clp, so that cut i is row simple.rows.lines() + i;
 * `loaded` tells how many of them Clp has. setBox() has to come before a solve, and finish() gives
 * the basis and cuts from which begin() can start again. When an assertion fails inside Clp, its
 * object is built anew from the box and the cuts.
 */
#include "platform/persa/global/relaxation.h"

#include "platform/persa/linear/clp_model.h"
#include "platform/persa/linear/survival.h"
#include "platform/persa/model/solvers.h"

namespace persa {

namespace {

// Clp takes larger bounds for a promise of digits that it doesn't have. An end that is farther out still
// holds on its side of 0, or the problem would have no end.
constexpr double LARGEST = 1e12;
// A lower bound of -5e12 becomes none at all, and one of 5e12 becomes 1e12. Both are weaker than
// before, so Clp's problem loses no point by it.
double lowerEnd(double bound) {
  return bound > -LARGEST ? std::min(bound, LARGEST) : -COIN_DBL_MAX;
}
double upperEnd(double bound) {
  return -lowerEnd(-bound);
}

} // namespace

RELAXATION::RELAXATION(MODEL& model, const SIMPLEPROBLEM& simple) : model(model), simple(simple) {
  create();
}

RELAXATION::~RELAXATION() = default;

// Clp takes the matrix by column, hence the transposed copy. Without column bounds it assumes 0 to
// infinity, so setBox() must follow before anything is solved.
void RELAXATION::create() {
  clp = std::make_unique<ClpSimplex>();
  const int columns = simple.columns(), rows = simple.rows.lines();
  const MATRIX byColumn = transposed(simple.rows, columns);
  std::vector<double> rowLower(rows), rowUpper(rows);
  for (int i = 0; i < rows; ++i) {
    rowLower[i] = lowerEnd(simple.rowLower[i]);
    rowUpper[i] = upperEnd(simple.rowUpper[i]);
  }
  clp->loadProblem(columns, rows, byColumn.begin.data(), byColumn.index.data(), byColumn.value.data(),
                   nullptr, nullptr, simple.cost.data(), rowLower.data(), rowUpper.data());
  clp->setLogLevel(0);
  clp->setPrimalTolerance(LINEARTOLERANCE);
  clp->setDualTolerance(LINEARTOLERANCE);
  listenTo(*clp, model, QUIETLY);
  hasSteepRows = std::any_of(simple.rows.value.begin(), simple.rows.value.end(), isSteep);
}

// After a failed assertion nobody knows what is left of Clp's object.
void RELAXATION::replace() {
  // Lets go of the object without deleting it, since the destructor would work on whatever the
  // assertion left behind. The new one knows neither box nor cuts: both are handed over again,
  // with `loaded` back at 0.
  clp.release();
  create();
  clp->createStatus();
  setBox(BOUNDS(box));
  loaded = 0;
  load();
}

void RELAXATION::setBox(const BOUNDS& bounds) {
  box = bounds;
  for (int j = 0; j < simple.columns(); ++j)
    clp->setColumnBounds(j, lowerEnd(box.lower[j]), upperEnd(box.upper[j]));
}

void RELAXATION::begin(const WARMSTART& start) {
  // With 10 rows of the problem and 2 loaded cuts, rows 10 and 11 go.
  std::vector<int> rows(loaded);
  for (int i = 0; i < loaded; ++i) rows[i] = simple.rows.lines() + i;
  if (loaded) clp->deleteRows(loaded, rows.data());
  cuts = start.cuts;
  cutDual.clear(); // these were other cuts' prices
  reducedCost.clear();
  loaded = 0;
  load();
  // Only after load(): the basis has a status for each column, row and cut, in this order, and
  // Clp's array must be long enough for the cuts' part.
  if (!start.basis.empty()) std::copy(start.basis.begin(), start.basis.end(), clp->statusArray());
}

WARMSTART RELAXATION::finish() const {
  WARMSTART start;
  const int fixed = simple.columns() + simple.rows.lines();
  const unsigned char* status = clp->statusArray();
  start.basis.assign(status, status + fixed);
  for (int i = 0; i < loaded; ++i) {
    // A basic row has its slack in the basis and a price of 0. Leaving it out takes away one row
    // and one basic variable, so the rest is still a basis. Cuts and their statuses are pushed
    // together to stay in step.
    if (clp->getRowStatus(simple.rows.lines() + i) == ClpSimplex::basic) continue;
    start.cuts.push_back(cuts[i]);
    start.basis.push_back(status[fixed + i]);
  }
  return start;
}

static double largestIn(const CUT& cut) {
  double largest = 0;
  for (auto [column, value] : cut.sum) largest = std::max(largest, std::abs(value));
  return largest;
}

bool RELAXATION::isUsable(const CUT& cut) {
  constexpr double STEEP = 1e9, FAR = 1e12, FLAT = 1e-12;
  const double largest = largestIn(cut);
  // A cut without entries has 0 as its largest and fails here, too.
  return largest <= STEEP && std::abs(cut.low) <= FAR && largest >= FLAT;
}

// Coefficients that rounding errors have left make Clp scale a row until it misses the others' digits.
static void dropTraces(CUT& cut, const BOUNDS& box) {
  constexpr double TRACE = 1e-12;
  std::erase_if(cut.sum, [&](const MATRIX::ENTRY& entry) {
    const INTERVAL part = entry.value * box.of(entry.index);
    const bool isTrace = std::max({std::abs(entry.value), std::abs(part.low), std::abs(part.high)}) <= TRACE;
    // The cut says that its sum is at least `low`. Within the box the dropped part is at most
    // part.high, so the rest still comes to low - part.high. For 1e-13 * x with x in [0, 5] that
    // takes 5e-13 off `low`.
    if (isTrace) cut.low -= part.high;
    return isTrace;
  });
}

void RELAXATION::add(CUT cut) {
  if (!isUsable(cut)) return;
  dropTraces(cut, box);
  const double largest = largestIn(cut);
  // Differences count relative to the new cut's largest coefficient. Entries are compared place by
  // place, so the same cut with its columns in another order is taken for a new one.
  auto isSame = [&](double a, double b) { return std::abs(a - b) <= LINEARTOLERANCE * largest; };
  const bool isKnown = std::ranges::any_of(cuts, [&](const CUT& other) {
    return other.term == cut.term && isSame(other.low, cut.low) &&
           std::ranges::equal(cut.sum, other.sum, [&](const MATRIX::ENTRY& a, const MATRIX::ENTRY& b) {
             return a.index == b.index && isSame(a.value, b.value);
           });
  });
  if (!isKnown) cuts.push_back(std::move(cut));
}

// Hands Clp the cuts that it doesn't have yet.
void RELAXATION::load() {
  if (loaded == int(cuts.size())) return;
  MATRIX rows;
  std::vector<double> low;
  for (size_t i = loaded; i < cuts.size(); ++i) {
    rows.add(cuts[i].sum);
    rows.closeLine();
    low.push_back(cuts[i].low);
  }
  const std::vector<double> high(low.size(), COIN_DBL_MAX);
  clp->addRows(rows.lines(), low.data(), high.data(), rows.begin.data(), rows.index.data(),
               rows.value.data());
  loaded = int(cuts.size());
}

PROOF RELAXATION::solve(const std::vector<double>& cost, double constant) {
  load();
  PROOF found = PROOF_NONE;
  if (survives([&] { found = run(cost, constant); })) return found;
  // Has to come before giveUp(), which reads a point from Clp's object.
  replace();
  return giveUp();
}

PROOF RELAXATION::run(const std::vector<double>& cost, double constant) {
  constexpr int MOSTITERATIONS = 20'000;
  if (hasSteepRows || std::any_of(cost.begin(), cost.end(), isSteep)) return giveUp();
  std::copy(cost.begin(), cost.end(), clp->objective());
  clp->setMaximumIterations(MOSTITERATIONS);
  iterations += runDual(*clp);
  // Status 0 is optimal and 1 is infeasible. After anything else, such as too many iterations, the
  // primal method tries again from a basis of slacks.
  if (clp->status() != 0 && clp->status() != 1 && !model.stopCode) {
    clp->allSlackBasis(true);
    clp->primal();
    iterations += clp->numberIterations();
  }
  // Prepares what the returns below leave behind, and gives cutDual the size that provenBound()
  // relies on when it writes by index.
  giveUp();
  if (model.stopCode) return PROOF_NONE;
  if (clp->status() == 1) return solveElastic(cost, constant);
  bound = provenBound(cost, clp->dualRowSolution(), constant);
  // Duals of an unfinished run will do as well, if they come to a finite bound.
  return clp->status() == 0 || bound > -ENDLESS ? PROOF_BOUND : PROOF_NONE;
}

PROBLEM RELAXATION::withIntegers() const {
  PROBLEM linear;
  linear.cost.assign(simple.cost.begin(), simple.cost.end());
  linear.constant = simple.constant;
  for (int j = 0; j < simple.columns(); ++j) {
    linear.columnType.push_back(j < simple.originals && simple.isInteger[j] ? 'I' : 'C');
    // Ends at 1e12 or farther are left out on either side of 0, which can only widen the problem.
    linear.lower.push_back(std::abs(box.lower[j]) < LARGEST ? box.lower[j] : -INFINITE);
    linear.upper.push_back(std::abs(box.upper[j]) < LARGEST ? box.upper[j] : INFINITE);
  }
  auto add = [&](char type, const auto& entries, double end) {
    linear.byRow.add(entries);
    linear.closeRow(type, end);
  };
  for (int i = 0; i < simple.rows.lines(); ++i) {
    const double low = simple.rowLower[i], high = simple.rowUpper[i];
    if (low > -ENDLESS) add(low == high ? 'E' : 'G', simple.rows.line(i), low);
    // A row with two different ends is written twice: 1 <= sum <= 4 becomes 'G' with 1 and 'L'
    // with 4.
    if (high < ENDLESS && low != high) add('L', simple.rows.line(i), high);
  }
  for (const CUT& cut : cuts) add('G', cut.sum, cut.low);
  linear.byColumn = transposed(linear.byRow, linear.columns());
  return linear;
}

// Leaves a point without a bound.
PROOF RELAXATION::giveUp() {
  takePoint(*clp);
  bound = -ENDLESS;
  reducedCost.assign(simple.columns(), 0);
  cutDual.assign(cuts.size(), 0);
  return PROOF_NONE;
}

// Tries a range for one column with a few dual iterations, then puts back box, bounds and basis.
// All cuts must be loaded, as after solve(), because provenBound() reads a dual for each. It also
// overwrites reducedCost and cutDual, while x and `bound` stay those of the last solve. The result
// is at most `enough`, which also stands for Clp's word that there is no point, so it is an
// estimate and no proof.
double RELAXATION::boundWith(int column, INTERVAL range, double enough) {
  constexpr int FEWITERATIONS = 50;
  const std::vector<unsigned char> basis(clp->statusArray(),
                                         clp->statusArray() + simple.columns() + clp->numberRows());
  const INTERVAL before = box.of(column);
  // The box must change along with Clp's bounds: provenBound() and replace() both read it.
  box.lower[column] = range.low;
  box.upper[column] = range.high;
  clp->setColumnBounds(column, lowerEnd(range.low), upperEnd(range.high));
  clp->setMaximumIterations(FEWITERATIONS);
  if (!survives([&] { clp->dual(); })) replace();
  iterations += clp->numberIterations();
  const bool isInfeasible = clp->status() == 1;
  const double found =
      isInfeasible ? enough : provenBound(simple.cost, clp->dualRowSolution(), simple.constant);
  box.lower[column] = before.low;
  box.upper[column] = before.high;
  clp->setColumnBounds(column, lowerEnd(before.low), upperEnd(before.high));
  std::copy(basis.begin(), basis.end(), clp->statusArray());
  return std::min(found, enough);
}

// The solver's point, or what it left of one, within the box. A column that costs nothing may stand at the
// far end of its range, where functions have lost their digits.
void RELAXATION::takePoint(const ClpSimplex& solved) {
  constexpr double FAR = 1e8;
  const double* cost = solved.dualColumnSolution();
  x.assign(solved.primalColumnSolution(), solved.primalColumnSolution() + simple.columns());
  for (int j = 0; j < simple.columns(); ++j) {
    // An original integer column at 3e9 with a reduced cost of 0 goes to 1, or to 5 if its box
    // begins there.
    const bool isAnywhere =
        !std::isfinite(x[j]) || (j < simple.originals && std::abs(x[j]) > FAR && cost[j] == 0);
    const double usual = j >= simple.originals ? 0 : simple.isInteger[j] ? 1 : USUALSTART;
    x[j] = std::clamp(isAnywhere ? usual : x[j], box.lower[j], box.upper[j]);
  }
}

// Clp's word is no proof that there is no point. A problem in which every row may be missed has duals that
// are one.
PROOF RELAXATION::solveElastic(const std::vector<double>& cost, double constant) {
  constexpr double DEAR = 1e4;
  ClpSimplex elastic(*clp);
  const int columns = simple.columns();
  std::fill_n(elastic.objective(), columns, 0.0);
  letRowsMiss(elastic, 1);
  elastic.allSlackBasis(true);
  elastic.primal();
  iterations += elastic.numberIterations();
  // Without costs every point comes to 0, so a bound above 0 proves that there is none. For x >= 2
  // in a box of [0, 1], a dual of 1 gives 2 - 1 = 1.
  if (elastic.status() == 0 &&
      provenBound(std::vector<double>(columns), elastic.dualRowSolution(), 0) > LINEARTOLERANCE)
    return PROOF_INFEASIBLE;
  // So little is missed that it may be rounding errors. At a high price for it there is a bound at least.
  double dearest = 1;
  for (double c : cost) dearest = std::max(dearest, std::abs(c));
  std::copy(cost.begin(), cost.end(), elastic.objective());
  // These are the columns that letRowsMiss() has added. With a largest cost of 10, a miss costs
  // 1e5 per unit.
  std::fill_n(elastic.objective() + columns, elastic.numberColumns() - columns, DEAR * dearest);
  elastic.primal();
  iterations += elastic.numberIterations();
  if (elastic.status() != 0) return PROOF_NONE;
  takePoint(elastic);
  bound = provenBound(cost, elastic.dualRowSolution(), constant);
  return PROOF_BOUND;
}

// Any duals prove a bound, whatever the solver's tolerances did to them: the least that the rows' prices and
// the rest of the cost come to within the bounds.
double RELAXATION::provenBound(const std::vector<double>& cost, const double* given, double constant) {
  // For the least x with 2 * x >= 6 and x in [1, 10], a dual of 0.5 gives 3. An inexact 0.4 gives
  // 2.4 from the row and leaves a cost of 0.2, which adds 0.2 at x = 1: 2.6 is weaker but still
  // true. Limits come from the problem and the box, not from the clipped ends that Clp has.
  const int columns = simple.columns(), rows = simple.rows.lines();
  std::vector<double> dual(given, given + rows + cuts.size());
  std::vector<double>& left = reducedCost;
  std::vector<double> size(columns);
  left = cost;
  for (int j = 0; j < columns; ++j) size[j] = std::abs(cost[j]);
  auto take = [&](int column, double amount) {
    left[column] -= amount;
    size[column] += std::abs(amount);
  };
  double sum = constant, error = std::abs(constant);
  auto takeRow = [&](double& price, double low, double high) {
    // A positive price needs a lower limit and a negative one an upper limit. Where that is
    // missing the price becomes 0, which is still a valid dual; so a cut never keeps a negative
    // price.
    if (price > 0 ? low == -ENDLESS : high == ENDLESS) price = 0;
    if (price == 0) return;
    const double part = price * (price > 0 ? low : high);
    sum += part;
    error += std::abs(part);
  };
  for (int i = 0; i < rows; ++i) {
    takeRow(dual[i], simple.rowLower[i], simple.rowUpper[i]);
    if (dual[i] == 0) continue;
    for (auto [column, value] : simple.rows.line(i)) take(column, dual[i] * value);
  }
  for (size_t i = 0; i < cuts.size(); ++i) {
    const CUT& cut = cuts[i];
    takeRow(dual[rows + i], cut.low, ENDLESS);
    cutDual[i] = dual[rows + i];
    if (dual[rows + i] == 0) continue;
    for (auto [column, value] : cut.sum) take(column, dual[rows + i] * value);
  }
  for (int j = 0; j < columns; ++j) {
    const double end = left[j] > 0 ? box.lower[j] : box.upper[j];
    if (std::abs(end) > LARGEST && std::abs(left[j]) <= 1e-12 * size[j]) left[j] = 0; // rounding errors
    if (left[j] == 0) continue;
    if (!std::isfinite(end)) return -ENDLESS;
    sum += left[j] * end;
    error += std::abs(left[j] * end);
  }
  boundSize = error;
  // `error` adds up the sizes of all parts, as large ones may cancel in `sum` and leave their
  // rounding errors.
  return sum - ROUNDINGERROR * error;
}

} // namespace persa
