#include "platform/persa/linear/cbc_model.h"

#include "platform/persa/linear/column_steps.h"
#include "platform/persa/lists/extension.h"

#include <CbcModel.hpp>
#include <CbcSOS.hpp>
#include <CglProbing.hpp>

#include <algorithm>
#include <cmath>
#include <limits>
#include <memory>
#include <numeric>

namespace persa {

// Cgl fixes columns at infinity when it restores a point with huge values, and Clp ends the process over
// them. Any other value shows as well that the point is of no use. Not seen lately.
void CLPSOLVER::initialSolve() {
  for (int j = 0; j < getNumCols(); ++j)
    if (getColUpper()[j] <= -INFINITE || getColLower()[j] >= INFINITE) setColBounds(j, 0, 0);
  if (isWide(*getModelPtr())) setHintParam(OsiDoPresolveInInitial, false, OsiHintDo);
  OsiClpSolverInterface::initialSolve();
}

// Clp leaves out what is fixed before it solves. It marks rows of two or more columns with a 2 for that,
// and in tiny models takes this for a place beyond their end. Not seen lately.
void CLPSOLVER::resolve() {
  constexpr unsigned KEEPWHOLE = 2048;
  if (std::max(getNumRows(), getNumCols()) <= 2) setSpecialOptions(specialOptions() | KEEPWHOLE);
  OsiClpSolverInterface::resolve();
}

namespace {

// Where a 0/1 column only switches a row off, its coefficient need not be larger than what the rest of the
// row can reach. A much larger one would drown the rest in rounding errors. Not seen lately.
void shrinkBigM(ClpSimplex& clp, const PROBLEM& problem) {
  constexpr double BIG = 1e4, MUCH = 10;
  const MATRIX& rows = problem.byRow;
  if (std::none_of(rows.value.begin(), rows.value.end(), [](double a) { return std::abs(a) >= BIG; })) return;
  LARGELIST<double> lower = problem.lower, upper = problem.upper;
  impliedBounds(problem, lower, upper);
  auto isSwitch = [&](int j) {
    return problem.isInteger(j) && problem.lower[j] == 0 && problem.upper[j] == 1;
  };
  for (int i = 0; i < problem.rows(); ++i) {
    if (problem.rowType[i] != 'L' && problem.rowType[i] != 'G') continue;
    const double sign = problem.rowType[i] == 'L' ? 1 : -1; // the sum is at most rhs
    double rhs = sign * problem.rhs[i], highest = 0;
    int big = -1, count = 0;
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) {
      const double a = sign * rows.value[k], end = a > 0 ? upper[rows.index[k]] : lower[rows.index[k]];
      if (std::abs(a) >= BIG && isSwitch(rows.index[k]))
        big = k, ++count;
      else
        highest += std::abs(end) >= INFINITE ? INFINITE : a * end;
    }
    if (count != 1 || highest >= INFINITE) continue;
    // Where the column is 0 (a > 0) or 1, the row says nothing, and need not say it so loudly.
    const double a = sign * rows.value[big], room = a > 0 ? rhs - highest : rhs - a - highest;
    const double smaller = a > 0 ? highest - (rhs - a) : rhs - highest; // with all digits that the rest has
    if (room <= 0 || smaller * a <= 0 || std::abs(smaller) * MUCH > std::abs(a)) continue;
    clp.modifyCoefficient(i, rows.index[big], sign * smaller);
    if (a > 0) rhs = highest;
    if (sign > 0)
      clp.setRowUpper(i, rhs);
    else
      clp.setRowLower(i, -rhs);
  }
}

// Amounts in cents that add up to a row's limit exactly miss it a little in floating point, and no continuous
// column can make up for that. Billions are too much for Cbc's cuts, whole or not.
void forgiveRounding(ClpSimplex& clp, const PROBLEM& problem) {
  constexpr double LEEWAY = 2e-14, LARGE = 1e6;
  const MATRIX& rows = problem.byRow;
  for (int i = 0; i < problem.rows(); ++i) {
    bool isExact = true, isWhole = true;
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) {
      isExact &= rows.value[k] == std::round(rows.value[k]);
      isWhole &= problem.isInteger(rows.index[k]);
    }
    const double lower = clp.rowLower()[i], upper = clp.rowUpper()[i];
    if (!isWhole || (lower <= -COIN_DBL_MAX && upper >= COIN_DBL_MAX)) continue;
    const double leeway = isExact ? 0 : LEEWAY;
    double largest = std::abs(problem.rhs[i]);
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k)
      largest = std::max(largest, std::abs(rows.value[k]));
    std::vector<MATRIX::ENTRY> entries; // as they are by now, with a smaller big M
    if (largest > LARGE) {
      largest = std::min(std::abs(lower), std::abs(upper));
      for (auto [j, value] : rows.line(i)) entries.push_back({j, clp.matrix()->getCoefficient(i, j)});
      for (auto [j, value] : entries) largest = std::max(largest, std::abs(value));
    }
    const double scale = largest > LARGE ? std::ldexp(1, std::ilogb(LARGE) - std::ilogb(largest)) : 1;
    for (auto [j, value] : entries) clp.modifyCoefficient(i, j, scale * value);
    if (lower > -COIN_DBL_MAX) clp.setRowLower(i, scale * (lower - leeway * std::abs(lower)));
    if (upper < COIN_DBL_MAX) clp.setRowUpper(i, scale * (upper + leeway * std::abs(upper)));
  }
}

} // namespace

