/*
 * Collects, from the lists of a nonlinear objective and nonlinear rows, values of each column at
 * which a function does something, and makes points of them. SUGGESTIONS works each list out from
 * its leaves: a value that is linear in one column is passed on, and where a node no longer is,
 * its arguments are solved for their columns. startAmongData draws points from these numbers,
 * drops those that isBlindAt rejects, and keeps the one with the least violation and, among
 * equals, the least cost. rangesOfData needs only the ends of the numbers.
 */
#include "platform/persa/solving/data_starts.h"

#include "platform/numerics/distributions.h"
#include "platform/numerics/functions.h"
#include "platform/numerics/random_numbers.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/list_tree.h"
#include "platform/persa/model/shortcuts.h"

#include <array>

namespace persa {

namespace {

// Numbers that a column is compared with.
class SUGGESTIONS {
public:
  explicit SUGGESTIONS(PROGRAM& program)
      : program(program), problem(program.problem), all(problem.columns()) {
    if (problem.objectiveKind == NONLINEAR) read(0);
    for (int row : program.rows)
      if (problem.rowKind[row] == NONLINEAR) read(row + 1);
  }

  // One of a few for each column: their mean, their ends, a share of these beyond them, their spread. Columns
  // that have none may be as large as the others' spread.
  static constexpr int CHOICES = 7;
  // With the numbers 10 and 40 and `beyond` 0.3, the choices 0 to 5 give 25, 40, 10, 52, -2 and
  // 30. The last choice has to leave first, as the array has one entry less than CHOICES. So do
  // columns without numbers, whose mean would be 0 / 0.
  double choose(int column, int choice, double usual, double beyond) const {
    const NUMBERS& those = all[column];
    if (choice == CHOICES - 1) return usual;
    if (those.count == 0) return choice % 2 ? std::max(usual, spread) : usual;
    const double size = beyond * std::max(std::abs(those.least), std::abs(those.greatest));
    return std::array{those.sum / those.count, those.greatest,     those.least,
                      those.greatest + size,   those.least - size, those.greatest - those.least}[choice];
  }

  std::vector<INTERVAL> ranges() const {
    std::vector<INTERVAL> found;
    for (const NUMBERS& those : all) found.push_back({those.least, those.greatest});
    return found;
  }

private:
  // The ends start the wrong way round, so that the first number sets both. A column without any
  // keeps them so, and ranges() hands it on as an empty interval.
  struct NUMBERS {
    double least = INFINITE, greatest = -INFINITE, sum = 0;
    int count = 0;
  };
  // A value of a list: factor * column + constant, or some other function of columns.
  static constexpr int NONE = -1, OTHER = -2;
  // A plain number has the column NONE and the factor 0, so that sums can add factors without
  // asking which side it is on.
  struct VALUE {
    int column;
    double factor, constant;
  };

  // Nodes name their arguments by place in `values`, so each has to push exactly one value, after
  // those it uses. (x - 1000) / 50 reaches a function as 0.02 * x - 20, which is 0 at x = 1000.
  void read(int list) {
    std::vector<VALUE> values;
    for (const LISTNODE& node : readTree(problem.lists, list)) {
      arguments.clear();
      for (int i : node.arguments) arguments.push_back(values[i]);
      values.push_back(valueOf(node));
      if (values.back().column == OTHER)
        for (size_t i = 0; i < arguments.size(); ++i)
          if (arguments[i].column >= 0) compare(node.opcode, i);
    }
  }

