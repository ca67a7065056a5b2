#include "platform/persa/lists/conditions.h"

#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/extension.h"
#include "platform/persa/lists/list_tree.h"
#include "platform/persa/lists/row_reader.h"
#include "platform/persa/model/shortcuts.h"

#include <map>
#include <set>
#include <utility>

namespace persa {

namespace {

// A proof over more conditions than this would never end.
constexpr size_t MOSTNODES = 20'000;
// What a difference exceeds 0 by when it counts as greater: more than a local search misses a row by.
constexpr double MARGIN = 1e-8;
// There is no remainder of less.
constexpr double LEASTDIVISOR = 1e-6;

bool isComparison(int opcode) {
  return opcode >= SC_EQUAL && opcode <= SC_GTHAN;
}
bool isCondition(int opcode) {
  return isComparison(opcode) || opcode == SC_AND || opcode == SC_OR || opcode == SC_NOT || opcode == SC_IF ||
         opcode == SC_SIGN;
}

// To so many decimals.
bool isRounding(int opcode) {
  return opcode == SC_EP_ROUND || opcode == SC_EP_ROUNDDOWN;
}

// The whole part of a number, one way or the other.
bool isStep(int opcode) {
  return opcode == SC_FLOOR || opcode == SC_INT || opcode == SC_MOD || isRounding(opcode);
}

class CONDITIONWRITER {
public:
  CONDITIONWRITER(const PROBLEM& problem)
      : problem(problem), columns(columnsOf(problem)), lower(problem.lower), upper(problem.upper),
        lists(wholeLists(problem)) {
    impliedBounds(problem, lower, upper);
  }

  // False: something can't be written.
  [[nodiscard]] bool run() {
    for (int list = 0; list <= problem.rows(); ++list) {
      if (!read(list)) return false;
      write(int(nodes.size()) - 1);
      if (!isPossible) return false;
      addList(std::exchange(code, {}));
    }
    for (const ROW& row : rows) {
      rowType.push_back(row.type);
      addList(row.code);
    }
    return conditions > 0;
  }

  // With other margins than these.
  std::optional<PROBLEM> problemWith(MODEL& model, double margin) {
    written.number = lists.number;
    for (int place : margins) written.number[place] = margin;
    return problemOf(model, columns, rowType, written);
  }

  bool isHard = false;

private:
  struct ROW {
    char type;
    std::vector<int> code;
  };

  void addList(const std::vector<int>& words) {
    written.code.insert(written.code.end(), words.begin(), words.end());
    closeList(written);
  }

  // False: there are too many conditions.
  [[nodiscard]] bool read(int list) {
    nodes = readTree(lists, list);
    ranges = rangesOf(nodes, lists.number, lower, upper);
    conditions += std::count_if(nodes.begin(), nodes.end(), [](const LISTNODE& node) {
      return isCondition(node.opcode) || isStep(node.opcode);
    });
    return conditions == 0 || nodes.size() <= MOSTNODES;
  }

  void push(std::initializer_list<int> words) { code.insert(code.end(), words); }
  int newNumber(double value) {
    lists.number.push_back(value);
    return int(lists.number.size()) - 1;
  }
  void pushNumber(double value) { push({SC_PUSHNUM, newNumber(value)}); }

  // Appends the value of a node.
  void write(int at) {
    const LISTNODE& node = nodes[at];
    if (node.opcode == SC_IF) return writeChoice(node);
    if (isCondition(node.opcode)) return writeTruth(at, false);
    if (isStep(node.opcode)) return writeStep(at);
    if (!guard.empty() && !hasValue(at)) return writeGuarded(node);
    for (int argument : node.arguments) write(argument);
    code.push_back(node.opcode);
    if (HASOPERAND(node.opcode)) code.push_back(node.operand);
  }

  // A remainder is what the whole part of the quotient leaves.
  void writeStep(int at) {
    isHard = true;
    const LISTNODE& node = nodes[at];
    const int x = node.arguments[0];
    if (node.opcode != SC_MOD) {
      const double unit = isRounding(node.opcode) ? std::pow(10, -constantOf(node.arguments[1])) : 1;
      const double divisor = nodes[x].opcode == SC_DIVIDE ? constantOf(nodes[x].arguments[1]) : NAN;
      const bool isQuotient = divisor > LEASTDIVISOR;
      isPossible &= unit > LEASTDIVISOR;
      if (!isPossible) return pushNumber(0);
      push({SC_PUSHVAR, wholePart(isQuotient ? nodes[x].arguments[0] : x, unit * (isQuotient ? divisor : 1),
                                  node.opcode == SC_INT, node.opcode == SC_EP_ROUND)});
      if (unit != 1) push({SC_PUSHNUM, newNumber(unit), SC_MULTIPLY});
      return;
    }
    const double divisor = std::abs(constantOf(node.arguments[1]));
    isPossible &= divisor > LEASTDIVISOR;
    if (!isPossible) return pushNumber(0);
    write(x);
    push({SC_PUSHVAR, wholePart(x, divisor, false)});
    pushNumber(divisor);
    push({SC_MULTIPLY, SC_MINUS});
  }

