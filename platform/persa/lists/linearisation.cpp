/*
 * Rewrites nonlinear lists of a problem as linear sums, with helper columns and rows for ABS, MAX
 * and MIN and, at a higher setting, for comparisons, logic and IF. LINEARISER turns each list into
 * a tree and folds it from the leaves into one SUM, collecting the helpers on the way. The
 * function linearise then writes the sums back as lists and has a new problem built from them; a
 * list that can't be folded keeps its old code. Where a column has no bounds, a big M is assumed,
 * and reachesAssumedBounds and restoreBends take account of that in the result.
 */
#include "platform/persa/lists/linearisation.h"

#include "platform/numerics/functions.h"
#include "platform/numerics/interval.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/evaluator.h"
#include "platform/persa/lists/extension.h"
#include "platform/persa/lists/list_tree.h"
#include "platform/persa/lists/row_reader.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>

namespace persa {

namespace {

// A linear expression.
struct SUM {
  double constant = 0;
  std::map<int, double> terms; // by column
  bool isLogical = false;      // always 0 or 1

  bool isConstant() const { return terms.empty(); }
};

SUM operator*(double factor, SUM sum) {
  sum.constant *= factor;
  for (auto& [column, coefficient] : sum.terms) coefficient *= factor;
  // Without terms the sum counts as constant, which product and the division rely on.
  if (factor == 0) sum.terms.clear();
  sum.isLogical = sum.isLogical && factor == 1;
  return sum;
}

SUM operator+(SUM a, const SUM& b) {
  a.constant += b.constant;
  for (auto [column, coefficient] : b.terms)
    if ((a.terms[column] += coefficient) == 0) a.terms.erase(column);
  a.isLogical = false;
  return a;
}

SUM operator-(SUM a, const SUM& b) {
  return std::move(a) + -1 * b;
}

SUM number(double value) {
  return {value, {}, value == 0 || value == 1};
}

SUM negation(const SUM& logical) {
  // The subtraction drops the logical mark, although 1 minus a logical value is again 0 or 1, so
  // it is set anew.
  SUM result = number(1) - logical;
  result.isLogical = true;
  return result;
}

// Holds the columns and rows that grow from list to list. The problem's own columns come first, so
// the column numbers in its lists remain valid here.
class LINEARISER {
public:
  LINEARISER(const MODEL& model, const PROBLEM& problem)
      : withLogic(model.parameters.whole(PAR_LINEARISE) >= 3), bigM(model.parameters[PAR_LINEARBIGM]),
        delta(model.parameters[PAR_LINEARDELTA]), problem(problem), columnType(problem.columnType),
        lower(problem.lower), upper(problem.upper) {
    impliedBounds(problem, lower, upper);
  }

  // The expression of a list, which the rows added so far belong to. A value that is pressed (1 down, -1 up,
  // 0 neither) may stay free on the other side. None: it has other functions too, and nothing was added.
  std::optional<SUM> read(int list, int press) {
    // A list may fail late, after a MAX in it has already added helpers. What has grown is cut
    // back to these marks, so that a failed list leaves no stray rows or columns.
    const size_t rowsBefore = rows.size(), columnsBefore = columnType.size();
    const bool assumedBefore = hasAssumed;
    failed = !buildAll(readTree(problem.lists, list), press);
    if (!failed) return std::move(sums.back());
    rows.resize(rowsBefore);
    columnType.resize(columnsBefore);
    while (!whole.empty() && whole.back() >= int(columnsBefore)) whole.pop_back();
    lower.resize(columnsBefore);
    upper.resize(columnsBefore);
    hasAssumed = assumedBefore;
    return std::nullopt;
  }