  VALUE valueOf(const LISTNODE& node) const {
    switch (node.opcode) {
    case SC_PUSHNUM: return {NONE, 0, problem.lists.number[node.operand]};
    case SC_PUSHVAR: return {node.operand, 1, 0};
    case SC_PUSHRNDV:
    case SC_USER: return {OTHER, 0, 0};
    }
    // Numbers alone are worked out at once. SC_PUSHRNDV and SC_USER have left above, so they are
    // OTHER whatever their arguments are.
    if (std::ranges::all_of(arguments, [](const VALUE& a) { return a.column == NONE; })) {
      std::vector<double> numbers;
      for (const VALUE& a : arguments) numbers.push_back(a.constant);
      return {NONE, 0, FUNCTIONBYSCALAR(node.opcode)->search(numbers.data(), int(numbers.size()))};
    }
    const VALUE a = arguments[0], b = arguments.back();
    // A number on one side, something linear on the other. NONE is less than any column, so the
    // greater of the two is the column. Two columns, even the same one twice, make OTHER.
    const bool isOne = a.column != OTHER && b.column != OTHER && std::min(a.column, b.column) == NONE;
    if (node.opcode == SC_NEGATE && a.column != OTHER) return {a.column, -a.factor, -a.constant};
    if (isOne && node.opcode == SC_PLUS)
      return {std::max(a.column, b.column), a.factor + b.factor, a.constant + b.constant};
    if (isOne && node.opcode == SC_MINUS)
      return {std::max(a.column, b.column), a.factor - b.factor, a.constant - b.constant};
    if (isOne && node.opcode == SC_MULTIPLY) {
      // 3 * (2 * x + 5) becomes 6 * x + 15, whichever side the 3 is on.
      const auto& [factor, line] = a.column == NONE ? std::pair(a.constant, b) : std::pair(b.constant, a);
      return {line.column, factor * line.factor, factor * line.constant};
    }
    if (isOne && node.opcode == SC_DIVIDE && b.column == NONE)
      return {a.column, a.factor / b.constant, a.constant / b.constant};
    return {OTHER, 0, 0};
  }

  // An argument with what stands beside it in the call, or with where the function turns.
  void compare(int opcode, size_t place) {
    const VALUE& value = arguments[place];
    const NUMERICFUNCTION* function = FUNCTIONBYSCALAR(opcode);
    const bool isOperator = opcode == SC_PLUS || opcode == SC_MINUS || opcode == SC_MULTIPLY;
    const bool hasEdge = !HASTRAIT(opcode, HASVALUES) && opcode != SC_DIVIDE && opcode != SC_POWER;
    // x - 1000 is 0 at 1000, which tells a size. Without a constant this would only suggest x = 0.
    if (value.constant != 0 && !hasEdge) take(value, 0);
    if (opcode == SC_POWER) return comparePower(place);
    // exp(x / 200) suggests 200 and -200.
    if (arguments.size() == 1) return take(value, 1), take(value, -1);
    if (isOperator || !function) return;
    // Where a parameter isn't known, the numbers among the arguments have to do.
    if (function->distribution && takeQuantiles(*function, place)) return;
    for (const VALUE& other : arguments) {
      if (other.column != NONE) continue;
      take(value, other.constant);
      if (function->distribution) take(value, 1 / other.constant); // a rate
    }
  }

  // Where a power is about e, if its base or its exponent is a number far from 1.
  void comparePower(size_t place) {
    constexpr double HIGH = 5;
    const VALUE& other = arguments[1 - place];
    if (other.column != NONE) return;
    // 1.05 ^ x is e at x = 1 / ln 1.05, about 20.5.
    if (place == 1) return take(arguments[1], 1 / std::log(other.constant));
    // x ^ 10 is e at about 1.105.
    if (std::abs(other.constant) > HIGH) take(arguments[0], std::exp(1 / other.constant));
  }

  // A distribution whose parameters are known tells where its values lie.
  bool takeQuantiles(const NUMERICFUNCTION& function, size_t place) {
    // The column has to be in the last argument, behind the parameters. A normal distribution with
    // mean 1000 and deviation 50 gives about 918, 1000 and 1082.
    if (place + 1 != arguments.size() || function.kind == DIST_INVERSE) return false;
    std::vector<double> parameters;
    for (size_t i = 0; i < place; ++i) {
      if (arguments[i].column != NONE) return false;
      parameters.push_back(arguments[i].constant);
    }
    for (double share : {0.05, 0.5, 0.95})
      take(arguments[place], DISTRIBUTION(function.distribution, DIST_INVERSE, parameters.data(), share));
    return true;
  }

