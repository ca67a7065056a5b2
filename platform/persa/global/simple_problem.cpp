// What can be said of a problem once it consists of simple terms.
#include "platform/numerics/functions.h"
#include "platform/numerics/random_numbers.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/global/narrowing.h"
#include "platform/persa/local/nonlinear_program.h"
#include "platform/persa/model/shortcuts.h"

#include <map>

namespace persa {

// Gives the smallest whole number at or above the bound, after taking off a little slack for
// rounding: 2.0000005 gives 2, not 3, while 2.1 gives 3. The slack is 1e-6 up to a size of 1e9 and
// grows with the bound beyond. Infinite bounds come back as they are, since the subtraction would
// leave no number.
double roundedUp(double bound) {
  constexpr double LITTLE = 1e-6, ROUNDING = 1e-15; // the second next to the bound
  const double whole = std::ceil(bound - std::max(LITTLE, ROUNDING * std::abs(bound)));
  return std::isfinite(bound) ? whole : bound;
}
double roundedDown(double bound) {
  return -roundedUp(-bound);
}

// Intersects the column's bounds with `to`, so they are only ever drawn closer. False means that
// nothing is left between them; the old bounds then stay untouched.
bool BOUNDS::cut(int column, INTERVAL to, bool isInteger) {
  constexpr double ROUNDING = 1e-9;
  double &low = lower[column], &high = upper[column];
  // The old bound stands first in each comparison, so that a limit that is no number is ignored.
  to = {std::max(low, to.low), std::min(high, to.high)};
  if (isInteger) to = {roundedUp(to.low), roundedDown(to.high)};
  // Bounds that cross by no more than rounding meet in the middle: 5.000000002 above 5 is within
  // 5e-9, and both become 5.000000001.
  if (const double apart = to.low - to.high; apart > 0) {
    const double size = std::max({1.0, std::abs(to.low), std::abs(to.high)});
    if (!std::isfinite(apart) || apart > ROUNDING * size) return false;
    to.low = to.high = (to.low + to.high) / 2;
  }
  low = to.low;
  high = to.high;
  return true;
}

// The new column comes after all others, so the term of a column is at its number less
// `originals`. Arguments must exist already: `evaluated` and `MARKER` rely on terms standing
// behind what they depend on. The cost isn't extended here; the caller has to do that.
int SIMPLEPROBLEM::addTerm(TERMKIND kind, int a, int b, const CURVE& curve, INTERVAL range, bool isWhole) {
  constexpr double ROOM = 1e-9;
  range = widened(range, ROOM);
  const int result = columns();
  // A side of the range that is no number says nothing, so the column stays open there.
  bounds.lower.push_back(std::isnan(range.low) ? -ENDLESS : range.low);
  bounds.upper.push_back(std::isnan(range.high) ? ENDLESS : range.high);
  isInteger.push_back(isWhole);
  terms.push_back({kind, result, a, b, curve});
  return result;
}

// Puts each column at its cheaper end on its own, whatever the rows say, so it is a lower bound
// and seldom reached. With constant 1, costs 2 and -3 and ranges 0 to 4 and 1 to 5, it is 1 + 0 -
// 15 = -14.
double SIMPLEPROBLEM::leastIn(const BOUNDS& box) const {
  double least = constant;
  for (int j = 0; j < columns(); ++j)
    if (cost[j] != 0) least += (cost[j] * box.of(j)).low;
  return least;
}

// Takes a point in the user's units and fills in the terms' columns in one pass, each from columns
// before it.
std::vector<double> SIMPLEPROBLEM::evaluated(const std::vector<double>& x) const {
  std::vector<double> value(columns());
  for (int j = 0; j < originals; ++j) value[j] = x[j] / unit[j];
  for (const TERM& term : terms) {
    double& result = value[term.result];
    switch (term.kind) {
    case TERM_SUM:
      // The row of a sum holds its own column with -1, and its bounds are minus the constant. For
      // S = 2 * X + 3 it reads 2 * X - S = -3: the value begins at 3 and is 11 for X = 4.
      result = -rowLower[term.a];
      for (auto [j, factor] : rows.line(term.a))
        if (j != term.result) result += factor * value[j];
      break;
    case TERM_PRODUCT: result = value[term.a] * value[term.b]; break;
    case TERM_QUOTIENT: result = value[term.a] / value[term.b]; break;
    case TERM_SHARE: result = value[term.b] > 0 ? value[term.a] / value[term.b] : 0; break;
    case TERM_CURVE: result = term.curve.value(value[term.a]); break;
    // Here `a` is the place of a part, not a column. The sum begins at the 0 that the vector was
    // filled with.
    case TERM_FORM:
      for (const auto& [factor, first, second] : parts[term.a].form)
        result += factor * value[first] * value[second];
    }
  }
  return value;
}

// Undoes the division in `evaluated` and drops the columns of terms.
std::vector<double> SIMPLEPROBLEM::inUsersUnits(const std::vector<double>& x) const {
  std::vector<double> value(originals);
  for (int j = 0; j < originals; ++j) value[j] = x[j] * unit[j];
  return value;
}

// Powers of two, so that nothing is rounded. Columns that are counted against each other, as the flows of a
// balance, get the same unit, but for those that could only be tiny in it.
std::vector<double> unitsFor(const SIMPLEPROBLEM& simple, const BOUNDS& box, const std::vector<double>& x,
                             double farthest) {
  constexpr double TINY = 1e-6, LARGEST = 1e4; // of the farthest value, if it is known; without another hint
  constexpr double FARAPART = 1e3;
  std::vector<double> unit(simple.originals, 1), end(simple.originals);
  for (int j = 0; j < simple.originals; ++j) {
    // The greatest absolute value that the box allows, in the user's units, as `x` is.
    end[j] = simple.unit[j] * std::max(-box.lower[j], box.upper[j]);
    // Whole numbers keep the unit 1; in another they would no longer be whole.
    if (simple.isInteger[j]) continue;
    // A search may have lost its way, out of the rows' bounds or to where no box will be.
    const bool isLost = x.empty() || std::abs(x[j]) > farthest;
    const double size = isLost ? 0 : std::min(std::abs(x[j]), end[j]);
    const bool hasEnd = end[j] < farthest;
    const double usual = end[j] <= LARGEST ? end[j] : hasEnd ? end[j] / LARGEST : 1;
    // If the box ends at 5e6, a hint of 300 is above 5 and counts, which gives the unit 256. A
    // hint of 0 doesn't, and 5e6 / 1e4 = 500 gives 512.
    const double wanted = size > TINY * (hasEnd ? end[j] : 1) ? size : usual;
    // A column that is fixed at 0 has no logarithm to go by and keeps 1.
    if (wanted > 0) unit[j] = std::exp2(std::round(std::log2(wanted)));
  }
  const MATRIX& rows = simple.rows;
  // A unit raised for one row may be too large for its neighbours in another, so this repeats
  // until nothing changes. It ends because units only grow, and only to one that another column
  // has.
  for (bool isSettled = false; !isSettled;) {
    isSettled = true;
    for (int i = 0; i < rows.lines(); ++i) {
      if (simple.isSum[i]) continue;
      std::map<double, double> largest; // unit, by coefficient
      auto each = [&](auto take) {
        for (auto [j, factor] : rows.line(i))
          if (j < simple.originals && !simple.isInteger[j]) take(j, largest[std::abs(factor)]);
      };
      each([&](int j, double& most) { most = std::max(unit[j], most); });
      each([&](int j, double most) {
        // With units of 8 and 512 in a group, the smaller is raised only if its column can reach
        // 0.512.
        if (unit[j] == most || FARAPART * end[j] < most) return;
        unit[j] = most;
        isSettled = false;
      });
    }
  }
  return unit;
}

namespace {

// Follows from the rows and the objective down which columns could make a difference by leaving their terms,
// and on which side.
class MARKER {
public:
  explicit MARKER(SIMPLEPROBLEM& simple)
      : simple(simple), partsOfRow(simple.rows.lines() + 1), partOfColumn(simple.columns(), -1) {
    for (size_t i = 0; i < simple.parts.size(); ++i) {
      const CONVEXPART& part = simple.parts[i];
      // Parts of the objective or a row are found by line, shifted by one as the objective is -1.
      // The others stand for a single column, the first of their sum.
      if (part.row >= -1)
        partsOfRow[part.row + 1].push_back(int(i));
      else
        partOfColumn[part.sum[0].first] = int(i);
    }
    for (CONVEXPART& part : simple.parts) part.isNeeded = false;
    simple.needs.assign(simple.columns(), 0);
  }

