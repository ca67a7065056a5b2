// Small random models of every kind, each made around a point that solves it. They are solved with all
// shortcuts and without some, and what is said must be true of the point and of each other.
//
// TALMO_MODELS=10000 solves so many of them, from number TALMO_FIRST on, and tells what each shortcut brings.
#include "platform/numerics/functions.h"
#include "platform/persa/model/shortcuts.h"
#include "tests/persa/small_model.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <functional>
#include <random>

using namespace persa;

namespace {

// Stands for a missing bound, and in missedBy for a miss that has no size.
constexpr double INF = 1e30;

// Runs the postfix code on a stack, independently of the solver: X0 - 2 at X0 = 5 pushes 5, pushes
// 2 and replaces both with 3. The formula must not be empty. The result is NAN where the formula
// has no value, so callers have to allow for that.
double valueOf(const FORMULA& formula, const std::vector<double>& x) {
  std::vector<double> stack;
  for (size_t at = 0; at < formula.code.size(); ++at) {
    const int opcode = formula.code[at], operand = HASOPERAND(opcode) ? formula.code[++at] : 0;
    if (opcode == SC_PUSHNUM) {
      stack.push_back(formula.number[operand]);
    } else if (opcode == SC_PUSHVAR) {
      stack.push_back(x[operand]);
    } else {
      const NUMERICFUNCTION* function = FUNCTIONBYSCALAR(opcode);
      // For functions with a variable number of arguments the operand is their count; for the
      // others the table knows it.
      const int count = HASOPERAND(opcode) ? operand : function->arguments;
      // Points into the stack, so the arguments may be removed only after the function has read
      // them.
      double* first = stack.data() + stack.size() - count;
      // An argument without a value spoils the result, except in SC_IF, where only the condition
      // counts: a branch that is not taken may be NAN. The pieces made by guarded() rely on this.
      const bool isMissing = opcode == SC_IF
                                 ? std::isnan(*first)
                                 : std::any_of(first, first + count, [](double v) { return std::isnan(v); });
      const double value = isMissing ? NAN : function->search(first, count);
      stack.resize(stack.size() - count);
      stack.push_back(value);
    }
  }
  return stack.back();
}

// A formula, and how people write it.
struct WRITTEN {
  // Both members must say the same; apply and the operators below extend them together.
  FORMULA formula;
  std::string text;
};

std::string textOf(double number) {
  char text[40];
  std::snprintf(text, sizeof text, "%.12g", number);
  return text;
}

// Negative numbers get parentheses, so that a sign never follows an operator directly.
WRITTEN constant(double value) {
  return {value, value < 0 ? "(" + textOf(value) + ")" : textOf(value)};
}

// `name` is that of a function or operator.
WRITTEN apply(int opcode, const std::string& name, const std::vector<WRITTEN>& arguments) {
  WRITTEN result;
  const bool isFunction = name[0] == '@';
  for (const WRITTEN& argument : arguments) {
    result.formula.append(argument.formula);
    // Functions separate their arguments with commas, operators with their own name: "@SMAX( X0,
    // 1)" but "( X0 + 1)". As every result is closed in parentheses, nested text needs no rules of
    // precedence.
    result.text += (result.text.empty() ? "" : isFunction ? ", " : " " + name + " ") + argument.text;
  }
  result.text = (isFunction ? name : "") + "( " + result.text + ")";
  // Postfix order: the code of the arguments comes first, then the opcode, then their count if the
  // opcode takes an operand. valueOf reads it in the same way.
  result.formula.code.push_back(opcode);
  if (HASOPERAND(opcode)) result.formula.code.push_back(int(arguments.size()));
  return result;
}

WRITTEN operator+(const WRITTEN& a, const WRITTEN& b) {
  return apply(SC_PLUS, "+", {a, b});
}
WRITTEN operator-(const WRITTEN& a, const WRITTEN& b) {
  return apply(SC_MINUS, "-", {a, b});
}
WRITTEN operator*(const WRITTEN& a, const WRITTEN& b) {
  return apply(SC_MULTIPLY, "*", {a, b});
}
WRITTEN operator/(const WRITTEN& a, const WRITTEN& b) {
  return apply(SC_DIVIDE, "/", {a, b});
}

// The kinds up to NORMS have a case of their own in piece(). PERSPECTIVES and WAVES change what
// part() makes, while SWITCHES, POOLS, SIZES and SETS change the columns and rows; PRODUCTS and
// CURVES simply lead to part(). KINDS is their number and must stay last.
enum KIND {
  KINKS,
  CHOICES,
  LOGIC,
  WHOLEPARTS,
  RATIOS,
  ENTROPY,
  NORMS,
  PRODUCTS,
  PERSPECTIVES,
  CURVES,
  WAVES,
  POOLS,
  SWITCHES,
  SIZES,
  SETS,
  KINDS
};

// Makes a model from a seed such that `point` satisfies all of it: a column is created together
// with its value there, and a row is fitted to that value. Model, point and text grow side by
// side. As all choices come from one stream of random numbers, one more draw anywhere changes
// whatever is made after it.
class RANDOMMODEL {
public:
  explicit RANDOMMODEL(unsigned seed) : random(seed) {
    // Three kinds, possibly equal ones; CHOICES is forced for a third of them on average.
    for (int i = 0; i < 3; ++i) kinds.push_back(below(3) ? KIND(below(KINDS)) : CHOICES);
    // Two to four columns come first, because everything later refers to existing ones.
    for (int i = below(3) + 1; i >= 0; --i) addColumn();
    if (has(SWITCHES)) addSwitched();
    if (has(POOLS)) addPool();
    for (int i = below(4) + 1; i > 0; --i) addDefinition();
    for (int i = below(4); i > 0; --i) addRow();
    // The last column comes from a definition, as at least one has just been added, so the
    // objective depends on a formula even when it is linear.
    WRITTEN objective = number(2) * column(model.columnType.size() - 1);
    for (int i = below(3); i > 0; --i) objective = objective + number(2) * any();
    if (below(3) == 0) objective = objective + piece();
    // A piece may have no value at the point. Then the objective could not be compared with
    // anything, so a plain column replaces it.
    if (!std::isfinite(valueOf(objective.formula, point))) objective = column(0);
    model.sense = below(2) ? 1 : -1;
    model.objective = objective.formula;
    text = (model.sense > 0 ? "MIN = " : "MAX = ") + objective.text + ";\n" + text;
    // Comes last, since it picks among all columns and counts those that the point uses.
    if (has(SETS)) addSet();
  }

