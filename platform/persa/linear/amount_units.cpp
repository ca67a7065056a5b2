/*
 * Rewrites a problem so that its continuous columns and its rows count in units that suit their
 * amounts, and takes points back. The constructor estimates each column's size from the
 * relaxation's point, frees large integers that are whole anyway, picks the units, and lets write
 * apply them to its copy. Columns that are added up alike are grouped first, since their sizes are
 * shared and an integer among them rules out a unit. Without a problem in the result, restore and
 * counted must not be used: the unit list may be empty.
 */
#include "platform/persa/linear/amount_units.h"

#include "platform/persa/linear/column_steps.h"
#include "platform/persa/model/groups.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace persa {

namespace {

constexpr double NOTHING = 1e-9; // what the simplex method may leave of 0
// Sizes from 0.1 to below 1e6 are ordinary; 1e15 or more is no real amount, and so not large
// either.
constexpr double SMALL = 0.1, LARGE = 1e6, NOAMOUNT = 1e15;

bool isLarge(double size) {
  return size >= LARGE && size < NOAMOUNT;
}

bool isSwitch(const PROBLEM& problem, int j) {
  return problem.isInteger(j) && problem.lower[j] >= 0 && problem.upper[j] <= 1;
}

// Columns that are added up as they are count in the same unit.
GROUPS countedAlike(const PROBLEM& problem) {
  GROUPS alike(problem.columns());
  std::vector<MATRIX::ENTRY> entries;
  for (int i = 0; i < problem.rows(); ++i) {
    entries.clear();
    for (const MATRIX::ENTRY entry : problem.byRow.line(i))
      if (!isSwitch(problem, entry.index)) entries.push_back({entry.index, std::abs(entry.value)});
    // Sorting puts equal coefficients side by side, so comparing neighbours finds them all. In 2x
    // - 2y + 3z, x and y are joined and z stays apart.
    std::ranges::sort(entries, {}, &MATRIX::ENTRY::value);
    for (size_t k = 1; k < entries.size(); ++k)
      if (entries[k].value == entries[k - 1].value) alike.join(entries[k].index, entries[k - 1].index);
  }
  return alike;
}

// How large the amounts of each unit are: as large as what they are weighed against. Where nothing is, a
// column may stand at a far limit that means "none", and its size is an ordinary one.
std::vector<double> sizesOf(const PROBLEM& problem, const double* point, GROUPS& alike) {
  // Each row offers a column its largest amount, divided by the column's coefficient; the column
  // that has this largest amount itself gets the second largest. The smallest offer counts. In x -
  // y <= 0 with x = 1000 and y = 20, x gets 20 and y gets 1000.
  std::vector<double> size(problem.columns(), INFINITE), largest(problem.columns());
  for (int i = 0; i < problem.rows(); ++i) {
    double most = std::abs(problem.rhs[i]) < INFINITE ? std::abs(problem.rhs[i]) : 0, second = 0;
    auto amount = [&](int j, double value) {
      return std::abs(value * (problem.isInteger(j) && point[j] == 0 ? 1 : point[j]));
    };
    for (auto [j, value] : problem.byRow.line(i)) {
      // The second largest needs the old value of most, so it is updated first.
      second = std::max(second, std::min(most, amount(j, value)));
      most = std::max(most, amount(j, value));
    }
    for (auto [j, value] : problem.byRow.line(i))
      size[j] = std::min(size[j], (amount(j, value) < most ? most : second) / std::abs(value));
  }
  for (int j = 0; j < problem.columns(); ++j) {
    double& ofAll = largest[alike.of(j)];
    // A column in no row still has an infinite size here and adds at most 1: standing at 1e9, it
    // counts as 1.
    ofAll = std::max({ofAll, std::min(std::abs(point[j]), 1.0), size[j] < INFINITE ? size[j] : 0});
  }
  for (int j = 0; j < problem.columns(); ++j) size[j] = largest[alike.of(j)];
  return size;
}

} // namespace