  void run() {
    // Rows that only say what a column is put no demand of their own; they are followed once their
    // column turns out to be needed.
    std::vector<char> givesColumn = simple.isSum;
    for (const GIVEN& given : simple.given) {
      givesColumn[given.row] = true;
      // Where a column's own bound is closer than what its equation implies, it is needed on that
      // side even if nothing else asks for it.
      simple.needs[given.column] |= given.held;
    }
    // The objective is minimised, so it must not be told too low.
    markLine(-1, 1);
    for (int i = 0; i < simple.rows.lines(); ++i) {
      if (givesColumn[i]) continue;
      if (simple.rowUpper[i] < ENDLESS) markLine(i, 1);
      if (simple.rowLower[i] > -ENDLESS) markLine(i, -1);
    }
    // Each column is given after those that follow from it.
    for (const GIVEN& given : simple.given)
      markSides(given.column, [&](int side) { markOthers(given.column, given.row, side); });
    // Backwards, because a term's arguments come before it: when its turn comes, all that depends
    // on it has been marked.
    for (size_t i = simple.terms.size(); i-- > 0;)
      markSides(simple.terms[i].result, [&](int side) { markTerm(simple.terms[i], side); });
  }

  // Cleared as soon as a term is needed on a side where it doesn't bend the right way and no
  // convex part holds it.
  bool isConvex = true;

private:
  // Side 1 keeps a column from getting too low, -1 from getting too high, and 0 asks for both.
  // Marks add up.
  void mark(int column, int side) {
    simple.needs[column] |= side > 0 ? FROMBELOW : side < 0 ? FROMABOVE : FROMBELOW | FROMABOVE;
  }

