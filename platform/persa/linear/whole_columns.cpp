/*
 * Finds groups of continuous columns whose rows form a network once they are scaled and some lines
 * are turned round. FINDER reads the rows, then the bounds, and joins columns that share a row;
 * what speaks against a column is noted with it and gathered by group only at the end, when the
 * groups no longer grow. TURNS tells whether the signs can be made to fit.
 */
#include "platform/persa/linear/whole_columns.h"

#include "platform/persa/model/groups.h"

#include <cmath>

namespace persa {

namespace {

// Lines of which some have to be turned round, so that each two that are tied together have the signs they
// should. Member i + count stands for line i turned.
class TURNS {
public:
  explicit TURNS(int count) : count(count), groups(2 * count) {}
  void tie(int a, int b, bool opposite) {
    groups.join(a, opposite ? b + count : b);
    groups.join(a + count, opposite ? b : b + count);
  }
  // A line in one group with its own opposite would have to be turned and not turned. So it is
  // with x + y = 1, y + z = 1, x + z = 1, where each is 1/2.
  bool isPossible(int line) { return groups.of(line) != groups.of(line + count); }

private:
  int count;
  GROUPS groups;
};

class FINDER {
public:
  explicit FINDER(const PROBLEM& problem)
      : problem(problem), groups(problem.columns()), rowTurns(problem.rows()), columnTurns(problem.columns()),
        isBroken(problem.columns()), hasCounts(problem.columns()), hasWideRow(problem.columns()),
        hasLongColumn(problem.columns()), entries(problem.columns()), lastRow(problem.columns()),
        lastSign(problem.columns()) {}

  std::vector<bool> run(bool besideCounts) {
    for (int i = 0; i < problem.rows(); ++i)
      if (problem.rowType[i] != 'N') addRow(i);
    for (int j = 0; j < problem.columns(); ++j)
      if (!problem.isInteger(j)) addColumn(j);
    // The signs of a network: in each column, or in each row, two at most, which can be made opposite.
    std::vector<bool> fails(problem.columns()), failsByColumn(fails), failsByRow(fails), counts(fails);
    // One bad column spoils its whole group, as the others depend on its being whole.
    for (int j = 0; j < problem.columns(); ++j) {
      if (problem.isInteger(j)) continue;
      if (isBroken[j]) fails[groups.of(j)] = true;
      if (hasCounts[j]) counts[groups.of(j)] = true;
      if (hasLongColumn[j] || !(entries[j] == 0 || rowTurns.isPossible(lastRow[j])))
        failsByColumn[groups.of(j)] = true;
      if (hasWideRow[j] || !columnTurns.isPossible(j)) failsByRow[groups.of(j)] = true;
    }
    std::vector<bool> result(problem.columns());
    for (int j = 0; j < problem.columns(); ++j) {
      const int group = groups.of(j);
      // Either form of network will do, but the whole group must have the same one.
      result[j] = !problem.isInteger(j) && !fails[group] && !(failsByColumn[group] && failsByRow[group]) &&
                  (counts[group] || !besideCounts);
    }
    return result;
  }

private:
  static bool isMultiple(double value, double unit) {
    // An infinite bound or limit binds nothing, so it passes.
    return std::abs(value) >= INFINITE || std::abs(std::remainder(value, unit)) <= 1e-12 * unit;
  }

  // Integers count as constants here: they must only shift the limit by multiples of the unit.
  // With 0.5x - 0.5y + 1.5n = 2 the unit is 0.5, and x - y = 4 - 3n is whole.
  void addRow(int i) {
    const MATRIX& rows = problem.byRow;
    int one = -1, count = 0;
    double unit = 0;
    bool isEven = true;
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) {
      const int j = rows.index[k], sign = rows.value[k] > 0 ? 1 : -1;
      if (problem.isInteger(j)) continue;
      if (++count == 1) {
        one = j;
        unit = std::abs(rows.value[k]);
      } else {
        groups.join(j, one);
        isEven &= std::abs(rows.value[k]) == unit;
        // Equal signs need exactly one of the two columns turned. A third column has no tie, but
        // makes the row too wide.
        if (count == 2) columnTurns.tie(one, j, sign == firstSign);
      }
      if (count == 1) firstSign = sign;
      // The same for the two rows of a column.
      if (++entries[j] == 2) rowTurns.tie(lastRow[j], i, sign == lastSign[j]);
      if (entries[j] > 2) hasLongColumn[j] = true;
      lastRow[j] = i;
      lastSign[j] = sign;
    }
    if (count == 0) return;
    for (int k = rows.begin[i]; k < rows.begin[i + 1]; ++k) {
      const int j = rows.index[k];
      isEven &= isMultiple(rows.value[k], unit);
      if (problem.isInteger(j) && !(problem.lower[j] >= 0 && problem.upper[j] <= 1)) hasCounts[one] = true;
    }
    if (!isEven || !isMultiple(problem.rhs[i], unit)) isBroken[one] = true;
    if (count > 2) hasWideRow[one] = true;
  }

  void addColumn(int j) {
    if (!isMultiple(problem.lower[j], 1) || !isMultiple(problem.upper[j], 1)) isBroken[j] = true;
  }

  const PROBLEM& problem;
  GROUPS groups; // columns that hang together by rows
  TURNS rowTurns, columnTurns;
  std::vector<bool> isBroken, hasCounts, hasWideRow, hasLongColumn;
  std::vector<int> entries, lastRow, lastSign;
  int firstSign = 0;
};

} // namespace

std::vector<bool> wholeColumns(const PROBLEM& problem, bool besideCounts) {
  return FINDER(problem).run(besideCounts);
}

} // namespace persa