AMOUNTUNITS::AMOUNTUNITS(const PROBLEM& original, const double* point) {
  constexpr int DIGITS = 3; // of amounts in units of their own
  const int columns = original.columns();
  std::vector<double> step = columnSteps(original, true);
  GROUPS alike = countedAlike(original);
  const std::vector<double> size = sizesOf(original, point, alike);
  auto isOdd = [&](int j) {
    return isLarge(size[j]) || (size[j] > NOTHING && size[j] < SMALL && !original.isInteger(j));
  };
  auto isConcerned = [&](int j) { return isOdd(j) || (step[j] != 0 && step[j] != 1); };
  // Nothing is copied when all columns are of ordinary size and go in steps of 1 or in none.
  if (std::ranges::none_of(std::views::iota(0, columns), isConcerned)) return;
  problem = original;
  // Freed columns have another type now, so the steps are worked out again.
  if (freeWholeOnes(size)) step = columnSteps(*problem, true);
  // Kept by group: one integer, which can't be rescaled, holds its whole group at unit 1. Freed
  // columns no longer count as integers here.
  std::vector<bool> hasIntegers(columns); // which count in pieces
  for (int j = 0; j < columns; ++j)
    if (problem->isInteger(j)) hasIntegers[alike.of(j)] = true;
  unit.assign(columns, 1);
  for (int j = 0; j < columns; ++j) {
    if (hasIntegers[alike.of(j)]) continue;
    // A step serves as the unit while the amount is below a million steps: 5000 in steps of 0.01
    // is. Otherwise a power of ten leaves three digits before the point: 5e7 gets 1e5, and 0.05
    // gets 1e-4, both counting 500.
    if (step[j] > 0 && size[j] < LARGE * step[j])
      unit[j] = step[j];
    else if (isOdd(j))
      unit[j] = std::pow(10, std::floor(std::log10(size[j])) + 1 - DIGITS);
  }
  if (std::ranges::all_of(unit, [](double one) { return one == 1; }))
    problem.reset();
  else
    write();
}

bool AMOUNTUNITS::freeWholeOnes(const std::vector<double>& size) {
  for (int j = 0; j < problem->columns(); ++j)
    if (problem->isInteger(j) && !isSwitch(*problem, j) && isLarge(size[j])) freed.push_back(j);
  // All candidates are made continuous before the steps are computed, so none passes merely
  // because another still counts as an integer. Those that fail become integers again, and the
  // rounds go on until none fails.
  for (size_t before = freed.size() + 1; freed.size() < before;) {
    before = freed.size();
    for (int j : freed) problem->columnType[j] = 'C';
    const std::vector<double> step = columnSteps(*problem);
    const auto isKept = [&](int j) { return step[j] == 0 || !isMultiple(step[j], 1); };
    for (int j : freed)
      if (isKept(j)) problem->columnType[j] = 'I';
    std::erase_if(freed, isKept);
  }
  return !freed.empty();
}

void AMOUNTUNITS::write() {
  MATRIX& rows = problem->byRow;
  // An amount is now its old value divided by the unit, so costs are multiplied to keep the
  // objective: with unit 0.01, a limit of 50 becomes 5000 and a cost of 3 becomes 0.03. Infinite
  // limits must stay as they are.
  for (int j = 0; j < problem->columns(); ++j) {
    if (std::abs(problem->lower[j]) < INFINITE) problem->lower[j] /= unit[j];
    if (std::abs(problem->upper[j]) < INFINITE) problem->upper[j] /= unit[j];
    problem->cost[j] *= unit[j];
  }
  for (int i = 0; i < problem->rows(); ++i) {
    // A row counts as the column that matters most in it, unless that has a small coefficient.
    double most = 0, rowUnit = 1;
    for (auto [j, value] : rows.line(i)) {
      if (problem->isInteger(j) || std::abs(value) * unit[j] <= most) continue;
      most = std::abs(value) * unit[j];
      const double size = std::log10(std::abs(value));
      // With unit 1, a leading coefficient of 0.02 gives a row unit of 0.1 and becomes 0.2; 5000
      // gives 1000 and becomes 5; 50 stays. A row of integers alone keeps 1.
      rowUnit = unit[j] * std::pow(10, size < 0 ? std::ceil(size) : size >= 3 ? std::floor(size) : 0);
    }
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) {
      const double own = unit[rows.index[k]]; // whole results stay exact
      // The ratio is formed so that it is at least 1: dividing by 100 is exact where multiplying
      // by 0.01 would round.
      rows.value[k] = own >= rowUnit ? rows.value[k] * (own / rowUnit) : rows.value[k] / (rowUnit / own);
    }
    if (std::abs(problem->rhs[i]) < INFINITE) problem->rhs[i] /= rowUnit;
  }
  // Only the rows were rewritten, so the columns' copy of the matrix has to be built anew.
  problem->byColumn = transposed(rows, problem->columns());
}

// Expects one value for each column, in the new units. Freed columns become NAN, because the
// search did not hold them to whole values.
void AMOUNTUNITS::restore(std::vector<double>& x) const {
  for (size_t j = 0; j < x.size(); ++j) x[j] *= unit[j];
  for (int j : freed) x[j] = NAN;
}

} // namespace persa