  // 0: loaded.
  int load(LOADED& loaded) const {
    // The set and the semicontinuous column are not part of SMALLMODEL and are added once the core
    // is loaded. The first error ends the loading.
    const char kind = SET_CARDINALITY;
    const int begin[] = {0, int(members.size())}, j = semicontinuous;
    int error = loaded.load(model);
    if (!error && !members.empty()) error = QSloadSETSData(loaded, 1, &kind, &most, begin, members.data());
    return error || j < 0 ? error : QSloadSemiContData(loaded, 1, &j, &least, &model.upper[j]);
  }

  double objective(const std::vector<double>& x) const { return valueOf(model.objective, x); }

  // By how much a point misses bounds, whole numbers and rows at the most.
  double missedBy(const std::vector<double>& x) const {
    double miss = 0;
    for (size_t j = 0; j < x.size(); ++j) {
      // Misses of bounds are relative for values above 1; those of rows are absolute, and faultOf
      // allows for the size itself.
      const double size = std::max(1.0, std::abs(x[j]));
      miss = std::max({miss, (model.lower[j] - x[j]) / size, (x[j] - model.upper[j]) / size});
      if (model.columnType[j] != 'C') miss = std::max(miss, std::abs(x[j] - std::round(x[j])));
    }
    // One member too many cannot be measured as a distance, so the point is refused outright.
    if (!members.empty() && usedMembers(x) > most) return INF;
    // Either 0 or at least `least` is allowed, and the nearer of the two counts. With least = 4,
    // both 1 and 3 miss by 0.25, while 0 and 5 give nothing positive.
    if (const int j = semicontinuous; j >= 0) miss = std::max(miss, std::min(x[j], least - x[j]) / least);
    for (const RELATION& row : model.rows) {
      // Rows are kept as a difference that is compared with 0. One without a value counts as
      // violated.
      const double value = valueOf(row.difference, x);
      if (std::isnan(value)) return INF;
      miss = std::max(miss, row.type == 'L' ? value : row.type == 'G' ? -value : std::abs(value));
    }
    return miss;
  }