  struct ROW {
    char type;
    SUM sum;
  };
  std::vector<ROW> rows;
  bool hasAssumed = false; // a big M stands where there are no bounds

private:
  // Each node behind its arguments, since a long sum is a deep tree. False: one can't be written.
  [[nodiscard]] bool buildAll(const std::vector<LISTNODE>& nodes, int press) {
    const std::vector<INTERVAL> ranges = rangesOf(nodes, problem.lists.number, lower, upper);
    std::vector<int> pressed(nodes.size(), press);
    // The way from the root to the leaves makes a node's own press final before its arguments get
    // theirs. Under a minus sign it turns round: when -MAX(x, y) is pressed down, the MAX is
    // pressed up.
    for (size_t i = nodes.size(); i-- > 0;)
      for (size_t k = 0; k < nodes[i].arguments.size(); ++k)
        pressed[nodes[i].arguments[k]] = pressed[i] * directionOf(ranges, nodes[i], int(k));
    sums.assign(nodes.size(), {});
    failed = false;
    for (size_t i = 0; i < nodes.size() && !failed; ++i) sums[i] = build(nodes[i], pressed[i]);
    return !failed && !nodes.empty();
  }

  SUM fail() {
    failed = true;
    return {};
  }

  // The sum that a node stands for, from those of its arguments.
  SUM build(const LISTNODE& node, int press) {
    // This moves the sum out, so a case may ask for each argument only once and has to keep it in
    // a variable if it needs it again.
    auto argument = [&](int i) { return std::move(sums[node.arguments[i]]); };
    switch (node.opcode) {
    case SC_PUSHNUM: return number(problem.lists.number[node.operand]);
    case SC_PUSHVAR: return {0, {{node.operand, 1}}, isBinary(node.operand)};
    case SC_PLUS: return argument(0) + argument(1);
    case SC_MINUS: return argument(0) - argument(1);
    case SC_NEGATE: return -1 * argument(0);
    case SC_MULTIPLY: return product(argument(0), argument(1));
    case SC_DIVIDE: {
      const SUM divisor = argument(1);
      return divisor.isConstant() && divisor.constant != 0 ? 1 / divisor.constant * argument(0) : fail();
    }
    case SC_ABS: {
      const SUM sum = argument(0);
      // ABS is the greater of the expression and its negative.
      return greatest({sum, -1 * sum}, press);
    }
    case SC_MAX:
    case SC_MIN: {
      const int sign = node.opcode == SC_MAX ? 1 : -1;
      std::vector<SUM> values;
      for (size_t i = 0; i < node.arguments.size(); ++i) values.push_back(sign * argument(int(i)));
      // MIN(x, y) is -MAX(-x, -y), and the press changes its sign with it.
      return sign * greatest(std::move(values), sign * press);
    }
    }
    return withLogic ? buildLogic(node, press) : fail();
  }

  SUM buildLogic(const LISTNODE& node, int press) {
    auto argument = [&](int i) { return std::move(sums[node.arguments[i]]); };
    auto difference = [&] { return argument(0) - argument(1); };
    // Any number other than 0 counts as true, so a value that isn't logical yet is first compared
    // with 0.
    auto truth = [&](int i) {
      const SUM sum = argument(i);
      return sum.isLogical ? sum : negation(isZero(sum));
    };
    switch (node.opcode) {
    case SC_GTOREQ: return notBelowZero(difference(), press);
    case SC_LTOREQ: return notBelowZero(-1 * difference(), press);
    // a < b is the opposite of a - b >= 0, so what presses the one down presses the other up.
    case SC_LTHAN: return negation(notBelowZero(difference(), -press));
    case SC_GTHAN: return negation(notBelowZero(-1 * difference(), -press));
    case SC_EQUAL: return isZero(difference());
    case SC_NOTEQUAL: return negation(isZero(difference()));
    case SC_NOT: return negation(truth(0));
    case SC_AND: return both(truth(0), truth(1));
    case SC_OR: return negation(both(negation(truth(0)), negation(truth(1))));
    case SC_IF: {
      const SUM otherwise = argument(2);
      // With condition c this is otherwise + c * (then - otherwise), so a single switched product
      // is enough for both branches.
      return otherwise + switched(truth(0), argument(1) - otherwise);
    }
    }
    return fail();
  }

  // A product stays linear if one factor is constant or, with logic allowed, can only be 0 or 1.
  // Anything else makes the whole list fail.
  SUM product(const SUM& a, const SUM& b) {
    if (a.isConstant()) return a.constant * b;
    if (b.isConstant()) return b.constant * a;
    if (withLogic && a.isLogical) return switched(a, b);
    if (withLogic && b.isLogical) return switched(b, a);
    return fail();
  }