  // The column of the whole part of x / divisor: towards 0 or, `isBelow`, the next one below; or the nearest
  // whole number.
  int wholePart(int x, double divisor, bool isBelow, bool isNearest = false) {
    const INTERVAL range = ranges[x] / divisor;
    const bool hasOneSign = isBelow || range.low >= 0 || range.high <= 0;
    const bool isPositive = isBelow || range.low >= 0;
    const double low = std::floor(range.low), high = std::ceil(range.high);
    const int whole = newColumn('I', std::max(low, -INFINITE), std::min(high, INFINITE));
    const int isAbove = hasOneSign ? newColumn('B', isPositive, isPositive) : greater(x, -1);
    if (!hasOneSign) { // on its side of 0
      rows.push_back({'G', {SC_PUSHVAR, whole, SC_PUSHVAR, isAbove, SC_MULTIPLY}});
      rows.push_back(
          {'L', {SC_PUSHVAR, whole, SC_PUSHNUM, newNumber(1), SC_PUSHVAR, isAbove, SC_MINUS, SC_MULTIPLY}});
    }
    // isAbove - 1 < x / divisor - whole < isAbove, where one end is 0 and belongs to it; for the nearest
    // number, -0.5 and 0.5 with the end that is nearer to 0
    for (char type : {'L', 'G'}) {
      std::vector<int> outside = std::exchange(code, {});
      write(x);
      push({SC_PUSHNUM, newNumber(divisor), SC_DIVIDE, SC_PUSHVAR, whole, SC_MINUS});
      isNearest ? pushNumber(0.5) : push({SC_PUSHVAR, isAbove});
      if (type == 'G') push({SC_PUSHNUM, newNumber(1), SC_MINUS});
      const int margin = newNumber((isNearest ? 0.5 : 1) / divisor);
      if (!isWhole(x) || divisor != std::round(divisor)) margins.push_back(margin);
      push({SC_MINUS, SC_PUSHNUM, margin});
      if (type == 'L')
        push({SC_PUSHVAR, isAbove, SC_MULTIPLY, SC_PLUS});
      else
        push({SC_PUSHNUM, newNumber(1), SC_PUSHVAR, isAbove, SC_MINUS, SC_MULTIPLY, SC_MINUS});
      rows.push_back({type, std::exchange(code, std::move(outside))});
    }
    return whole;
  }

  // ( 1 - truth) * otherwise + truth * value: a part that may have no value stands there once, or its copies
  // wouldn't cancel out.
  void writeChoice(const LISTNODE& node) {
    const int condition = node.arguments[0], value = node.arguments[1], otherwise = node.arguments[2];
    auto writeValue = [&](int at, bool isElse) {
      const std::vector<int> before = guard;
      if (!isTotal(at)) {
        std::vector<int> outside = std::exchange(code, {});
        writeTruth(condition, isElse);
        guard.insert(guard.end(), code.begin(), code.end());
        if (!before.empty()) guard.push_back(SC_MULTIPLY);
        code = std::move(outside);
      }
      write(at);
      guard = before;
    };
    writeTruth(condition, true);
    writeValue(otherwise, true);
    code.push_back(SC_MULTIPLY);
    writeTruth(condition, false);
    writeValue(value, false);
    push({SC_MULTIPLY, SC_PLUS});
  }

  // A function that has no value for some arguments: where it doesn't count, its argument is another one.
  void writeGuarded(const LISTNODE& node) {
    isHard = true;
    const bool isDivision = node.opcode == SC_DIVIDE;
    const int argument = node.arguments[isDivision];
    const double exponent = node.opcode == SC_POWER ? constantOf(node.arguments[1]) : isDivision ? -1 : 0.5;
    const INTERVAL range = ranges[argument];
    const bool isRoot = exponent != std::round(exponent);
    isPossible &= !std::isnan(exponent) && (isRoot || range.low >= 0 || range.high <= 0) &&
                  (isDivision || node.opcode == SC_POWER || node.opcode == SC_SQRT || node.opcode == SC_LN ||
                   node.opcode == SC_LOG10);
    if (!isPossible) return pushNumber(0);
    const double low = std::max(range.low, isRoot ? 0 : -INFINITE), high = std::min(range.high, INFINITE);
    // Where the argument can only be one number, the function need not have a value there.
    const int instead = newColumn('C', low, high > low ? high : low + 1);
    std::vector<int> outside = std::exchange(code, {});
    write(argument);
    push({SC_PUSHVAR, instead, SC_MINUS});
    code.insert(code.end(), guard.begin(), guard.end());
    code.push_back(SC_MULTIPLY);
    rows.push_back({'E', std::exchange(code, std::move(outside))});
    for (int i : node.arguments)
      if (i == argument)
        push({SC_PUSHVAR, instead});
      else
        write(i);
    code.push_back(node.opcode);
    if (HASOPERAND(node.opcode)) code.push_back(node.operand);
  }