  // A part holds its sum: that leaves the columns which it is a function of.
  void markPart(CONVEXPART& part) {
    // These rise or fall with each column throughout, so one side is enough. For X ^ 2 / Y with
    // side 1, X must not get too low and Y not too high.
    const bool isMonotone = part.kind == CONVEXPART::PART_POWERS || part.kind == CONVEXPART::PART_LOGSUM;
    part.isNeeded = true;
    for (const FORMENTRY& entry : part.form) {
      mark(entry.first, !isMonotone ? 0 : entry.factor > 0 ? part.side : -part.side);
      if (entry.second >= 0) mark(entry.second, 0);
    }
  }

  // A line whose value must not get too low (side 1) or too high (side -1).
  void markLine(int row, int side) {
    std::vector<int> covered;
    for (int i : partsOfRow[row + 1]) {
      CONVEXPART& part = simple.parts[i];
      if (part.side != side) continue;
      // The part holds its terms together with these added squares. A square that is told too high
      // would loosen it, whichever side the part has.
      for (size_t k = part.sum.size() - part.added; k < part.sum.size(); ++k) mark(part.sum[k].first, -1);
      // Without added squares the part alone holds these columns, and their own terms aren't
      // needed for this line.
      if (part.added == 0)
        for (auto [column, factor] : part.sum) covered.push_back(column);
      markPart(part);
    }
    std::sort(covered.begin(), covered.end());
    auto markEntries = [&](const auto& line) {
      for (auto [column, factor] : line)
        if (factor != 0 && !std::binary_search(covered.begin(), covered.end(), column))
          mark(column, factor > 0 ? side : -side);
    };
    row < 0 ? markEntries(simple.objective()) : markEntries(simple.rows.line(row));
  }

  int sign(int column) const { return simple.bounds.of(column).sign(); }
  bool isFixed(int column) const { return simple.bounds.isFixed(column); }

  template <class MARK>
  void markSides(int column, MARK mark) {
    for (int side : {1, -1})
      if (simple.isNeeded(column, side)) mark(side);
  }

