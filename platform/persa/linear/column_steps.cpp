/*
 * Works out which continuous columns form networks, and in what steps their amounts can go. FINDER
 * reads the rows once: it joins columns that share a row and notes on single columns what speaks
 * against a network. Since groups still grow meanwhile, these notes are gathered by group only
 * afterwards. The steps then come from two passes over the numbers that a network has to meet: one
 * finds their common divisor, the other checks that they really are multiples of it.
 */
#include "platform/persa/linear/column_steps.h"

#include "platform/persa/model/groups.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace persa {

// Euclid's way, with the nearest multiple: 12 and 18 leave 6, 18 and 6 leave 0, so 6 is the
// answer. A rest up to 1e-9 of the larger number counts as 0. If one number is 0 the other comes
// back, so a search over many numbers can start from 0.
double commonDivisor(double a, double b) {
  const double nothing = 1e-9 * std::max(a, b);
  if (a > 0 && b > 0 && std::min(a, b) <= nothing) return std::min(a, b); // small, but no rounding error
  while (b > nothing) a = std::exchange(b, std::abs(std::remainder(a, b)));
  return a;
}

bool isMultiple(double value, double step) {
  // The second part grows with the value, as its rounding does: 1e6 in steps of 1 may be off by
  // about 1e-8.
  constexpr double ROUNDING = 1e-12, MANY = 1e-14;
  return std::abs(value) >= INFINITE ||
         std::abs(std::remainder(value, step)) <= ROUNDING * step + MANY * std::abs(value);
}

namespace {

// Lines of which some have to be turned round, so that each two that are tied together have the signs they
// should. Member i + count stands for line i turned.
class TURNS {
public:
  explicit TURNS(int count) : count(count), groups(2 * count) {}
  // Ties that contradict each other bring a line together with its own turned self: if a is
  // opposite to b and also like b, then b and b + count are both in a's group.
  void tie(int a, int b, bool opposite) {
    groups.join(a, opposite ? b + count : b);
    groups.join(a + count, opposite ? b : b + count);
  }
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

  // By column: the first one of its network, or -1.
  std::vector<int> networks() {
    // This counts into the fields, so a finder can do it once only: the second time, a column with
    // two entries would have four and seem too long.
    for (int i = 0; i < problem.rows(); ++i)
      if (problem.rowType[i] != 'N') addRow(i);
    const int columns = problem.columns();
    // The signs of a network: in each column, or in each row, two at most, which can be made opposite.
    std::vector<bool> fails(columns), failsByColumn(fails), failsByRow(fails);
    for (int j = 0; j < columns; ++j) {
      if (problem.isInteger(j)) continue;
      if (isBroken[j]) fails[groups.of(j)] = true;
      // Without entries lastRow is still 0, which says nothing about this column. Two rows of one
      // column are tied, so asking the last is enough.
      if (hasLongColumn[j] || !(entries[j] == 0 || rowTurns.isPossible(lastRow[j])))
        failsByColumn[groups.of(j)] = true;
      if (hasWideRow[j] || !columnTurns.isPossible(j)) failsByRow[groups.of(j)] = true;
    }
    std::vector<int> result(columns, -1);
    for (int j = 0; j < columns; ++j) {
      const int group = groups.of(j);
      // One of the two forms has to hold for the whole network; some columns in one and some in
      // the other won't do.
      if (!problem.isInteger(j) && !fails[group] && !(failsByColumn[group] && failsByRow[group]))
        result[j] = group;
    }
    return result;
  }