  bool isBinary(int column) const {
    return columnType[column] != 'C' && lower[column] >= 0 && upper[column] <= 1;
  }

  INTERVAL range(const SUM& sum) const {
    // Columns are taken as independent of each other. For 2 - 3x with x from 0 to 4 the negative
    // coefficient swaps the ends, and the range is -10 to 2.
    INTERVAL result = sum.constant;
    for (auto [column, coefficient] : sum.terms) {
      const double low = coefficient > 0 ? lower[column] : upper[column],
                   high = coefficient > 0 ? upper[column] : lower[column];
      result.low = std::abs(low) >= INFINITE ? -ENDLESS : result.low + coefficient * low;
      result.high = std::abs(high) >= INFINITE ? ENDLESS : result.high + coefficient * high;
    }
    return result;
  }

  // A number that the expression is not above, or the big M where there is none.
  double highest(const SUM& sum) {
    const double high = range(sum).high;
    if (high < ENDLESS) return high;
    // Remembered for the whole problem, since a result that rests on this number proves less.
    hasAssumed = true;
    return bigM;
  }

  int addColumn(char type, INTERVAL bounds, bool isWhole) {
    columnType.push_back(type);
    // Column numbers only grow, which keeps `whole` sorted for the binary search in isWhole and
    // lets read undo additions from the back.
    if (isWhole) whole.push_back(int(columnType.size()) - 1);
    lower.push_back(std::max(bounds.low, -INFINITE));
    upper.push_back(std::min(bounds.high, INFINITE));
    return int(columnType.size()) - 1;
  }
  SUM addBinary() { return {0, {{addColumn('B', {0, 1}, true), 1}}, true}; }
  // States that the expression is not above 0.
  void keepBelow(SUM sum) { rows.push_back({'L', std::move(sum)}); }

  // The result column is held above each value. If nothing presses it down, binary choices also
  // hold it below one of them, which makes it equal to the greatest.
  SUM greatest(std::vector<SUM> values, int press) {
    if (failed) return {};
    INTERVAL bounds = -ENDLESS;
    for (const SUM& value : values) {
      const INTERVAL own = range(value);
      bounds = {std::max(bounds.low, own.low), std::max(bounds.high, own.high)};
    }
    // Of values that can't be the greatest nothing need be said.
    auto least = std::max_element(values.begin(), values.end(),
                                  [&](const SUM& a, const SUM& b) { return range(a).low < range(b).low; });
    // The value with the highest low end comes first and is never removed. For MAX(x, 3) with x
    // from 5 to 9 the 3 goes, and x itself is the result without any helper.
    std::swap(values.front(), *least);
    values.erase(std::remove_if(values.begin() + 1, values.end(),
                                [&](const SUM& value) { return range(value).high <= bounds.low; }),
                 values.end());
    if (values.size() == 1) return values[0];

    const bool areWhole =
        std::all_of(values.begin(), values.end(), [&](const SUM& value) { return isWhole(value); });
    const SUM result{0, {{addColumn('C', bounds, areWhole), 1}}, false};
    for (const SUM& value : values) keepBelow(value - result);
    if (press > 0) return result;
    SUM others = number(-1); // choices before the last one, which is what they leave
    for (size_t i = 0; i < values.size(); ++i) {
      const bool isLast = i + 1 == values.size();
      // With two values the choices are c and 1 - c. In general the last one is 1 minus the sum of
      // the others, which saves a binary column.
      const SUM choice = isLast ? -1 * others : addBinary();
      if (!isLast) others = others + choice;
      double gap = 0; // by which the others may be above this one
      for (size_t k = 0; k < values.size(); ++k)
        if (k != i) gap = std::max(gap, highest(values[k] - values[i]));
      // A choice of 1 puts the result at or below this value, and 0 loosens the row by the gap.
      // With x from 0 to 10 and y from 0 to 4 the rows are result <= x + 4(1 - c) and result <= y
      // + 10c.
      keepBelow(result - values[i] - gap * (number(1) - choice));
    }
    // The last choice must not become negative. For two values the bounds of the one binary column
    // see to that.
    if (values.size() > 2) keepBelow(others);
    return result;
  }