  // Some point that solves the equations, and often the other rows.
  std::vector<double> drawn(std::mt19937& random) const {
    std::vector<double> x(point.size());
    for (size_t j = 0; j < x.size(); ++j) {
      // The cap at low + 10 keeps draws of columns without an upper bound in a useful range.
      const double low = model.lower[j], high = std::min(model.upper[j], low + 10),
                   share = random() % 101 / 100.0;
      // The borders and the known solution are tried as often as something in between, since
      // optima tend to lie on borders.
      const double choices[] = {low, high, point[j], low + share * (high - low)};
      x[j] = choices[random() % 4];
      if (model.columnType[j] != 'C') x[j] = std::round(x[j]);
    }
    // Must follow the loop and keep the order of creation, because a definition may use columns
    // defined before it. The values drawn for these columns are overwritten.
    for (const auto& [column, formula] : definitions) x[column] = valueOf(formula, x);
    return x;
  }

  SMALLMODEL model;
  std::vector<double> point; // that solves it
  std::string text;

private:
  // From 0 to end - 1; `end` must be positive. The raw numbers of mt19937 are fixed by the
  // standard, unlike the results of the library's distributions, so a seed means the same draws
  // everywhere.
  int below(int end) { return int(random() % unsigned(end)); }
  double between(double low, double high) { return low + (high - low) * (random() % 1001) / 1000; }
  bool has(KIND kind) const { return std::count(kinds.begin(), kinds.end(), kind) > 0; }
  // In tenths from -most to most. A 0 becomes 1, so that a coefficient never removes its term.
  WRITTEN number(double most) {
    const double value = std::round(between(-10, 10) * most) / 10;
    return constant(value == 0 ? 1 : value);
  }

  // Keeps the lists by column equally long and returns the index of the new one. `value` must lie
  // within the bounds, as it becomes part of the point.
  int newColumn(char type, double low, double high, double value) {
    const int j = int(point.size());
    const std::string name = "X" + std::to_string(j);
    model.columnType += type;
    model.lower.push_back(low);
    model.upper.push_back(high);
    point.push_back(value);
    text += "@BND( " + textOf(low) + ", " + name + ", " + textOf(high) + ");" +
            (type == 'I' ? " @GIN( " + name + ");" : "") + "\n";
    unit.push_back(1);
    return j;
  }
  void addColumn() {
    const bool isInteger = below(4) == 0;
    const double low = below(2) ? 0 : below(7) - 3, size = below(8) + 1;
    // Whole numbers for integers, halves for the others. Later comparisons use halves as well, so
    // the point can lie exactly on an edge.
    const double value = low + (isInteger ? below(int(size) + 1) : std::round(between(0, size) * 2) / 2);
    double scale = 1;
    // From 1e-9 to 1e6. Integer columns keep 1, as scaling would make them fractional.
    if (has(SIZES) && !isInteger) scale = std::pow(10, below(16) - 9);
    // newColumn has already appended an entry to `unit` when the index is used.
    unit[newColumn(isInteger ? 'I' : 'C', low * scale, (low + size) * scale, value * scale)] = scale;
  }
  // In numbers around 1.
  WRITTEN column(size_t j) {
    // A column that was scaled by 1e6 appears as X0 / 1000000, so formulas see ordinary sizes
    // while the solver sees the extreme ones. The qualified name is needed because this method
    // hides the function.
    const WRITTEN plain{::column(int(j)), "X" + std::to_string(j)};
    return unit[j] == 1 ? plain : plain / constant(unit[j]);
  }
  WRITTEN any() { return column(below(int(point.size()))); }
  WRITTEN sum() {
    constexpr int DEEP = 3;
    // Pieces are built from sums and sums may contain pieces; `depth` ends this recursion after
    // three levels inside the outermost piece.
    if (below(3) == 0 && depth < DEEP) {
      ++depth;
      const WRITTEN inner = piece();
      --depth;
      return inner;
    }
    return below(2) ? any() : any() + number(2) * any();
  }
  // At least 0.5 wherever the sum has a value, so it can serve as a divisor or under a logarithm
  // or root.
  WRITTEN positive() { return apply(SC_SQR, "@SQR", {sum()}) + constant(0.5); }
  WRITTEN condition() {
    static const struct {
      int opcode;
      const char* name;
    } COMPARISONS[] = {{SC_GTHAN, "#GT#"},  {SC_LTHAN, "#LT#"}, {SC_GTOREQ, "#GE#"},
                       {SC_LTOREQ, "#LE#"}, {SC_EQUAL, "#EQ#"}, {SC_NOTEQUAL, "#NE#"}};
    // Equal and unequal are rarer: they need the wider choice, with chance 1/3, and then 2 of its
    // 6 entries, which makes 1/9.
    const auto& [opcode, name] = COMPARISONS[below(below(3) ? 4 : 6)];
    return apply(opcode, name, {sum(), below(2) ? constant(below(5) / 2.0) : any()});
  }

