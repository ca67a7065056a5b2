/*
 * Lets through only those knapsack cover cuts of Cgl that a single row of the problem proves. Each
 * candidate is checked against the rows that hold its first column, taken once as an upper and
 * once as a lower limit. A cut that can't be settled is dropped, which costs strength but no
 * solution.
 */
#include "platform/persa/linear/cover_cuts.h"

#include <OsiSolverInterface.hpp>

#include <algorithm>
#include <cmath>
#include <limits>
#include <vector>

namespace persa {

namespace {

struct ITEM {
  double weight, gain;
};

// What the best choice of items within the limit gains. Infinite: nobody knows.
double mostWithin(double limit, const std::vector<ITEM>& items) {
  constexpr size_t MANY = 1000;
  // Not even the empty choice fits, so no point meets the row and every cut follows from it.
  if (limit < 0) return -std::numeric_limits<double>::infinity();
  std::vector<ITEM> sums{{0, 0}}; // a heavier one gains more
  for (auto [weight, gain] : items) {
    // `before` stays fixed, so that no item is taken twice. With limit 5 and items (3, 2) and (2,
    // 2), the sum (3, 2) goes because (2, 2) is lighter and gains as much; (5, 4) remains and
    // gives 4.
    for (size_t i = 0, before = sums.size(); i < before; ++i)
      if (sums[i].weight + weight <= limit) sums.push_back({sums[i].weight + weight, sums[i].gain + gain});
    std::ranges::sort(sums, {}, &ITEM::weight);
    size_t kept = 1;
    for (const ITEM& sum : sums)
      if (sum.gain > sums[kept - 1].gain) sums[kept++] = sum;
    // The caller's comparison then fails, and the cut is dropped.
    if (kept > MANY) return std::numeric_limits<double>::infinity();
    sums.resize(kept);
  }
  return sums.back().gain;
}

class CHECKER {
public:
  explicit CHECKER(const OsiSolverInterface& solver)
      : solver(solver), rows(*solver.getMatrixByRow()), columns(*solver.getMatrixByCol()),
        share(solver.getNumCols()) {}

  bool isRight(const OsiRowCut& cut) {
    const CoinPackedVector& entries = cut.row();
    const int *index = entries.getIndices(), count = entries.getNumElements();
    if (count == 0) return false;
    for (int k = 0; k < count; ++k) share[index[k]] = entries.getElements()[k];
    bool result = false;
    for (CoinBigIndex k = columns.getVectorFirst(*index); k < columns.getVectorLast(*index); ++k) {
      const int row = columns.getIndices()[k];
      result = result || follows(cut, row, 1, solver.getRowUpper()[row]) ||
               follows(cut, row, -1, -solver.getRowLower()[row]);
    }
    // `share` must be all zero again before the next cut, as `follows` takes any other entry for a
    // column of the cut.
    for (int k = 0; k < count; ++k) share[index[k]] = 0;
    return result;
  }

private:
  // From the row times `sign` being at most `limit`. All columns stand where they leave most room, and those
  // of the cut may go to their other end.
  bool follows(const OsiRowCut& cut, int row, double sign, double limit) const {
    constexpr double NOISE = 1e-9, LITTLE = 1e-6;
    if (limit >= COIN_DBL_MAX) return false;
    double room = limit, size = std::abs(limit), most = cut.ub();
    int missing = cut.row().getNumElements();
    std::vector<ITEM> items;
    for (CoinBigIndex k = rows.getVectorFirst(row); k < rows.getVectorLast(row); ++k) {
      const int j = rows.getIndices()[k];
      const double weight = sign * rows.getElements()[k], lower = solver.getColLower()[j],
                   upper = solver.getColUpper()[j], end = weight > 0 ? lower : upper,
                   gain = weight > 0 ? share[j] : -share[j];
      if (std::abs(end) >= COIN_DBL_MAX) return false;
      room -= weight * end;
      size += std::abs(weight * end);
      if (share[j] == 0) continue;
      // An item stands for one whole step from end to end, so its weight is the bare coefficient.
      if (!solver.isInteger(j) || upper - lower > 1) return false;
      --missing;
      most -= share[j] * end;
      if (lower < upper && gain > 0) items.push_back({std::abs(weight), gain});
    }
    // For 3x + 3y + 3z <= 6 and the cut x + y + z <= 2, room is 6 and two items of weight 3 fit.
    // They gain 2, which is no more than 2: the cut follows.
    return missing == 0 && mostWithin(room + NOISE * size, items) <= most + LITTLE;
  }

  const OsiSolverInterface& solver;
  const CoinPackedMatrix &rows, &columns;
  std::vector<double> share; // of each column in the cut
};

} // namespace

void COVERCUTS::generateCuts(const OsiSolverInterface& solver, OsiCuts& cuts, CglTreeInfo info) {
  OsiCuts found;
  CglKnapsackCover::generateCuts(solver, found, info);
  if (found.sizeRowCuts() == 0) return;
  CHECKER checker(solver);
  for (int k = 0; k < found.sizeRowCuts(); ++k)
    if (checker.isRight(found.rowCut(k))) cuts.insert(found.rowCut(k));
}

} // namespace persa