  bool isWhole(const SUM& sum) const {
    if (sum.constant != std::floor(sum.constant)) return false;
    return std::all_of(sum.terms.begin(), sum.terms.end(), [&](auto term) {
      return term.second == std::floor(term.second) &&
             (columnType[term.first] != 'C' || std::binary_search(whole.begin(), whole.end(), term.first));
    });
  }

  // 1 when the expression is 0 or more, else 0.
  SUM notBelowZero(const SUM& sum, int press) {
    if (failed) return {};
    const INTERVAL bounds = range(sum);
    // Where the range already decides the comparison, a constant does, and the nodes above become
    // simpler too.
    if (bounds.low >= 0) return number(1);
    if (bounds.high < 0) return number(0);
    const SUM result = addBinary();
    const double gap = isWhole(sum) ? 1 : delta; // between 0 and what counts as less
    // The first row makes 1 impossible below 0, the second makes 0 impossible above -gap; a press
    // in one direction needs just one of them. For x - 5 with whole x from 0 to 9 they are 5 - x
    // <= 5(1 - r) and x - 4 <= 5r, so r = 1 means x >= 5 and r = 0 means x <= 4.
    if (press <= 0) keepBelow(-1 * sum - highest(-1 * sum) * negation(result));
    if (press >= 0) keepBelow(sum + number(gap) - (highest(sum) + gap) * result);
    return result;
  }

  // One of the two comparisons always holds.
  SUM isZero(const SUM& sum) {
    // For 0 both comparisons are 1 and 1 + 1 - 1 gives 1; for 3 only the first is, which gives 0.
    SUM result = notBelowZero(sum, 0) + notBelowZero(-1 * sum, 0) - number(1);
    result.isLogical = true;
    return result;
  }

  SUM both(const SUM& a, const SUM& b) {
    if (failed) return {};
    if (a.isConstant()) return a.constant == 0 ? number(0) : b;
    if (b.isConstant()) return b.constant == 0 ? number(0) : a;
    const SUM result = addBinary();
    // The result can't exceed either argument, and when both are 1 the third row lifts it to 1.
    keepBelow(result - a);
    keepBelow(result - b);
    keepBelow(a + b - number(1) - result);
    return result;
  }

  // The expression where the condition is 1, else 0.
  SUM switched(const SUM& condition, const SUM& sum) {
    if (failed) return {};
    if (condition.isConstant()) return condition.constant * sum;
    if (sum.isConstant()) return sum.constant * condition;
    // The range has to include 0, which the result takes when the condition is 0. For a sum from
    // -2 to 6 the first two rows keep the result between -2c and 6c. The other two make it equal
    // to the sum at c = 1 and are loose by 2 and 6 at c = 0.
    const double high = std::max(0.0, highest(sum)), low = -std::max(0.0, highest(-1 * sum));
    const SUM result{0, {{addColumn('C', {low, high}, isWhole(sum)), 1}}, false};
    keepBelow(result - high * condition);
    keepBelow(low * condition - result);
    keepBelow(result - sum + low * negation(condition));
    keepBelow(sum - result - high * negation(condition));
    return result;
  }