  WRITTEN piece() {
    // A kind that was drawn twice comes up twice as often.
    switch (kinds[below(3)]) {
    case KINKS:
      if (below(3) == 0) return apply(SC_ABS, "@ABS", {sum() - constant(below(4))});
      return below(2) ? apply(SC_MAX, "@SMAX", {sum(), any(), constant(1)})
                      : apply(SC_MIN, "@SMIN", {sum(), constant(2)});
    case CHOICES: return below(2) ? guarded() : apply(SC_IF, "@IF", {condition(), sum(), sum()});
    case LOGIC:
      return sum() * (below(2) ? condition()
                               : apply(below(2) ? SC_AND : SC_OR, below(2) ? "#AND#" : "#OR#",
                                       {condition(), condition()}));
    case WHOLEPARTS:
      if (below(3) == 0) return apply(SC_MOD, "@MOD", {sum(), constant(3)});
      return below(2) ? apply(SC_FLOOR, "@FLOOR", {sum()}) : apply(SC_INT, "@INT", {sum() / constant(2)});
    case RATIOS: return sum() / positive();
    case ENTROPY: {
      // Kept in a variable because both factors must be the same expression; two calls would give
      // two different ones.
      const WRITTEN x = positive();
      return x * apply(SC_LN, "@LOG", {x});
    }
    case NORMS: return apply(SC_SQRT, "@SQRT", {positive() + apply(SC_SQR, "@SQR", {any() - constant(1)})});
    default: return part();
    }
  }
  // A function where it has a value, else something else.
  WRITTEN guarded() {
    const WRITTEN x = any(), edge = constant(below(3));
    // All candidates are built, each with its own draws, before one is chosen. Except for the
    // last, they divide by x - edge or need it not to be negative.
    const std::vector<WRITTEN> functions{constant(2) / (x - edge),
                                         apply(SC_LN, "@LOG", {x - edge}),
                                         apply(SC_ABS, "@ABS", {constant(1) / (x - edge)}),
                                         apply(SC_MAX, "@SMAX", {constant(6) / (x - edge), any()}),
                                         apply(SC_SQRT, "@SQRT", {x - edge}) * any(),
                                         any()};
    const WRITTEN value = functions[below(int(functions.size()))],
                  other = below(2) ? constant(below(5)) : sum();
    // Both forms say the same, with the branches swapped. With edge = 1 and x = 1 the other value
    // is taken, so nothing is divided by 0.
    return below(2) ? apply(SC_IF, "@IF", {apply(SC_GTHAN, "#GT#", {x, edge}), value, other})
                    : apply(SC_IF, "@IF", {apply(SC_LTOREQ, "#LE#", {x, edge}), other, value});
  }
  // Of those that may have no value somewhere, too.
  WRITTEN part() {
    switch (below(6)) {
    case 0: return sum() * any();
    case 1: return apply(SC_SQR, "@SQR", {sum()});
    case 2: return apply(SC_EXP, "@EXP", {sum() / constant(4)});
    case 3: return apply(SC_SQRT, "@SQRT", {sum()});
    case 4:
      if (!has(WAVES)) return apply(SC_LN, "@LOG", {sum() + constant(1)});
      return below(2) ? apply(SC_SIN, "@SIN", {sum()}) : apply(SC_TAN, "@TAN", {sum() / constant(10)});
    default:
      return has(PERSPECTIVES) ? apply(SC_SQR, "@SQR", {sum()}) / (any() + constant(0.01))
                               : constant(2) / sum();
    }
  }
  // A piece that has a value at the point.
  WRITTEN found() {
    constexpr double LARGE = 1000;
    // Pieces without a value are rejected by the same comparison, as NAN is never below LARGE. If
    // twenty attempts fail, a single column will do, which always has a value.
    for (int tries = 0; tries < 20; ++tries)
      if (const WRITTEN one = piece(); std::abs(valueOf(one.formula, point)) < LARGE) return one;
    return any();
  }