  // Where the argument has the value, or as far on the column's other side.
  void take(const VALUE& argument, double value) {
    const int j = argument.column;
    double x = (value - argument.constant) / argument.factor;
    if (program.within(j, x) != x) x = -x;
    // Written so that NaN fails too: a factor of 0 leads to that or to infinity.
    if (!(std::abs(x) < INFINITE) || program.within(j, x) != x) return;
    NUMBERS& those = all[j];
    those.least = std::min(those.least, x);
    those.greatest = std::max(those.greatest, x);
    those.sum += x;
    ++those.count;
    spread = std::max(spread, those.greatest - those.least);
  }

  // `all` gets its size from `problem`, so it has to be declared after it.
  PROGRAM& program;
  const PROBLEM& problem;
  std::vector<NUMBERS> all;     // by column
  std::vector<VALUE> arguments; // of the current node
  double spread = 0;
};

} // namespace

bool isBlindAt(PROGRAM& program, const std::vector<double>& x) {
  constexpr double MOST = 1e30, FLAT = 1e-7; // of the terms
  auto isBlind = [&](int row) {
    const ROWVALUE here = program.evaluator.measured(row, x.data());
    const auto slopes = program.evaluator.slopesOf(row, x);
    // The negated comparison also catches a value that is NaN.
    if (!(std::abs(here.value) <= MOST) || !slopes) return true;
    // One slope that counts is enough. At x = 1000 and terms of size 1, it has to be above 1e-10.
    return std::ranges::all_of(*slopes, [&](const MATRIX::ENTRY& slope) {
      return std::abs(slope.value) * std::max(1.0, std::abs(x[slope.index])) <= FLAT * here.size;
    });
  };
  const PROBLEM& problem = program.problem;
  return (problem.objectiveKind == NONLINEAR && isBlind(-1)) ||
         std::ranges::any_of(program.rows, [&](int row) {
           // Rows without columns have no slopes and would make every point blind.
           return problem.rowKind[row] == NONLINEAR && !program.evaluator.columns(row).empty() &&
                  isBlind(row);
         });
}

std::vector<double> startAmongData(PROGRAM& program, const std::vector<double>& usual, int seed) {
  constexpr int DRAWS = 60;
  constexpr double BEYOND = 0.3;
  if (!isTaken(SHORTCUT::DATASTARTS)) return {};
  const SUGGESTIONS suggestions(program);
  std::vector<double> best;
  double leastMiss = INFINITE, leastCost = INFINITE;
  for (int draw = 0; draw < DRAWS && !mustStop(program.model, 0); ++draw) {
    std::vector<double> x = usual;
    for (int j = 0; j < int(x.size()); ++j) {
      // The first draws make the same choice for all columns and don't depend on the seed; later
      // ones mix choices by column.
      const int choice = draw < SUGGESTIONS::CHOICES ? draw : int(UNIFRAND(seed) * SUGGESTIONS::CHOICES);
      const double beyond = draw < SUGGESTIONS::CHOICES ? BEYOND : BEYOND * UNIFRAND(seed);
      if (!hasStart(program.model, j))
        x[j] = program.within(j, suggestions.choose(j, choice, usual[j], beyond));
    }
    if (isBlindAt(program, x)) continue;
    // Misses within the tolerance count as equal, so that the cost decides among them.
    const double miss = std::max(program.violation(x.data()), program.tolerance());
    const double cost = program.problem.sense * program.objective(x.data());
    if (!(miss < leastMiss || (miss == leastMiss && cost < leastCost))) continue;
    leastMiss = miss;
    leastCost = cost;
    best = std::move(x);
  }
  return best;
}

std::vector<INTERVAL> rangesOfData(PROGRAM& program) {
  constexpr INTERVAL NOWHERE{ENDLESS, -ENDLESS};
  // One interval for each column here too, so that callers can go by column.
  if (!isTaken(SHORTCUT::DATASTARTS)) return std::vector<INTERVAL>(program.problem.columns(), NOWHERE);
  return SUGGESTIONS(program).ranges();
}

} // namespace persa