  std::vector<double> steps(bool besideCounts) {
    const std::vector<int> network = networks();
    const int columns = problem.columns();
    std::vector<bool> fails(columns), counts(columns);
    for (int j = 0; j < columns; ++j)
      if (!problem.isInteger(j) && hasCounts[j]) counts[groups.of(j)] = true;
    std::vector<double> step(columns), result(columns);
    // From 0, the numbers 24, 36 and 60 lead to 12.
    eachNumber([&](int j, double value) {
      double& ofAll = step[groups.of(j)];
      ofAll = commonDivisor(ofAll, std::abs(value));
    });
    // Rounding may have spoilt the divisor on the way, so the final one is tried on each number
    // again.
    eachNumber([&](int j, double value) {
      const int group = groups.of(j);
      if (value != 0 && !isMultiple(value, step[group])) fails[group] = true;
    });
    for (int j = 0; j < columns; ++j) {
      const int group = network[j];
      // With nothing but zeros to meet, the step is still 0, and 1 is taken.
      if (group >= 0 && !fails[group] && (counts[group] || !besideCounts))
        result[j] = step[group] > 0 ? step[group] : 1;
    }
    return result;
  }

private:
  // Looks at the bounds alone: addRow has made sure that it is an integer.
  bool isSwitch(int j) const { return problem.lower[j] >= 0 && problem.upper[j] <= 1; }

  // One with a single continuous column is a bound.
  bool linksColumns(int i) const {
    return std::ranges::count_if(problem.byRow.line(i),
                                 [&](auto entry) { return !problem.isInteger(entry.index); }) > 1;
  }

  // What is found goes to the row's first continuous column. The others are joined with it, so
  // networks() and steps() find it by group.
  void addRow(int i) {
    const bool isLink = linksColumns(i);
    int one = -1, count = 0, firstSign = 0;
    double size = 0;
    bool isEven = true, isBesideCounts = false;
    for (auto [j, value] : problem.byRow.line(i)) {
      const int sign = value > 0 ? 1 : -1;
      if (problem.isInteger(j)) {
        isBesideCounts |= !isSwitch(j);
        continue;
      }
      if (++count == 1) {
        one = j;
        size = std::abs(value);
        firstSign = sign;
      } else {
        groups.join(j, one);
        // No tolerance here: a rounding error in a coefficient breaks the network. takeEvenUnits
        // in cost_limits.cpp therefore evens them out first.
        isEven &= std::abs(value) == size;
        // Equal signs, as in x + y, become opposite if one of the two columns is turned.
        if (count == 2) columnTurns.tie(one, j, sign == firstSign);
      }
      if (!isLink) continue;
      if (++entries[j] == 2) rowTurns.tie(lastRow[j], i, sign == lastSign[j]);
      if (entries[j] > 2) hasLongColumn[j] = true;
      lastRow[j] = i;
      lastSign[j] = sign;
    }
    if (count == 0) return;
    if (isBesideCounts) hasCounts[one] = true;
    if (!isEven) isBroken[one] = true;
    if (count > 2) hasWideRow[one] = true;
  }

  // All that the columns' steps have to meet: what stands beside them in their rows, and their bounds.
  template <class USE>
  void eachNumber(const USE& use) {
    for (int i = 0; i < problem.rows(); ++i) {
      const auto line = problem.byRow.line(i);
      const auto first =
          std::ranges::find_if(line, [&](auto entry) { return !problem.isInteger(entry.index); });
      if (problem.rowType[i] == 'N' || first == line.end()) continue;
      // In a network this is the size of all continuous coefficients in the row, so the quotient
      // is what amounts add up to: 2x - 2y = 24 tells 12. Elsewhere it means nothing, but
      // networks() has refused those columns.
      const auto [one, size] = *first;
      for (auto [j, value] : line)
        if (problem.isInteger(j)) use(one, value / size);
      if (std::abs(problem.rhs[i]) < INFINITE) use(one, problem.rhs[i] / size);
    }
    for (int j = 0; j < problem.columns(); ++j)
      for (double end : {problem.lower[j], problem.upper[j]})
        if (!problem.isInteger(j) && std::abs(end) < INFINITE) use(j, end);
  }

  const PROBLEM& problem;
  GROUPS groups; // columns that hang together by rows
  TURNS rowTurns, columnTurns;
  std::vector<bool> isBroken, hasCounts, hasWideRow, hasLongColumn;
  std::vector<int> entries, lastRow, lastSign;
};

} // namespace

std::vector<double> columnSteps(const PROBLEM& problem, bool besideCounts) {
  return FINDER(problem).steps(besideCounts);
}

std::vector<int> networksOf(const PROBLEM& problem) {
  return FINDER(problem).networks();
}

} // namespace persa