  // Moves everything to the left side, the form that missedBy expects, and writes the row as it
  // was meant.
  void relate(const WRITTEN& left, char type, const WRITTEN& right) {
    model.rows.push_back({type, left.formula - right.formula});
    text += left.text + (type == 'L' ? " <= " : type == 'G' ? " >= " : " = ") + right.text + ";\n";
  }
  void addRow() {
    const WRITTEN left = below(3)   ? any() + number(2) * any()
                         : below(2) ? found()
                                    : found() + number(2) * any();
    const double value = valueOf(left.formula, point);
    if (!std::isfinite(value)) return;
    const bool isLess = below(2);
    // Rounds away from the value, so the point still satisfies the row: 2.346 gives <= 2.35 or >=
    // 2.34. No room is added in two of three rows on average, which leaves them almost tight at
    // the point.
    const double room = below(2) ? 0 : below(3),
                 end = (isLess ? std::ceil(value * 100) : std::floor(value * 100)) / 100;
    relate(left, isLess ? 'L' : 'G', constant(isLess ? end + room : end - room));
  }
  // As models name their costs, or amounts that rows limit.
  void addDefinition() {
    const WRITTEN what = below(3) ? found() : number(1) * any() + number(1) * any();
    const double value = valueOf(what.formula, point), low = std::floor(value);
    const int room = below(4);
    // The new column is free, bounded below at -1000, bounded below near its value, or enclosed:
    // 2.7 gives 2 to 3. Whether the bounds restrict anything thus varies.
    const int j = newColumn('C', room == 0 ? -INF : room == 1 ? -1000 : low, room < 3 ? INF : low + 1, value);
    relate(column(j), 'E', what);
    // `what` was made before the column existed, so it refers to earlier columns only, and drawn()
    // can compute it in this order.
    definitions.push_back({j, what.formula});
  }
  // At most its size while the switch is on, else 0.
  void addSwitched() {
    const double size = below(6) + 1, value = below(2) ? between(0, size) : 0;
    // The switch is on exactly if the amount is positive, which fits the row with either factor.
    const int amount = newColumn('C', 0, INF, value), isOn = newColumn('I', 0, 1, value > 0);
    // The factor is either the tight size or a loose 1000, which makes the switch a weak limit in
    // a relaxation.
    relate(column(amount), 'L', constant(below(2) ? size : 1000) * column(isOn));
  }
  // Two qualities flow into a pool, and out of it in equal parts.
  void addPool() {
    // `second` is at least 1, so the division by the total cannot fail at the point.
    const double first = below(5), second = below(5) + 1;
    const int a = newColumn('C', 0, 10, first), b = newColumn('C', 0, 10, second),
              quality = newColumn('C', 0, 3, (first + 3 * second) / (first + second));
    const WRITTEN all = column(a) + column(b), sum = column(a) + constant(3) * column(b);
    // The inflows have qualities 1 and 3: amounts of 1 and 3 mix to 10 / 4 = 2.5. The row has a
    // product of columns, while the definition below uses the quotient to compute the quality.
    relate(column(quality) * all, 'E', sum);
    definitions.push_back({quality, (sum / all).formula});
    if (below(2)) relate(column(quality), 'L', constant(std::ceil(point[quality] * 10) / 10));
  }
  // Of as many nonzero members as the point has. One column may also be nothing or at least so much.
  void addSet() {
    // Only columns that may be 0 and have a finite upper bound qualify, as usedMembers measures
    // against that bound.
    for (size_t j = 0; j < point.size(); ++j)
      if (model.lower[j] == 0 && model.upper[j] < INF) members.push_back(int(j));
    if (members.empty()) return;
    most = std::max(1, usedMembers(point));
    for (int j : members) text += "@CARD( 'S', X" + std::to_string(j) + "); ";
    text += "@CARD( 'S', " + std::to_string(most) + ");\n";
    const int j = members[below(int(members.size()))];
    if (below(2) || model.columnType[j] != 'C') return;
    semicontinuous = j;
    // A used column sits exactly on its least amount; an unused one may stay at 0, whatever the
    // least amount is.
    least = point[j] > 0 ? point[j] : model.upper[j] / 2;
    text += "@SEMIC( " + textOf(least) + ", X" + std::to_string(j) + ", " + textOf(model.upper[j]) + ");\n";
  }
  int usedMembers(const std::vector<double>& x) const {
    // The tolerance is relative to the upper bound: a column scaled by 1e-9 would count as unused
    // under a fixed one.
    return int(std::ranges::count_if(members, [&](int j) { return std::abs(x[j]) > 1e-6 * model.upper[j]; }));
  }