  // Appends 1 where the node's value is true, else 0; or the reverse.
  void writeTruth(int at, bool isNegated) {
    const LISTNODE& node = nodes[at];
    auto argument = [&](int i) { return node.arguments[i]; };
    switch (node.opcode) {
    case SC_NOT: return writeTruth(argument(0), !isNegated);
    case SC_AND:
    case SC_OR: // neither is false
      if ((node.opcode == SC_OR) != isNegated) pushNumber(1);
      for (int i : {0, 1}) writeTruth(argument(i), node.opcode == SC_OR);
      code.push_back(SC_MULTIPLY);
      if ((node.opcode == SC_OR) != isNegated) code.push_back(SC_MINUS);
      return;
    case SC_GTHAN: return writeGreater(argument(0), argument(1), isNegated);
    case SC_LTHAN: return writeGreater(argument(1), argument(0), isNegated);
    case SC_LTOREQ: return writeGreater(argument(0), argument(1), !isNegated);
    case SC_GTOREQ: return writeGreater(argument(1), argument(0), !isNegated);
    case SC_EQUAL: return writeDifferent(argument(0), argument(1), !isNegated);
    case SC_NOTEQUAL: return writeDifferent(argument(0), argument(1), isNegated);
    case SC_SIGN:
      if (!isNegated) {
        writeGreater(argument(0), -1, false);
        writeGreater(-1, argument(0), false);
        code.push_back(SC_MINUS);
        return;
      }
    }
    const bool isBinary = node.opcode == SC_PUSHVAR && columns.columnType[node.operand] != 'C' &&
                          lower[node.operand] >= 0 && upper[node.operand] <= 1;
    if (!isBinary) return writeDifferent(at, -1, isNegated);
    if (isNegated) pushNumber(1);
    write(at);
    if (isNegated) code.push_back(SC_MINUS);
  }

  void writeDifferent(int a, int b, bool isNegated) {
    if (isNegated) pushNumber(1);
    const int above = greater(a, b), below = greater(b, a);
    if (bothSides.insert({above, below}).second)
      rows.push_back(
          {'L', {SC_PUSHVAR, above, SC_PUSHVAR, below, SC_PLUS, SC_PUSHNUM, newNumber(1), SC_MINUS}});
    push({SC_PUSHVAR, above, SC_PUSHVAR, below, SC_PLUS});
    if (isNegated) code.push_back(SC_MINUS);
  }

  void writeGreater(int a, int b, bool isNegated) {
    if (isNegated) pushNumber(1);
    push({SC_PUSHVAR, greater(a, b)});
    if (isNegated) code.push_back(SC_MINUS);
  }

  int newColumn(char type, double low, double high) {
    lower.push_back(low);
    upper.push_back(high);
    return addColumn(columns, type, low, high);
  }

  // The column that is 1 where a > b, else 0; node -1 is 0. The same condition has the same column.
  int greater(int a, int b) {
    std::vector<int> outside = std::exchange(code, {});
    a < 0 ? pushNumber(0) : write(a);
    b < 0 ? pushNumber(0) : write(b);
    code.push_back(SC_MINUS);
    std::vector<int> difference = std::exchange(code, std::move(outside));
    std::vector<double> key;
    for (size_t i = 0; i < difference.size(); ++i) {
      key.push_back(difference[i]);
      if (difference[i] == SC_PUSHNUM)
        key.push_back(lists.number[difference[++i]]);
      else if (HASOPERAND(difference[i]))
        key.push_back(difference[++i]);
    }
    auto [place, isNew] = known.try_emplace(std::move(key), 0);
    if (!isNew) return place->second;

    const INTERVAL first = a < 0 ? 0 : ranges[a], second = b < 0 ? 0 : ranges[b];
    if (first.high <= second.low || first.low > second.high) { // never, or always
      const double value = first.low > second.high;
      return place->second = newColumn('B', value, value);
    }
    const bool areWhole = (a < 0 || isWhole(a)) && (b < 0 || isWhole(b));
    const int size = newColumn('C', -INFINITE, INFINITE), holds = newColumn('B', 0, 1);
    difference.insert(difference.end(), {SC_PUSHVAR, size, SC_MINUS});
    rows.push_back({'E', std::move(difference)});
    // What holds does so by a margin; what doesn't, may lie on the border.
    const int margin = newNumber(1);
    if (!areWhole) margins.push_back(margin);
    rows.push_back({'G', {SC_PUSHVAR, size, SC_PUSHNUM, margin, SC_MINUS, SC_PUSHVAR, holds, SC_MULTIPLY}});
    rows.push_back(
        {'L', {SC_PUSHVAR, size, SC_PUSHNUM, newNumber(1), SC_PUSHVAR, holds, SC_MINUS, SC_MULTIPLY}});
    return place->second = holds;
  }