void loadCbc(CLPSOLVER& solver, const PROBLEM& problem, MODEL& model) {
  ClpSimplex& clp = *solver.getModelPtr();
  loadClp(clp, problem);
  shrinkBigM(clp, problem);
  forgiveRounding(clp, problem);
  prepareClp(clp, model, costFactor(problem));
  solver.messageHandler()->setLogLevel(0);
}

// Columns that are whole by themselves, and of which Cbc may know. Its preprocessing goes astray with free
// ones, and ends those without an end at some 1E10: none where one of them may come near that.
static std::vector<bool> toldColumns(const CLPSOLVER& relaxation, const PROBLEM& problem) {
  constexpr double LARGEST = 1e8;
  const std::vector<double> step = columnSteps(problem, true);
  std::vector<bool> told(problem.columns());
  for (int j = 0; j < problem.columns(); ++j)
    told[j] = step[j] > 0 && isMultiple(step[j], 1) &&
              (problem.lower[j] > -INFINITE || problem.upper[j] < INFINITE);
  for (int i = 0; i < problem.rows(); ++i) {
    double largest = std::abs(problem.rhs[i]);
    for (auto [j, value] : problem.byRow.line(i))
      largest = std::max(largest, std::abs(value) * std::max(1.0, std::abs(relaxation.getColSolution()[j])));
    const auto isTold = [&](const MATRIX::ENTRY entry) { return told[entry.index]; };
    if (largest >= LARGEST && std::ranges::any_of(problem.byRow.line(i), isTold))
      return std::vector<bool>(problem.columns());
  }
  return told;
}

void allowBranches(CLPSOLVER& solver, const PROBLEM& problem, MODEL& model) {
  ClpSimplex& clp = *solver.getModelPtr();
  const std::vector<bool> isTold = toldColumns(solver, problem); // cuts are stronger for it
  for (int j = 0; j < problem.columns(); ++j)
    if (problem.isInteger(j) || isTold[j]) solver.setInteger(j);
  solver.setCleanupScaling(1); // else points count that miss rows which scaling has made small
  listenTo(clp, model, COUNTING);
  clp.setMaximumIterations(std::numeric_limits<int>::max()); // all counted together from now on
}

static bool isFree(const PROBLEM& problem, int j) {
  return problem.isInteger(j) && problem.lower[j] <= -INFINITE && problem.upper[j] >= INFINITE;
}

// Cbc calls some problems infeasible that have free integers; so these get bounds, far from where they are in
// the relaxation. Not seen lately.
constexpr double FAR = 1e7;