  std::mt19937 random;
  int depth = 0;                                    // of pieces in pieces
  std::vector<std::pair<int, FORMULA>> definitions; // of columns, by earlier ones
  std::vector<KIND> kinds;
  std::vector<double> unit; // by column
  std::vector<int> members; // of a set, of which so many may be used
  // -1 means that no column is semicontinuous; `least` has a meaning only otherwise.
  int most = 0, semicontinuous = -1;
  double least = 0;
};

// `x` stays empty and `objective` NAN if the solver gave no point.
struct ANSWER {
  int status = 0;
  double objective = NAN, seconds = 0;
  std::vector<double> x;
  std::string without;
  bool isProven() const { return status == STATUS_OPTIMAL || status == STATUS_INFEASIBLE; }
};

// `without` is the index of the shortcut to leave out, or negative for none.
ANSWER solved(const RANDOMMODEL& made, bool isGlobal, int without, double patience) {
  ANSWER answer;
  answer.without = without < 0 ? "all shortcuts" : std::string("no ") + SHORTCUTNAMES[without];
  LOADED model;
  EXPECT_EQ(made.load(model), 0);
  // clock() counts the processor time of this process, so other work on the machine does not
  // shorten the search.
  const std::clock_t begin = std::clock();
  std::clock_t end = begin + std::clock_t(patience * CLOCKS_PER_SEC);
  EXPECT_EQ(QSsetCallback(
                model,
                [](int, int, void* end) -> int { return std::clock() > *static_cast<std::clock_t*>(end); },
                &end),
            0);
  // leftOut is shared by all solves, so it is set only around this one and emptied right after it.
  // The return value of the solve is not checked, since running out of time is expected here.
  if (without >= 0) leftOut.set(without);
  (isGlobal ? QSsolveGOP : QSsolveMIP)(model, &answer.status);
  leftOut.reset();
  answer.seconds = double(std::clock() - begin) / CLOCKS_PER_SEC;
  std::vector<double> x(made.point.size());
  const bool hasPoint =
      answer.status == STATUS_OPTIMAL || answer.status == STATUS_LOCALOPT || answer.status == STATUS_FEASIBLE;
  if (!hasPoint || QSgetPrimalSolution(model, x.data())) return answer;
  EXPECT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &answer.objective), 0);
  answer.x = std::move(x);
  return answer;
}

