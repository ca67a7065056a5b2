/*
 * Rewrites a small problem with unbounded integers in whole combinations of them, so that a search
 * doesn't run on for ever. Rows, bounds and objective first become lines with whole coefficients;
 * a linear problem then finds the lines that can be left ever farther behind, and Euclid's
 * algorithm on the remaining ones parts the combinations that change them from those that don't.
 * These steps must run in this order, as each uses what the one before has left in `lines`. The
 * first kind makes up the problem to be searched; `restored` later adds enough of the second kind
 * to meet the lines left behind.
 */
#include "platform/persa/linear/endless_integers.h"

#include "platform/persa/linear/column_steps.h"
#include "platform/persa/model/solvers.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

namespace persa {

namespace {

using NUMBERS = std::vector<long>;

// Thrown wherever numbers outgrow what can be reckoned with reliably; the constructor catches it
// and leaves the problem uncombined.
struct TOOLARGE {};

// a * x - b * y
long difference(long a, long x, long b, long y) {
  constexpr long MOST = 1L << 40;
  // Two factors of up to 2^40 make at most 2^80, so 128 bits hold the products before the check.
  const __int128 result = __int128(a) * x - __int128(b) * y;
  if (result > MOST || result < -MOST) throw TOOLARGE();
  return long(result);
}

void subtract(NUMBERS& from, double times, const NUMBERS& what) {
  const long count = std::lround(times);
  for (size_t k = 0; k < from.size(); ++k) from[k] = difference(1, from[k], count, what[k]);
}

// Takes a column out of all rows by means of the first one that has it, which goes. Tells its place.
size_t eliminate(std::vector<NUMBERS>& rows, int column) {
  // If no row has the column, the place is the number of rows, which the caller can tell from that
  // of any equation.
  const auto first = std::find_if(rows.begin(), rows.end(), [&](const NUMBERS& row) { return row[column]; });
  const size_t place = first - rows.begin();
  if (first == rows.end()) return place;
  const NUMBERS used = *first;
  rows.erase(first);
  for (NUMBERS& row : rows) {
    const long other = row[column];
    if (other == 0) continue;
    // Cross-multiplying keeps the numbers whole: taking the second column out of (1, 2) by (1, 3)
    // gives 3 * (1, 2) - 2 * (1, 3) = (1, 0).
    for (size_t k = 0; k < row.size(); ++k) row[k] = difference(used[column], row[k], other, used[k]);
    // Without dividing by the common factor, the numbers would grow with each column taken out.
    const long common = std::accumulate(row.begin(), row.end(), 0L, std::gcd<long, long>);
    if (common > 1)
      for (long& value : row) value /= common;
  }
  return place;
}

// Euclid's algorithm: changes the vectors from `first` on by each other until only that one has an entry in
// this place. False: none had one.
bool gather(std::vector<NUMBERS>& vectors, size_t first, size_t place) {
  for (;;) {
    size_t least = vectors.size();
    int count = 0;
    for (size_t k = first; k < vectors.size(); ++k) {
      if (vectors[k][place] == 0) continue;
      ++count;
      if (least == vectors.size() || std::abs(vectors[k][place]) < std::abs(vectors[least][place])) least = k;
    }
    if (count == 0) return false;
    std::swap(vectors[first], vectors[least]);
    if (count == 1) return true;
    // The nearest multiple leaves at most half of the least entry, so this ends. From 10 and 4, 10
    // - 3 * 4 = -2 remains, and then 4 - 2 * 2 = 0. Only whole multiples are subtracted, so the
    // vectors still reach the same whole points.
    for (size_t k = first + 1; k < vectors.size(); ++k)
      subtract(vectors[k], double(vectors[k][place]) / double(vectors[first][place]), vectors[first]);
  }
}

// Makes the first places of some vectors small, by changing them by each other: between few numbers
// there is little to try.
void shorten(MODEL& model, std::vector<NUMBERS>& vectors, size_t first, size_t end, size_t places) {
  auto product = [&](const NUMBERS& a, const NUMBERS& b) {
    double sum = 0; // two of these numbers may make more than one can hold
    for (size_t k = 0; k < places; ++k) sum += double(a[k]) * double(b[k]);
    return sum;
  };
  constexpr int MOST = 1000; // passes; some 40 are many, but between large numbers there may be no end
  bool isShorter = true;
  for (int pass = 0; isShorter; ++pass) {
    if (pass >= MOST || mustStop(model, 0)) throw TOOLARGE();
    isShorter = false;
    for (size_t a = first; a < end; ++a)
      for (size_t b = first; b < end; ++b) {
        const double times = a == b ? 0 : product(vectors[a], vectors[b]) / product(vectors[b], vectors[b]);
        // At exactly one half, subtracting would only turn 0.5 into -0.5 and make nothing shorter,
        // so the passes would go on without end; hence a little more than 0.5.
        if (std::abs(times) <= 0.501) continue;
        subtract(vectors[a], times, vectors[b]);
        isShorter = true;
      }
  }
}

bool hasEnd(const PROBLEM& problem, int j) {
  return !problem.isInteger(j) || (problem.lower[j] > -INFINITE && problem.upper[j] < INFINITE);
}

} // namespace

// Whether it is an equation that no single column can meet whatever the others are.
bool ENDLESSINTEGERS::isHard(const LINE& line) const {
  // An integer with coefficient 1 or -1 can make up any whole remainder, and a continuous column
  // any remainder at all. In 6 X + 10 Y = 8 neither integer can do so alone.
  auto meets = [&](int j) {
    return std::abs(line.value[j]) == 1 || (line.value[j] != 0 && !problem.isInteger(j));
  };
  for (int j = 0; j < problem.columns(); ++j)
    if (meets(j)) return false;
  return line.type == 'E';
}

ENDLESSINTEGERS::ENDLESSINTEGERS(MODEL& model, const PROBLEM& problem) : model(model), problem(problem) {
  constexpr int MOST = 30;
  if (problem.rows() + problem.columns() > MOST) return;
  for (int j = 0; j < problem.columns(); ++j) {
    // Until `combine` decides, this only means that some integer lacks an end.
    isCombined |= !hasEnd(problem, j);
    (problem.isInteger(j) ? integers : others).push_back(j);
  }
  if (!isCombined) return;
  try {
    readLines();
    leaveBehind();
    combine();
  } catch (const TOOLARGE&) {
    isCombined = false;
    return;
  }
  if (isCombined) rest = inCombinations(ended);
}

void ENDLESSINTEGERS::add(char type, double rhs, const std::vector<double>& value) {
  constexpr double MOST = 1e6, ROUNDING = 1e-12;
  double unit = 0, largest = 0;
  for (double one : value) {
    unit = commonDivisor(unit, std::abs(one));
    largest = std::max(largest, std::abs(one));
  }
  if (largest == 0) return;
  if (largest > MOST * unit) throw TOOLARGE();
  // Taken anew from the largest coefficient, as the divisor found may be slightly off. 0.75 x +
  // 0.5 y <= 2 has the unit 0.25 and becomes 3 x + 2 y <= 8; the check below refuses coefficients
  // that are no such multiples.
  unit = largest / std::round(largest / unit);
  LINE line{type, rhs / unit, {}};
  for (double one : value) {
    line.value.push_back(std::lround(one / unit));
    if (std::abs(double(line.value.back()) * unit - one) > ROUNDING * largest) throw TOOLARGE();
  }
  lines.push_back(line);
}

// The objective comes last, as a row with no limit: what goes on must not cost anything.
void ENDLESSINTEGERS::readLines() {
  std::vector<double> value(problem.columns());
  for (int i = 0; i < problem.rows(); ++i) {
    if (problem.rowType[i] == 'N' || std::abs(problem.rhs[i]) >= INFINITE) continue;
    std::fill(value.begin(), value.end(), 0);
    for (int k = problem.byRow.begin[i]; k < problem.byRow.begin[i + 1]; ++k)
      value[problem.byRow.index[k]] = problem.byRow.value[k];
    add(problem.rowType[i], problem.rhs[i], value);
  }
  // Bounds become lines as well, because the combinations that replace the columns have no bounds
  // of their own.
  for (int j = 0; j < problem.columns(); ++j) {
    std::fill(value.begin(), value.end(), 0);
    value[j] = 1;
    if (problem.lower[j] > -INFINITE) add('G', problem.lower[j], value);
    if (problem.upper[j] < INFINITE) add('L', problem.upper[j], value);
  }
  std::copy(problem.cost.begin(), problem.cost.end(), value.begin());
  // For the way sought in leaveBehind only the letter matters: 'L' keeps a cost to be minimized
  // from rising, 'G' one to be maximized from falling.
  add(problem.sense > 0 ? 'L' : 'G', problem.sense * INFINITE, value);
}

// Looks for a way on which as many lines as possible are left behind by 1.
void ENDLESSINTEGERS::leaveBehind() {
  const int columns = problem.columns(), count = int(lines.size());
  PROBLEM way;
  way.columnType.assign(columns + count, 'C');
  way.cost.assign(columns + count, 0);
  way.lower.assign(columns, -INFINITE);
  way.upper.assign(columns, INFINITE);
  // The columns are a direction, and each line gets one more that tells how far it falls behind,
  // up to 1; for equations it must be 0. Directions can be added and stretched, so a single one
  // leaves behind every line that any could, and the results are 0 or 1. With X - 2 Y limited on
  // both sides and X, Y >= 0, the way (2, 1) leaves both bounds behind but neither side of the
  // row.
  for (int i = 0; i < count; ++i) {
    const LINE& line = lines[i];
    way.cost[columns + i] = -1;
    way.lower.push_back(0);
    way.upper.push_back(line.type == 'E' ? 0 : 1);
    for (int j = 0; j < columns; ++j)
      if (line.value[j]) way.byRow.add(j, double(line.value[j]));
    way.byRow.add(columns + i, line.type == 'L' ? 1 : -1);
    way.closeRow(line.type, 0);
  }
  way.byColumn = transposed(way.byRow, columns + count);
  RESULT result;
  (void)solveLinear(model, way, 0, result);
  if (result.status != STATUS_OPTIMAL) throw TOOLARGE();
  for (int i = 0; i < count; ++i) lines[i].isBehind = result.x[columns + i] > 0.5;
}

void ENDLESSINTEGERS::combine() {
  // What the lines say of the integers alone, the equations first.
  std::vector<NUMBERS> rows;
  // The equations must come first: `eliminate` then prefers them, and `equations` can tell them by
  // their place.
  for (const LINE& line : lines)
    if (line.type == 'E') rows.push_back(line.value);
  size_t equations = rows.size();
  for (const LINE& line : lines)
    if (line.type != 'E' && !line.isBehind) rows.push_back(line.value);
  // An equation used up for a continuous column no longer restricts the integers, so it leaves the
  // count.
  for (int j : others) equations -= eliminate(rows, j) < equations;

  // Each integer begins as a combination of its own: what it makes of the rows, and how much it has of each.
  std::vector<NUMBERS> vectors;
  for (size_t k = 0; k < integers.size(); ++k) {
    NUMBERS vector;
    for (const NUMBERS& row : rows) vector.push_back(row[integers[k]]);
    vector.resize(rows.size() + integers.size());
    vector[rows.size() + k] = 1;
    vectors.push_back(vector);
  }
  size_t count = 0, determined = 0;
  // After each row, the vectors from `count` on have a zero there. For X - 2 Y, the vectors of X
  // and Y begin with 1 and -2; adding X twice to Y gives 0, so X alone is ended, and (2, 1) is
  // free.
  for (size_t i = 0; i < rows.size(); ++i) {
    count += gather(vectors, count, i);
    if (i < equations) determined = count;
  }
  // Even without a free combination the change pays if an equation is hard, since the combinations
  // take it apart.
  isCombined =
      count < vectors.size() || std::ranges::any_of(lines, [&](const LINE& line) { return isHard(line); });
  if (!isCombined) return;
  // The first `determined` vectors are left alone, as the equations already settle how often each
  // is taken; the others are zero in those equations and remain so when changed by each other.
  shorten(model, vectors, determined, count, rows.size());
  constexpr long MOST = 1000; // a search makes mistakes between larger ones
  for (const NUMBERS& vector : vectors)
    if (std::ranges::any_of(vector, [](long number) { return std::abs(number) > MOST; })) throw TOOLARGE();
  // Only the part behind the rows is kept, which is how much of each integer the combination has.
  for (size_t k = 0; k < vectors.size(); ++k)
    (k < count ? ended : free).emplace_back(vectors[k].begin() + long(rows.size()), vectors[k].end());
}

PROBLEM ENDLESSINTEGERS::inCombinations(const std::vector<NUMBERS>& combinations,
                                        const std::vector<double>& from, double room) const {
  PROBLEM result;
  result.sense = problem.sense;
  result.constant = problem.constant;
  for (const NUMBERS& combination : combinations) {
    double cost = 0;
    for (size_t k = 0; k < integers.size(); ++k) cost += double(combination[k]) * problem.cost[integers[k]];
    result.columnType.push_back('I');
    result.cost.push_back(cost);
  }
  for (int j : others) {
    result.columnType.push_back('C');
    result.cost.push_back(problem.cost[j]);
  }
  result.lower.assign(result.columns(), -INFINITE);
  result.upper.assign(result.columns(), INFINITE);
  for (const LINE& line : lines) {
    // Without a starting point, lines left behind are dropped: the free combinations can meet them
    // later.
    if (std::abs(line.rhs) >= INFINITE || (line.isBehind && from.empty())) continue;
    double rhs = line.rhs, most = 0;
    // What the integers already amount to moves to the right side, so the new columns count only
    // what is added.
    for (size_t k = 0; k < from.size(); ++k) rhs -= double(line.value[integers[k]]) * from[k];
    auto add = [&](int column, double value) {
      if (value == 0) return;
      result.byRow.add(column, value);
      most += std::abs(value);
    };
    int column = 0;
    for (const NUMBERS& combination : combinations) {
      double value = 0;
      for (size_t k = 0; k < integers.size(); ++k)
        value += double(combination[k]) * double(line.value[integers[k]]);
      add(column++, value);
    }
    for (int j : others) add(column++, double(line.value[j]));
    // Rounding moves each count by at most 0.5. With coefficients 2 and -3 that changes the row by
    // up to 2.5, which is what a `room` of 0.5 sets aside. `most` must be complete by now.
    if (line.isBehind) rhs += (line.type == 'L' ? -room : room) * most;
    result.closeRow(line.type, rhs);
  }
  result.byColumn = transposed(result.byRow, result.columns());
  return result;
}

std::vector<double> ENDLESSINTEGERS::restored(const std::vector<double>& found, double room) const {
  std::vector<double> amounts(integers.size()), x(problem.columns());
  auto add = [&](const std::vector<NUMBERS>& combinations, const std::vector<double>& count) {
    for (size_t c = 0; c < combinations.size(); ++c)
      for (size_t k = 0; k < integers.size(); ++k)
        amounts[k] += std::round(count[c]) * double(combinations[c][k]);
  };
  // `found` has the ended combinations first, in the order of inCombinations; the continuous
  // values behind them are not read.
  add(ended, found);
  RESULT result;
  (void)solveLinear(model, inCombinations(free, amounts, room), 0, result);
  // The counts of a linear solve may be fractions; `add` rounds them, and `room` makes up for it.
  // Without a point, the ended combinations stand alone.
  if (result.hasPoint) add(free, result.x);
  // Continuous columns stay 0 in `x`; only the integers are set here.
  for (size_t k = 0; k < integers.size(); ++k) x[integers[k]] = amounts[k];
  return x;
}

} // namespace persa