  double constantOf(int at) const {
    return nodes[at].opcode == SC_PUSHNUM ? lists.number[nodes[at].operand] : NAN;
  }

  bool isWhole(int at) const {
    const LISTNODE& node = nodes[at];
    switch (node.opcode) {
    case SC_PUSHNUM: return lists.number[node.operand] == std::round(lists.number[node.operand]);
    case SC_PUSHVAR: return columns.columnType[node.operand] != 'C';
    case SC_EP_ROUND:
    case SC_EP_ROUNDUP:
    case SC_EP_ROUNDDOWN: return constantOf(node.arguments[1]) <= 0;
    }
    return HASTRAIT(node.opcode, WHOLE) ||
           (HASTRAIT(node.opcode, KEEPSWHOLE) &&
            std::all_of(node.arguments.begin(), node.arguments.end(), [&](int i) { return isWhole(i); }));
  }

  // Whether the node has a value wherever its columns are, also where the condition is not met.
  bool isTotal(int at) const {
    const std::vector<int>& arguments = nodes[at].arguments;
    return hasValue(at) && std::all_of(arguments.begin(), arguments.end(), [&](int i) { return isTotal(i); });
  }

  // The same if its arguments have one.
  bool hasValue(int at) const {
    const LISTNODE& node = nodes[at];
    auto isAbove = [&](int i, bool mayBeZero) {
      const double low = ranges[node.arguments[i]].low;
      return low > 0 || (mayBeZero && low == 0);
    };
    switch (node.opcode) {
    case SC_PUSHNUM:
    case SC_PUSHVAR: return true;
    case SC_SQRT: return isAbove(0, true);
    case SC_LN:
    case SC_LOG10: return isAbove(0, false);
    case SC_DIVIDE: return isAbove(1, false) || std::abs(constantOf(node.arguments[1])) > 0;
    case SC_POWER: {
      const double exponent = constantOf(node.arguments[1]);
      return isAbove(0, false) || (exponent > 0 && (exponent == std::round(exponent) || isAbove(0, true)));
    }
    }
    return HASTRAIT(node.opcode, HASVALUES) || isStep(node.opcode);
  }

  const PROBLEM& problem;
  PROBLEM columns;                // the new ones behind the problem's own
  LARGELIST<double> lower, upper; // with what the rows imply
  LISTS lists;                    // the numbers of the new ones, too
  std::vector<LISTNODE> nodes;
  std::vector<INTERVAL> ranges; // of the nodes
  size_t conditions = 0;
  bool isPossible = true;
  std::vector<int> guard; // a value that is 1 where the functions being written count, else 0; empty: always
  std::map<std::vector<double>, int> known;
  std::set<std::pair<int, int>> bothSides;
  std::vector<ROW> rows;
  std::vector<int> margins; // places of numbers

  std::vector<int> code; // of the list being written
  LISTS written;         // the objective first
  std::vector<char> rowType{problem.rowType};
};

} // namespace

bool replaceConditions(MODEL& model, const PROBLEM& problem, CONDITIONS& result) {
  if (problem.kind() != NONLINEAR) return false;
  const std::vector<int>& code = problem.lists.code;
  bool hasAny = false;
  for (size_t i = 0; i < code.size(); i += HASOPERAND(code[i]) ? 2 : 1)
    hasAny |= isCondition(code[i]) || isStep(code[i]);
  if (!hasAny || !isTaken(SHORTCUT::CONDITIONS)) return false;
  CONDITIONWRITER writer(problem);
  if (!writer.run()) return false;
  result.isHard = writer.isHard;
  std::optional<PROBLEM> strict = writer.problemWith(model, MARGIN), closed = writer.problemWith(model, 0);
  if (!strict || !closed) return false;
  result.strict = std::move(*strict);
  result.closed = std::move(*closed);
  return true;
}

} // namespace persa