  // Marks the other columns of the row that says what this one is.
  void markOthers(int column, int row, int side) {
    double factor = 0;
    for (auto [j, value] : simple.rows.line(row))
      if (j == column) factor = value;
    // `markLine` marks the whole row, this column included and on its other side, which nobody
    // asked for. So its own marks are put back.
    const char before = simple.needs[column];
    // In 2 * X - S = -3, S has a negative factor and X is needed on the same side as S; with a
    // positive factor the others are needed on the opposite side.
    markLine(row, factor < 0 ? side : -side);
    simple.needs[column] = before;
  }

  void markTerm(const TERM& term, int side) {
    if (term.kind == TERM_SUM) return markOthers(term.result, term.a, side);
    if (term.kind == TERM_SHARE) return; // the rows of its products hold it
    const int part = partOfColumn[term.result];
    // A convex part that holds the needed side takes the place of the term, whose own bend then
    // doesn't count.
    if (part >= 0 && simple.parts[part].side == side) {
      markPart(simple.parts[part]);
      return;
    }
    if (term.kind == TERM_CURVE) {
      const INTERVAL range = simple.bounds.of(term.a);
      mark(term.a, side * term.curve.direction(range));
      isConvex &= side * term.curve.bend(range) > 0 || isFixed(term.a);
      return;
    }
    // A product or quotient of two columns that both vary bends up in one direction and down in
    // another.
    isConvex &= isFixed(term.a) || isFixed(term.b);
    mark(term.a, side * sign(term.b));
    // A quotient falls with its divisor if the dividend is positive, whatever the divisor's sign.
    // The square keeps a sign of 0 at 0, which marks both sides.
    mark(term.b, side * sign(term.a) * (term.kind == TERM_QUOTIENT ? -sign(term.b) * sign(term.b) : 1));
  }