bool isHuge(double value) { // where numbers have no decimals left
  return std::abs(value) > 1e9;
}

// What is wrong with an answer, if a point with this objective solves the model, and `isBounded` is known.
std::string faultOf(const RANDOMMODEL& made, const ANSWER& answer, double best, bool isBounded) {
  constexpr double MISS = 1e-5, GAIN = 1e-4;
  if (answer.status == STATUS_INFEASIBLE) return "is called infeasible";
  if (answer.status == STATUS_UNBOUNDED && isBounded) return "is called unbounded";
  // Without a point, or with numbers too large to compare, there is nothing further to check.
  if (answer.x.empty() || isHuge(answer.objective) || std::ranges::any_of(answer.x, isHuge)) return "";
  // The tolerance grows with the largest value in the point: at 1000 a row may be off by 0.01.
  double far = 1;
  for (double value : answer.x) far = std::max(far, std::abs(value));
  if (made.missedBy(answer.x) > MISS * far) return "misses a row";
  const double size = std::max(1.0, std::abs(answer.objective));
  // Written as a negation so that a NAN also counts as a fault.
  if (!(std::abs(made.objective(answer.x) - answer.objective) <= GAIN * size)) return "has another objective";
  // The sense turns both directions into minimizing: when maximizing, 5 against a known 6 gives -1
  // * (5 - 6) = 1, a fault. Only a claimed optimum is held to this.
  if (answer.status == STATUS_OPTIMAL && made.model.sense * (answer.objective - best) > GAIN * size)
    return "isn't the optimum";
  return "";
}

} // namespace

TEST(Shortcuts, ChangeNothingThatIsSaidOfAModel) {
  const char *asked = std::getenv("TALMO_MODELS"), *from = std::getenv("TALMO_FIRST");
  const int first = from ? std::atoi(from) : 1000, models = asked ? std::atoi(asked) : 86;
  const int draws = asked ? 500 : 100;
  const double patience = asked ? 0.1 : 0.05; // seconds: what is said until then must be true, too
  // `with` counts the models settled only with the shortcut, `without` those settled only when it
  // was left out.
  struct {
    int with, without;
    double secondsWith, secondsWithout;
  } gains[int(SHORTCUT::COUNT)] = {};
  for (int number = first; number < first + models; ++number) {
    const RANDOMMODEL made(number);
    // The solver alternates, and two neighbours such as 1000 and 1001 share a shortcut, so each
    // shortcut meets both solvers as the numbers run on.
    const bool isGlobal = number % 2;
    const int without = number / 2 % int(SHORTCUT::COUNT);
    const ANSWER answers[] = {solved(made, isGlobal, -1, patience),
                              solved(made, isGlobal, without, patience)};
    double best = made.objective(made.point);
    std::mt19937 random(number);
    // Only points that satisfy the model almost exactly may improve `best`. If the objective has
    // no value at one, std::min keeps its first argument, the best so far.
    for (int i = 0; i < draws; ++i)
      if (const std::vector<double> x = made.drawn(random); made.missedBy(x) < 1e-9)
        best = made.model.sense * std::min(made.model.sense * best, made.model.sense * made.objective(x));
    bool isBounded = false;
    for (const ANSWER& answer : answers) {
      // One finite optimum shows that the other answer cannot rightly be unbounded.
      isBounded |= answer.status == STATUS_OPTIMAL && !isHuge(answer.objective);
      if (!answer.x.empty() && made.missedBy(answer.x) < 1e-9 &&
          made.model.sense * (answer.objective - best) < 0)
        best = answer.objective;
    }
    // Needs a loop of its own: each answer is judged by what both of them and the draws have
    // shown.
    for (const ANSWER& answer : answers) {
      EXPECT_EQ(faultOf(made, answer, best, isBounded), "")
          << "Model " << number << (isGlobal ? ", GLOBAL 1, " : ", ") << answer.without << ": "
          << answer.objective << ", best known " << best << "\nMODEL:\n"
          << made.text << "END\n";
    }
    const ANSWER &with = answers[0], &other = answers[1];
    auto& gain = gains[without];
    gain.with += with.isProven() && !other.isProven();
    gain.without += !with.isProven() && other.isProven();
    gain.secondsWith += with.seconds;
    gain.secondsWithout += other.seconds;
  }
  for (int i = 0; asked && i < int(SHORTCUT::COUNT); ++i)
    std::printf("%-15s proven only with it %d, without %d; seconds with it %.1f, without %.1f\n",
                SHORTCUTNAMES[i], gains[i].with, gains[i].without, gains[i].secondsWith,
                gains[i].secondsWithout);
}