bool limitFree(CLPSOLVER& relaxation, const PROBLEM& problem, bool wanted) {
  bool found = false;
  for (int j = 0; j < problem.columns(); ++j) {
    if (!isFree(problem, j)) continue;
    const double x = std::round(relaxation.getColSolution()[j]);
    relaxation.setColBounds(j, wanted ? x - FAR : -COIN_DBL_MAX, wanted ? x + FAR : COIN_DBL_MAX);
    found = true;
  }
  return found;
}

bool isAtLimits(const CLPSOLVER& relaxation, const PROBLEM& problem, const std::vector<double>& x) {
  for (size_t j = 0; j < x.size(); ++j)
    if (isFree(problem, int(j)) && std::abs(x[j] - relaxation.getColSolution()[j]) > FAR / 2) return true;
  return false;
}

bool REDUCTION::preprocess() {
  CglProbing probing;
  probing.setUsingObjective(1);
  probing.setMaxPass(3);
  probing.setMaxProbeRoot(whole.getNumCols());
  probing.setMaxElements(100);
  probing.setMaxLookRoot(50);
  // With its other kind of cuts at the same time it cuts off optimal points.
  constexpr int STRONGERROWS = 2;
  probing.setRowCuts(STRONGERROWS);
  process.messageHandler()->setLogLevel(0);
  process.addCutGenerator(&probing);
  // The presolve's dual step would also act on integers, and cut off optimal solutions.
  constexpr int PASSES = 10, SPAREINTEGERS = 4096, USUAL = 6;
  const int findSets = original.priority.empty() && !model.parameters.whole(PAR_BINARIESFIRST) ? 2 : 0;
  relaxed.assign(whole.getColSolution(), whole.getColSolution() + whole.getNumCols());
  whole.setHintParam(OsiDoInBranchAndCut, true, OsiHintDo);
  reduced = process.preProcessNonDefault(whole, findSets, PASSES, SPAREINTEGERS + USUAL);
  whole.setHintParam(OsiDoInBranchAndCut, false, OsiHintDo);
  if (!reduced || model.stopCode) return false;
  reduced->setHintParam(OsiDoInBranchAndCut, false, OsiHintDo);
  correctConstant();
  columns.assign(process.originalColumns(), process.originalColumns() + reduced->getNumCols());
  return true;
}

// The preprocessing may write costs by other columns, and then takes the constant that is left of them with
// the wrong sign.
void REDUCTION::correctConstant() {
  const OsiSolverInterface& rewritten = *process.startModel();
  if (rewritten.getNumCols() != whole.getNumCols()) return;
  auto valueIn = [&](const OsiSolverInterface& solver) {
    double offset = 0;
    solver.getDblParam(OsiObjOffset, offset);
    return std::inner_product(relaxed.begin(), relaxed.end(), solver.getObjCoefficients(), -offset);
  };
  const double value = valueIn(whole), error = valueIn(rewritten) - value;
  if (std::abs(error) <= 1e-9 * std::max(1.0, std::abs(value))) return;
  double offset = 0;
  reduced->getDblParam(OsiObjOffset, offset);
  reduced->setDblParam(OsiObjOffset, offset + error);
}

bool REDUCTION::needsBranches(int column) const {
  const int before = originalColumn(column);
  return before < original.columns() && original.isInteger(before);
}

void REDUCTION::describe(CbcModel& tree) {
  for (int j = 0; j < problem().getNumCols(); ++j)
    if (problem().isInteger(j) && !needsBranches(j)) tree.setOptionalInteger(j);
  if (!reduced || !process.numberSOS()) return;
  std::vector<CbcSOS> sets;
  std::vector<OsiObject*> objects;
  const int* start = process.startSOS();
  for (int i = 0; i < process.numberSOS(); ++i) {
    sets.emplace_back(&tree, start[i + 1] - start[i], process.whichSOS() + start[i],
                      process.weightSOS() + start[i], i, process.typeSOS()[i]);
    sets.back().setPriority(10); // before the single integers
  }
  for (CbcSOS& set : sets) objects.push_back(&set);
  tree.addObjects(int(objects.size()), objects.data());
}