  SIMPLEPROBLEM& simple;
  std::vector<std::vector<int>> partsOfRow; // the objective's first
  std::vector<int> partOfColumn;
};

} // namespace

// Fills `needs` and the parts' `isNeeded` anew from the present bounds, so it can be called again
// after they change.
bool SIMPLEPROBLEM::markNeeds() {
  MARKER marker(*this);
  marker.run();
  return marker.isConvex;
}

// Whether the objective, if no row has a part in it but for bounds, is seen to bend down in two of its
// columns. With many terms that takes much less time than the proof that it never does.
static bool bendsDown(PROGRAM& program) {
  constexpr int POINTS = 5;
  constexpr double NEAR = 10, ROUNDING = 1e-6;
  EVALUATOR& evaluator = program.evaluator;
  const PROBLEM& problem = program.problem;
  if (!evaluator.hasHessian()) return false;
  std::vector<bool> isInRow(problem.columns());
  for (int i = 0; i < problem.rows(); ++i)
    if (evaluator.columns(i).size() > 1 || !evaluator.isLinear(i))
      for (int j : evaluator.columns(i)) isInRow[j] = true;
  // Rows could keep the search away from the place where the objective bends down, so a sample
  // would prove nothing.
  if (std::ranges::any_of(evaluator.columns(-1), [&](int j) { return isInRow[j]; })) return false;
  const std::vector<int>&row = evaluator.hessianRow, &column = evaluator.hessianColumn;
  std::vector<double> x(problem.columns()), own(x), entry(row.size()), none(problem.rows());
  const auto &lower = program.lowest, &upper = program.highest;
  auto isFree = [&](int j) { return lower[j] < upper[j]; };
  int seed = 7919;
  for (int point = 0; point < POINTS; ++point) {
    for (int j = 0; j < problem.columns(); ++j) {
      // Samples at most 20 wide and near 0 where the bounds allow: -10 to 10 without bounds, -15
      // to 5 below 5, 100 to 120 from 100 up.
      const double low = std::max(lower[j], std::min(upper[j], NEAR) - 2 * NEAR);
      x[j] = low + UNIFRAND(seed) * (std::min(upper[j], low + 2 * NEAR) - low);
    }
    if (!evaluator.hessian(x.data(), problem.sense, none.data(), entry.data())) continue;
    // The diagonal first, as each pair below needs both of its entries. A column without one keeps
    // 0, so that X * Y alone is seen to bend down.
    for (size_t k = 0; k < row.size(); ++k)
      if (row[k] == column[k]) own[row[k]] = entry[k];
    for (size_t k = 0; k < row.size(); ++k) {
      if (!isFree(row[k]) || !isFree(column[k])) continue;
      const double a = own[row[k]], b = own[column[k]], between = row[k] == column[k] ? 0 : entry[k];
      // Two columns of a convex function need a, b >= 0 and between ^ 2 <= a * b. With 2, 2 and 3,
      // 9 > 4 shows a direction that goes down.
      if (std::isfinite(a * b) && (a < 0 || b < 0 || between * between > (1 + ROUNDING) * a * b)) return true;
    }
  }
  // Only says that no such pair was found, not that the objective is convex.
  return false;
}

bool isConvexWhereFeasible(PROGRAM& program) {
  constexpr size_t MANY = 20'000; // quadratic terms
  const PROBLEM& problem = program.problem;
  std::optional<bool>& known = program.evaluator.isConvex;
  if (known) return *known;
  // Set first, so that each early return below is remembered as well.
  known = false;
  if (problem.quadratics.size() > MANY || !isTaken(SHORTCUT::CONVEXITY) || bendsDown(program)) return false;
  std::optional<SIMPLEPROBLEM> simple = withSimpleTerms(problem, ALLPARTS);
  known = simple && !simple->isEmpty && simple->markNeeds();
  return *known;
}

// Whether some function in the lists may have no value. Powers with whole exponents have one.
static bool hasEdges(const LISTS& lists) {
  for (size_t list = 0; list < lists.begin.size(); ++list) {
    const int *word = lists.code.data() + lists.begin[list], *end = word + lists.length[list];
    // The constant just before an opcode, else NAN, which fails each comparison: X ^ 2 passes as a
    // whole power, while X ^ -1 and X ^ Y count as having edges.
    for (double number = NAN; word < end; word += HASOPERAND(*word) ? 2 : 1) {
      const bool isWholePower = *word == SC_POWER && number >= 0 && number == std::trunc(number);
      number = *word == SC_PUSHNUM ? lists.number[word[1]] : NAN;
      const bool isValue = *word == SC_PUSHNUM || *word == SC_PUSHVAR || *word == SC_MARK;
      if (!isValue && !isWholePower && !HASTRAIT(*word, HASVALUES)) return true;
    }
  }
  return false;
}

// A copy of the problem with bounds drawn in to where its functions have values, or nothing if no
// bound changes.
std::optional<PROBLEM> withinDomains(const PROBLEM& problem) {
  if (problem.kind() != NONLINEAR || !hasEdges(problem.lists)) return {};
  std::optional<SIMPLEPROBLEM> simple = withSimpleTerms(problem, TERMSONLY);
  if (!simple || simple->isEmpty) return {};
  std::optional<PROBLEM> within;
  for (const TERM& term : simple->terms) {
    const bool isDivided = term.kind == TERM_QUOTIENT;
    const int column = isDivided ? term.b : term.a;
    // Only terms right on one of the problem's own columns can be told by its bounds.
    if ((term.kind != TERM_CURVE && !isDivided) || column >= simple->originals) continue;
    const CURVE curve = isDivided ? CURVE{CURVE_POWER, -1} : term.curve;
    const double low = problem.lower[column], high = problem.upper[column];
    // Where there is no value at a bound, as of 1 / X at 0, whole numbers begin at the next one.
    auto isClosed = [&](double bound) {
      return problem.isInteger(column) && std::isfinite(bound) && !std::isfinite(curve.value(bound));
    };
    // For a whole X from 0 up, 1 / X has no value at 0, so X begins at floor(0) + 1 = 1.
    const double edge = isClosed(low) ? std::floor(low) + 1 : curve.domain().low;
    const double other = isClosed(high) ? std::ceil(high) - 1 : curve.domain().high;
    const bool hasLow = edge > low && edge < high, hasHigh = other < high && other > low;
    if (!hasLow && !hasHigh) continue;
    if (!within) within = problem;
    // Several terms may limit the same column; the closest limit stays.
    if (hasLow) within->lower[column] = std::max(within->lower[column], edge);
    if (hasHigh) within->upper[column] = std::min(within->upper[column], other);
  }
  return within;
}

} // namespace persa