// A single search takes the same steps, so values and both derivatives are the same.
TEST(Shortcuts, ComputeAlikeTermsAsSingleOnes) {
  const FORMULA half = 0.5;
  auto square = [](const FORMULA& a) { return call(SC_SQR, {a}); };
  // Each term uses its constant c, so the copies have the same form and differ only in numbers and
  // columns.
  const std::function<FORMULA(const FORMULA&, const FORMULA&, double)> TERMS[] = {
      [&](auto& x, auto& y, double c) { return square(call(SC_EXP, {half * x}) - (c - y)); },
      [&](auto& x, auto& y, double c) { return call(SC_EXP, {-(x * y)}) * c; },
      [&](auto& x, auto& y, double c) { return call(SC_LN, {1 + square(x * y - c)}); },
      [&](auto& x, auto& y, double c) { return call(SC_SQRT, {square(x + y) + c}) / (1 + square(y)); },
  };
  for (const auto& term : TERMS) {
    constexpr int COUNT = 8;
    // Eight copies with two columns each, all between 0 and 5; the objective starts as 0 and gains
    // a term at a time.
    SMALLMODEL model{1,
                     std::string(2 * COUNT, 'C'),
                     std::vector<double>(2 * COUNT, 0),
                     std::vector<double>(2 * COUNT, 5),
                     0,
                     {}};
    FORMULA sum = 0;
    for (int j = 0; j < COUNT; ++j) {
      const FORMULA x = column(2 * j), y = column(2 * j + 1);
      model.objective = model.objective + term(x, y, 1 + 0.3 * j);
      sum = sum + x + 2 * y;
    }
    // One row over all columns, so that the terms cannot be minimized one by one.
    model.rows = {sum == 20};
    int steps[2];
    double objective[2];
    // The flag also serves as the index: entry 0 is the run with ALIKE left out, entry 1 the run
    // with it.
    for (const bool isAlike : {false, true}) {
      LOADED loaded;
      ASSERT_EQ(loaded.load(model), 0);
      // Left out in both runs, so that ALIKE is the only difference between them.
      leftOut.set(int(SHORTCUT::LATEPROOF));
      leftOut.set(int(SHORTCUT::ALIKE), !isAlike);
      EXPECT_EQ(QSsetModelIntParameter(loaded, PAR_STARTS, 1), 0);
      int status;
      EXPECT_EQ(QSsolveMIP(loaded, &status), 0);
      leftOut.reset();
      EXPECT_EQ(QSgetInfo(loaded, ITEM_OBJECTIVE, &objective[isAlike]), 0);
      EXPECT_EQ(QSgetInfo(loaded, ITEM_NOWITERATIONS, &steps[isAlike]), 0);
    }
    // A difference in a value or derivative could lead the search another way, so equal counts of
    // iterations are a sensitive check beside the objective.
    EXPECT_EQ(steps[0], steps[1]);
    EXPECT_NEAR(objective[0], objective[1], 1e-9);
  }
}