std::vector<double> REDUCTION::restored(const double* point) {
  if (!reduced) return {point, point + whole.getNumCols()};
  std::unique_ptr<OsiSolverInterface> fixed(reduced->clone());
  listenTo(*dynamic_cast<OsiClpSolverInterface&>(*fixed).getModelPtr(), model, PATIENTLY);
  for (int j = 0; j < fixed->getNumCols(); ++j)
    if (fixed->isInteger(j) && needsBranches(j))
      fixed->setColBounds(j, std::round(point[j]), std::round(point[j]));
  fixed->resolve();
  process.postProcess(*fixed, 0);
  const double* x = whole.getColSolution();
  return {x, x + whole.getNumCols()};
}

// Cbc takes for whole what is nearly so. Large coefficients make much of a small fraction: rounding it must
// not break a row.
double integerTolerance(const CLPSOLVER& relaxation, const PROBLEM& problem, const PARAMETERS& parameters) {
  double largest = 0;
  const CoinPackedMatrix& matrix = *relaxation.getMatrixByCol();
  for (int j = 0; j < problem.columns(); ++j) {
    if (!problem.isInteger(j)) continue;
    const CoinBigIndex begin = matrix.getVectorStarts()[j], end = begin + matrix.getVectorLengths()[j];
    for (CoinBigIndex k = begin; k < end; ++k) largest = std::max(largest, std::abs(matrix.getElements()[k]));
  }
  return std::clamp(std::max(1e-9, parameters[PAR_FEASTOL]) / largest, 1e-12,
                    std::max(1e-12, std::min(parameters[PAR_INTTOL], parameters[PAR_RELINTTOL])));
}

// Trying branches, Clp takes rows of two columns for a place beyond the end of tiny models, too, but has no
// switch for it there.
void padTiny(CbcModel& tree) {
  constexpr int TINY = 2;
  while (std::max(tree.getNumRows(), tree.getNumCols()) <= TINY)
    tree.solver()->addRow(CoinPackedVector(), -COIN_DBL_MAX, COIN_DBL_MAX);
}

// With the objective as a row, probing cuts off optimal points where integers are not just 0 or 1. Not seen
// lately.
bool canProbeObjective(const OsiSolverInterface& problem) {
  for (int j = 0; j < problem.getNumCols(); ++j)
    if (problem.isInteger(j) && (problem.getColLower()[j] < 0 || problem.getColUpper()[j] > 1)) return false;
  return true;
}

// Cbc's rounding, which the feasibility pump calls as well with costs of its own, moves an integer by one at
// a time for as long as it pays, and can't be stopped. The limits that helpers set are too far for that.
bool canRound(const OsiSolverInterface& solver) {
  constexpr double LONG = 1e6, HELPERS = 1e8;
  for (int j = 0; j < solver.getNumCols(); ++j) {
    const double cost = solver.getObjCoefficients()[j] * solver.getObjSense(), most = solver.getColUpper()[j];
    if (!solver.isInteger(j)) continue;
    if (most >= HELPERS && most < COIN_DBL_MAX) return false;
    if (cost == 0) continue;
    if (cost < 0 ? solver.getColUpper()[j] > LONG : solver.getColLower()[j] < -LONG) return false;
  }
  return true;
}

// Cbc's greedy covers end the process when rounding errors are left of a row that they have covered. There
// are none where all coefficients and limits are whole.
bool canCover(const OsiSolverInterface& problem) {
  auto areWhole = [](const double* value, int count) {
    return std::all_of(value, value + count, [](double one) { return one == std::floor(one); });
  };
  const CoinPackedMatrix& matrix = *problem.getMatrixByCol();
  return areWhole(problem.getRowLower(), problem.getNumRows()) &&
         areWhole(problem.getRowUpper(), problem.getNumRows()) &&
         areWhole(matrix.getElements(), int(matrix.getNumElements()));
}

} // namespace persa