  const bool withLogic;
  const double bigM, delta;
  const PROBLEM& problem;
  std::vector<SUM> sums;  // by node, until another one is made of it
  std::vector<int> whole; // new columns that can only be whole
  bool failed = false;

public:
  std::vector<char> columnType;
  LARGELIST<double> lower, upper; // with what the rows imply
};

} // namespace

LINEARISATION linearise(MODEL& model, const PROBLEM& problem) {
  constexpr int MATH = 2;
  if (model.parameters.whole(PAR_LINEARISE) < MATH || problem.kind() != NONLINEAR) return {};
  LINEARISER lineariser(model, problem);
  LISTS lists = wholeLists(problem);
  auto write = [&](int list, const SUM& sum) {
    // New code goes to the end and the list is pointed to it, so the lists not yet rewritten stay
    // where they are.
    lists.begin[list] = int(lists.code.size());
    lists.code.insert(lists.code.end(), {SC_MARK, MARK_START});
    pushNumber(lists, sum.constant);
    for (auto [column, coefficient] : sum.terms) {
      pushNumber(lists, coefficient);
      lists.code.insert(lists.code.end(), {SC_PUSHVAR, column, SC_MULTIPLY, SC_PLUS});
    }
    lists.length[list] = int(lists.code.size()) - lists.begin[list];
  };
  bool hasChanged = false;
  for (int row = -1; row < problem.rows(); ++row) {
    if ((row < 0 ? problem.objectiveKind : problem.rowKind[row]) != NONLINEAR) continue;
    const char type = row < 0 ? 'L' : problem.rowType[row];
    // A row of type L wants its value low, one of type G wants it high, and an equation needs it
    // exact. List 0 is the objective, and row r has list r + 1.
    const int press = row < 0 ? problem.sense : type == 'L' ? 1 : type == 'G' ? -1 : 0;
    if (std::optional<SUM> sum = lineariser.read(row + 1, press)) {
      write(row + 1, *sum);
      hasChanged = true;
    }
  }
  if (!hasChanged) return {};

  PROBLEM columns;
  columns.sense = problem.sense;
  columns.columnType = lineariser.columnType;
  columns.lower = lineariser.lower;
  columns.upper = lineariser.upper;
  // The implied bounds have served for the ranges. The problem's own columns get their stated
  // bounds back, while the helpers behind them keep those they were made with.
  std::copy(problem.lower.begin(), problem.lower.end(), columns.lower.begin());
  std::copy(problem.upper.begin(), problem.upper.end(), columns.upper.begin());
  std::vector<char> rowType = problem.rowType;
  for (const auto& [type, sum] : lineariser.rows) {
    rowType.push_back(type);
    lists.begin.push_back(0);
    lists.length.push_back(0);
    // The new row has just been counted, so the size of rowType is also the number of its list.
    write(int(rowType.size()), sum);
  }
  std::optional<PROBLEM> linear = problemOf(model, std::move(columns), rowType, lists);
  if (!linear) return {};
  return {std::make_shared<PROBLEM>(std::move(*linear)), lineariser.hasAssumed};
}

bool reachesAssumedBounds(const MODEL& model, const RESULT& result) {
  if (!model.hasAssumedBounds) return false;
  // Sums of a few columns may be bounded, and differences of these.
  const double far = model.parameters[PAR_LINEARBIGM] / 10;
  // Lacking a point may itself come from the assumed number, so it counts as reaching it. Helper
  // columns are left out, as they stand behind those of the bending problem.
  return !result.hasPoint || std::any_of(result.x.begin(), result.x.begin() + model.bending->columns(),
                                         [&](double x) { return std::abs(x) >= far; });
}

void restoreBends(MODEL& model, RESULT& result) {
  if (!model.bending) return;
  if (model.hasAssumedBounds) {
    // An optimum or a proof of infeasibility under assumed bounds holds only within them, so the
    // status claims no more than a local one.
    if (result.status == STATUS_OPTIMAL) result.status = STATUS_LOCALOPT;
    if (result.status == STATUS_INFEASIBLE) result.status = STATUS_LOCALINFEAS;
    result.hasBound = false;
  }
  if (!result.hasPoint) return;
  const PROBLEM& problem = *model.bending;
  EVALUATOR evaluator(model, problem);
  for (int i = 0; i < problem.rows(); ++i) {
    if (problem.rowKind[i] != NONLINEAR) continue;
    // A helper pressed from one side may stand away from the function's true value. If it is 4
    // where ABS(x) is 2, the row ABS(x) - 5 <= 0 seems to have a slack of 1, but the function
    // itself gives 3, and the larger one is kept. If the evaluation yields no number, fmax and
    // fmin keep the old slack.
    const double slack = 0.0 - evaluator.value(i, result.x.data());
    if (problem.rowType[i] == 'L') result.slack[i] = std::fmax(result.slack[i], slack);
    if (problem.rowType[i] == 'G') result.slack[i] = std::fmin(result.slack[i], slack);
  }
}

} // namespace persa
