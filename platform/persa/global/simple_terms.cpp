#include "platform/persa/global/simple_terms.h"

#include "platform/numerics/functions.h"
#include "platform/numerics/scalar_opcodes.h"
#include "platform/persa/lists/extension.h"
#include "platform/persa/model/like_terms.h"
#include "platform/persa/model/shortcuts.h"

#include <algorithm>
#include <map>
#include <numbers>
#include <numeric>

namespace persa {

namespace {

// A product of sums is multiplied out up to so many terms; beyond, sums get columns of their own.
constexpr size_t MOSTPRODUCTS = 6;

struct FACTOR {
  int column;
  double exponent;
  auto operator<=>(const FACTOR&) const = default;
};
using FACTORS = std::vector<FACTOR>; // by column, each once

struct LINEARTERM {
  int column;
  double factor;
  bool operator==(const LINEARTERM&) const = default;
};
struct PRODUCT {
  FACTORS factors; // not a single column to the power of 1
  double factor;
  bool operator==(const PRODUCT&) const = default;
};

// A value while a list is read.
struct SUM {
  ROUNDED constant;
  std::vector<LINEARTERM> linear;
  std::vector<PRODUCT> products;

  size_t terms() const { return linear.size() + products.size(); }
  bool isConstant() const { return terms() == 0; }
  bool operator==(const SUM&) const = default;
};

bool isWhole(double x) {
  return x == std::round(x);
}

class TERMWRITER {
public:
  TERMWRITER(const PROBLEM& problem, int reformulation, int mostEntries, const std::vector<double>& units,
             size_t mostTerms)
      : problem(problem), reformulation(reformulation), mostTerms(mostTerms) {
    const int columns = problem.columns();
    simple.originals = columns;
    simple.unit = units;
    simple.unit.resize(columns, 1);
    simple.bounds = {std::vector(columns, -ENDLESS), std::vector(columns, ENDLESS)};
    // The terms are the simpler for knowing these.
    LARGELIST<double> lower = problem.lower, upper = problem.upper;
    impliedBounds(problem, lower, upper);
    for (int j = 0; j < columns; ++j) {
      simple.isInteger.push_back(problem.isInteger(j));
      cut(j, {lower[j] <= -INFINITE ? -ENDLESS : lower[j] / simple.unit[j],
              upper[j] >= INFINITE ? ENDLESS : upper[j] / simple.unit[j]});
    }
    if (reformulation >= QUADRATICPARTS) findDefined(mostEntries);
  }

  [[nodiscard]] bool run() {
    auto quadratic = problem.quadratics.begin();
    for (int i = -1; i < problem.rows(); ++i) {
      const char type = i < 0 ? 'N' : problem.rowType[i];
      SUM sum;
      const ROWKIND kind = i < 0 ? problem.objectiveKind : problem.rowKind[i];
      const bool hasList = !problem.lists.length.empty() && problem.lists.length[i + 1] > 0;
      if (kind == NONLINEAR || (kind == QUADRATIC && hasList)) {
        if (i >= 0 && type == 'N') continue;
        if (!readList(i + 1, sum)) return false;
      } else {
        readMatrix(i, sum);
        for (; quadratic != problem.quadratics.end() && quadratic->row == i; ++quadratic) {
          const auto [row, first, second, value] = *quadratic;
          const double factor = value * simple.unit[first] * simple.unit[second];
          if (defined.contains(first) || defined.contains(second))
            add(sum, multiplied(valueOf(first), valueOf(second)), first == second ? value / 2 : value);
          else if (first == second)
            sum.products.push_back({{{first, 2}}, factor / 2});
          else
            sum.products.push_back({{{std::min(first, second), 1}, {std::max(first, second), 1}}, factor});
        }
      }
      if (!std::isfinite(sum.constant) || simple.terms.size() > mostTerms) return false;
      if (i < 0)
        closeObjective(sum);
      else if (type != 'N')
        closeRow(sum, type == 'L' ? -ENDLESS : 0, type == 'G' ? ENDLESS : 0);
    }
    simple.cost.resize(simple.columns());
    findGiven();
    return true;
  }

  SIMPLEPROBLEM simple;

private:
  // Draws a column's bounds closer.
  void cut(int column, INTERVAL to) {
    simple.isEmpty |= !simple.bounds.cut(column, to, simple.isInteger[column]);
  }

  // From the objective and the inequalities on to what their columns are given by. A column that a term
  // depends on, or that stands in several equations, is not given by one.
  void findGiven() {
    const MATRIX& rows = simple.rows;
    std::vector<char> isTaken(simple.columns());
    auto take = [&](int column) { isTaken[column] = true; };
    for (const TERM& term : simple.terms) term.eachColumn(take);
    for (const CONVEXPART& part : simple.parts) part.eachColumn(take);
    std::vector<std::vector<int>> equations(simple.originals);
    std::vector<int> waiting;
    for (int j = 0; j < simple.originals; ++j)
      if (simple.cost[j] != 0) waiting.push_back(j);
    for (int i = 0; i < rows.lines(); ++i)
      for (auto [j, value] : rows.line(i)) {
        if (simple.isSum[i]) isTaken[j] = true;
        if (j >= simple.originals || simple.isSum[i]) continue;
        if (simple.rowLower[i] != simple.rowUpper[i])
          waiting.push_back(j);
        else
          equations[j].push_back(i);
      }
    std::vector<char> isGiven(simple.columns()), isUsed(rows.lines());
    for (size_t next = 0; next < waiting.size(); ++next) {
      const int column = waiting[next];
      if (isTaken[column] || isGiven[column] || simple.isInteger[column]) continue;
      std::vector<int>& own = equations[column];
      std::erase_if(own, [&](int row) { return isUsed[row]; });
      if (own.size() != 1) continue;
      const int row = own[0];
      INTERVAL rest = simple.rowLower[row];
      double factor = 0;
      bool isFree = true; // no column here follows from this one
      for (auto [j, value] : rows.line(row)) {
        isFree &= !isGiven[j];
        if (j == column)
          factor = value;
        else
          rest = rest + -value * range(j);
      }
      if (!isFree) continue;
      rest = rest / factor;
      const char held = (simple.bounds.lower[column] > rest.low ? FROMABOVE : 0) |
                        (simple.bounds.upper[column] < rest.high ? FROMBELOW : 0);
      simple.given.push_back({column, row, held});
      isGiven[column] = isUsed[row] = true;
      for (auto [j, value] : rows.line(row))
        if (j < simple.originals) waiting.push_back(j);
    }
  }

  // Equations of a few columns say what one of them is, as a price that follows the quantity. Products of it
  // are then products of the others, and often convex.
  void findDefined(int mostEntries) {
    std::vector<char> isNonlinear(problem.columns()), isUsed(problem.columns());
    for (int j : problem.objectiveNonlinear) isNonlinear[j] = true;
    for (int j : problem.nonlinear.index) isNonlinear[j] = true;
    for (const QUADTERM& term : problem.quadratics) isNonlinear[term.first] = isNonlinear[term.second] = true;
    const MATRIX& rows = problem.byRow;
    // What other rows say of a column is of use only while the terms are its own.
    auto isFitter = [&](int a, int b) {
      auto uses = [&](int k) {
        return problem.byColumn.begin[rows.index[k] + 1] - problem.byColumn.begin[rows.index[k]];
      };
      return uses(a) != uses(b) ? uses(a) < uses(b) : std::abs(rows.value[a]) > std::abs(rows.value[b]);
    };
    for (int i = 0; i < problem.rows(); ++i) {
      const int begin = rows.begin[i], end = rows.begin[i + 1];
      if (problem.rowKind[i] != LINEAR || problem.rowType[i] != 'E' || end - begin < 2 ||
          end - begin > mostEntries)
        continue;
      int chosen = -1;
      bool isFree = true; // of columns that are defined themselves
      for (int k = begin; k < end; ++k) {
        const int j = rows.index[k];
        isFree &= !defined.contains(j);
        if (isNonlinear[j] && !isUsed[j] && !problem.isInteger(j) && (chosen < 0 || isFitter(k, chosen)))
          chosen = k;
      }
      if (chosen < 0 || !isFree) continue;
      const double factor = rows.value[chosen];
      SUM value;
      value.constant = problem.rhs[i] / factor;
      for (int k = begin; k < end; ++k) {
        isUsed[rows.index[k]] = true;
        if (k != chosen)
          value.linear.push_back({rows.index[k], -rows.value[k] / factor * simple.unit[rows.index[k]]});
      }
      defined[rows.index[chosen]] = std::move(value);
    }
  }

  SUM valueOf(int column) const {
    const auto found = defined.find(column);
    if (found != defined.end()) return found->second;
    SUM value;
    value.linear.push_back({column, simple.unit[column]});
    return value;
  }

  void readMatrix(int row, SUM& sum) const {
    if (row < 0) {
      sum.constant = problem.constant;
      for (int j = 0; j < problem.columns(); ++j)
        if (problem.cost[j] != 0) sum.linear.push_back({j, problem.cost[j] * simple.unit[j]});
      return;
    }
    sum.constant = -problem.rhs[row];
    for (auto [j, value] : problem.byRow.line(row)) sum.linear.push_back({j, value * simple.unit[j]});
  }

  // False: something in the list is no simple term.
  [[nodiscard]] bool readList(int list, SUM& result) {
    const int* word = problem.lists.code.data() + problem.lists.begin[list];
    const int* end = word + problem.lists.length[list];
    std::vector<SUM> stack;
    while (word < end) {
      const int opcode = *word++, operand = HASOPERAND(opcode) ? *word++ : 0;
      if (opcode == SC_MARK) continue;
      if (opcode == SC_PUSHNUM || opcode == SC_PUSHVAR) {
        if (opcode == SC_PUSHVAR) {
          stack.push_back(valueOf(operand));
        } else {
          stack.emplace_back();
          stack.back().constant = problem.lists.number[operand];
        }
        continue;
      }
      const NUMERICFUNCTION* function = FUNCTIONBYSCALAR(opcode);
      if (!function) return false;
      const int count = HASOPERAND(opcode) ? operand : function->arguments;
      SUM* arguments = stack.data() + stack.size() - count;
      if (std::all_of(arguments, arguments + count, [](const SUM& sum) { return sum.isConstant(); })) {
        std::vector<double> constants;
        for (int i = 0; i < count; ++i) constants.push_back(arguments[i].constant);
        const double value = function->search(constants.data(), count);
        stack.resize(stack.size() - count);
        stack.emplace_back();
        stack.back().constant = value;
        continue;
      }
      SUM value;
      if (!call(opcode, arguments, count, value) || simple.terms.size() > mostTerms) return false;
      stack.resize(stack.size() - count);
      stack.push_back(std::move(value));
    }
    result = std::move(stack.back());
    return true;
  }

  [[nodiscard]] bool call(int opcode, SUM* a, int count, SUM& value) {
    constexpr double LN10 = std::numbers::ln10;
    auto curve = [&](CURVEKIND kind, const SUM& of, double scale = 1, double shift = 0) {
      return applied({kind, 1, scale, shift}, of);
    };
    auto halfExponential = [&](int sign) { // ( e^a + sign * e^-a) / 2
      SUM sum = curve(CURVE_EXP, a[0]);
      add(sum, curve(CURVE_EXP, a[0], -1), sign);
      scale(sum, 0.5);
      return sum;
    };
    switch (opcode) {
    case SC_PLUS:
    case SC_MINUS:
      value = std::move(a[0]);
      add(value, std::move(a[1]), opcode == SC_PLUS ? 1 : -1);
      return true;
    case SC_NEGATE:
      value = std::move(a[0]);
      scale(value, -1);
      return true;
    case SC_MULTIPLY:
      value = a[0] == a[1] ? power(a[0], 2) : multiplied(std::move(a[0]), std::move(a[1]));
      return true;
    case SC_DIVIDE: value = multiplied(a[0], power(a[1], -1)); return true;
    case SC_SQR: value = power(a[0], 2); return true;
    case SC_SQRT: value = power(a[0], 0.5); return true;
    case SC_POWER:
      if (a[1].isConstant()) {
        value = power(a[0], a[1].constant);
      } else if (a[0].isConstant()) {
        if (!(a[0].constant > 0)) return false;
        value = curve(CURVE_EXP, a[1], std::log(a[0].constant));
      } else {
        // 0 ^ Y is 0 where Y is positive. Next to 0 is a logarithm that says the same unless Y is small. What
        // is negative has none.
        constexpr double NEXTTOZERO = 1e-30;
        const double least = lowestOf(a[0]), exponent = lowestOf(a[1]);
        const bool mayBeZero = exponent >= 1 || (exponent >= 0 && isAlwaysWhole(a[1]));
        if (!(least > 0 || (least == 0 && mayBeZero))) return false;
        value = curve(CURVE_EXP,
                      multiplied(a[1], least > 0 ? logarithm(a[0]) : curve(CURVE_LN, a[0], 1, NEXTTOZERO)));
      }
      return true;
    case SC_EXP: value = curve(CURVE_EXP, a[0]); return true;
    case SC_LN:
    case SC_LOG10:
      value = logarithm(a[0]);
      if (opcode == SC_LOG10) scale(value, 1 / LN10);
      return true;
    case SC_LOGB: value = multiplied(logarithm(a[0]), power(logarithm(a[1]), -1)); return true;
    case SC_SIN: value = curve(CURVE_SIN, a[0]); return true;
    case SC_COS: value = curve(CURVE_SIN, a[0], 1, std::numbers::pi / 2); return true;
    case SC_TAN:
      value = multiplied(curve(CURVE_SIN, a[0]), power(curve(CURVE_SIN, a[0], 1, std::numbers::pi / 2), -1));
      return true;
    case SC_ATAN: value = curve(CURVE_ATAN, a[0]); return true;
    case SC_TANH: value = curve(CURVE_TANH, a[0]); return true;
    case SC_SINH: value = halfExponential(-1); return true;
    case SC_COSH: value = halfExponential(1); return true;
    case SC_ABS: value = curve(CURVE_ABS, a[0]); return true;
    case SC_PSN: value = curve(CURVE_NORMAL, a[0]); return true;
    case SC_PSL: value = curve(CURVE_LOSS, a[0]); return true;
    case SC_MAX:
    case SC_MIN:
      value = std::move(a[0]);
      for (int i = 1; i < count; ++i) {
        SUM difference = value;
        add(difference, a[i], -1);
        if (difference.isConstant()) {
          if ((difference.constant > 0) == (opcode == SC_MIN)) value = a[i];
          continue;
        }
        const INTERVAL between = chosenRange(value, a[i], opcode == SC_MAX);
        add(value, std::move(a[i]), 1);
        add(value, curve(CURVE_ABS, difference), opcode == SC_MAX ? 1 : -1);
        scale(value, 0.5);
        value = within(between, value);
      }
      return true;
    }
    return false;
  }

  static void scale(SUM& sum, double factor) {
    sum.constant *= factor;
    for (LINEARTERM& term : sum.linear) term.factor *= factor;
    for (PRODUCT& product : sum.products) product.factor *= factor;
    if (factor == 0) sum = {};
  }

  static void add(SUM& sum, SUM more, double factor) {
    if (factor != 1) scale(more, factor);
    if (more.terms() > sum.terms()) std::swap(sum, more);
    sum.constant += more.constant;
    sum.linear.insert(sum.linear.end(), more.linear.begin(), more.linear.end());
    std::move(more.products.begin(), more.products.end(), std::back_inserter(sum.products));
  }

  // Brings equal terms together; what cancels out is gone.
  static void tidy(SUM& sum) {
    addUpAlike(sum.linear, &LINEARTERM::column, &LINEARTERM::factor);
    addUpAlike(sum.products, &PRODUCT::factors, &PRODUCT::factor);
  }

  static std::vector<PRODUCT> termsOf(const SUM& sum) {
    std::vector<PRODUCT> terms;
    for (const LINEARTERM& term : sum.linear) terms.push_back({{{term.column, 1}}, term.factor});
    terms.insert(terms.end(), sum.products.begin(), sum.products.end());
    return terms;
  }

  static void addTerm(SUM& sum, PRODUCT product) {
    if (product.factors.empty())
      sum.constant += product.factor;
    else if (product.factors.size() == 1 && product.factors[0].exponent == 1)
      sum.linear.push_back({product.factors[0].column, product.factor});
    else
      sum.products.push_back(std::move(product));
  }

  FACTORS joined(const FACTORS& a, const FACTORS& b) const {
    FACTORS all;
    std::merge(a.begin(), a.end(), b.begin(), b.end(), std::back_inserter(all));
    if (reformulation >= SHAREDPOWERS) addUpAlike(all, &FACTOR::column, &FACTOR::exponent);
    for (FACTOR& factor : all) // a binary column is its own square
      if (factor.exponent > 0 && simple.isBinary(factor.column)) factor.exponent = 1;
    return all;
  }

  SUM multiplied(SUM a, SUM b) {
    if (a.isConstant()) std::swap(a, b);
    if (b.isConstant()) { // chains of definitions have many
      scale(a, b.constant);
      return a;
    }
    SUM result = cancelled(a, b);
    add(result, cancelled(b, a), 1);
    if (a.terms() * b.terms() > MOSTPRODUCTS) {
      if (a.terms() > 1) a = single(a);
      if (b.terms() > 1) b = single(b);
    }
    result.constant += a.constant * b.constant;
    const std::vector<PRODUCT> first = termsOf(a), second = termsOf(b);
    for (const PRODUCT& term : first)
      if (b.constant != 0) addTerm(result, {term.factors, term.factor * b.constant});
    for (const PRODUCT& term : second)
      if (a.constant != 0) addTerm(result, {term.factors, term.factor * a.constant});
    for (const PRODUCT& term : first)
      for (const PRODUCT& other : second)
        addTerm(result, {joined(term.factors, other.factors), term.factor * other.factor});
    tidy(result);
    return result;
  }

  // Takes the terms that are divided by a sum out of another that is multiplied by it, as the squares of
  // ( ( X / ( B + 0.001)) ^ 2 - 3 * B) * ( B + 0.001): without them, all of it would be a single product.
  SUM cancelled(SUM& sum, const SUM& factor) const {
    SUM result;
    if (reformulation < SHAREDPOWERS) return result;
    std::erase_if(sum.products, [&](const PRODUCT& product) {
      for (const FACTOR& each : product.factors) {
        const auto found = each.exponent < 0 ? divisors.find(each.column) : divisors.end();
        if (found == divisors.end() || !(found->second == factor)) continue;
        addTerm(result, {joined(product.factors, {{each.column, 1}}), product.factor});
        return true;
      }
      return false;
    });
    return result;
  }

  SUM power(const SUM& base, double exponent) {
    SUM result;
    if (base.isConstant()) {
      result.constant = POWER(base.constant, exponent);
      return result;
    }
    if (exponent == 0) {
      result.constant = 1;
      return result;
    }
    if (exponent == 1) return base;
    if (base.terms() == 1 && base.constant == 0) {
      PRODUCT term = termsOf(base)[0];
      if (raise(term, exponent)) {
        addTerm(result, std::move(term));
        return result;
      }
    }
    if (exponent > 0) {
      result = applied({CURVE_POWER, exponent}, base);
      if (exponent == 0.5 && reformulation >= ALLPARTS) findWhole(CONVEXPART::PART_NORM, base, result.linear);
      return result;
    }
    // A divisor: a column of its own, so that the quotient can be read as a product.
    const SUM one = single(base);
    if (one.isConstant()) return power(one, exponent); // as in 1 / (X - X)
    const int divisor = wholeColumn(one);
    divisors.try_emplace(divisor, base);
    result.products.push_back({{{divisor, exponent}}, 1});
    return result;
  }

  // A product to a power, factor by factor. False: the signs are in the way, or the end of all numbers.
  [[nodiscard]] bool raise(PRODUCT& term, double exponent) {
    const double raised = POWER(term.factor, exponent);
    if ((!(term.factor > 0) && !isWhole(exponent)) || !std::isnormal(raised)) return false;
    FACTORS factors;
    for (FACTOR factor : term.factors) {
      const bool isEven = isWhole(factor.exponent) && std::fmod(factor.exponent, 2) == 0;
      if (!isWhole(exponent) && simple.bounds.lower[factor.column] < 0) {
        if (isEven)
          factor.column = curveColumn({CURVE_ABS}, factor.column);
        else if (term.factors.size() > 1)
          return false;
      }
      // A square takes a root away, but not its edge at 0.
      if (!isWhole(factor.exponent) && simple.bounds.lower[factor.column] < 0) powerColumn(factor);
      factor.exponent *= exponent;
      factors.push_back(factor);
    }
    std::sort(factors.begin(), factors.end());
    term.factors = joined(factors, {});
    term.factor = raised;
    return true;
  }

  bool isPositive(const FACTOR& factor) const { return simple.bounds.lower[factor.column] >= 0; }

  SUM logarithm(const SUM& of) {
    SUM result;
    if (of.terms() == 1 && of.constant == 0) {
      const PRODUCT term = termsOf(of)[0];
      if (term.factor > 0 &&
          std::ranges::all_of(term.factors, [&](const FACTOR& f) { return isPositive(f); })) {
        result.constant = std::log(term.factor);
        for (const FACTOR& factor : term.factors)
          result.linear.push_back({curveColumn({CURVE_LN}, factor.column), factor.exponent});
        return result;
      }
    }
    result = applied({CURVE_LN}, of);
    if (reformulation >= ALLPARTS) findWhole(CONVEXPART::PART_LOGSUM, of, result.linear);
    return result;
  }

  // ln( constant + e^a + e^b ...) is convex in a and b, which its curves don't tell, and so is the root of a
  // sum of squares, as the distance between two points.
  void findWhole(CONVEXPART::KIND kind, SUM of, const std::vector<LINEARTERM>& result) {
    tidy(of);
    if (result.empty() || !(of.constant >= 0)) return;
    const bool isNorm = kind == CONVEXPART::PART_NORM;
    CONVEXPART part{kind, 1, {}, {{result[0].column, 1}}};
    auto add = [&](double strength, int column, double scale, double shift) {
      const double factor = isNorm ? std::sqrt(strength) : 1;
      part.form.push_back({factor * scale, column, -1});
      part.shift.push_back(factor * shift + (isNorm ? 0 : std::log(strength)));
      return strength > 0; // else it bends the wrong way
    };
    for (const LINEARTERM& term : of.linear) {
      const TERM* inner = curveOf(term.column, isNorm ? CURVE_POWER : CURVE_EXP);
      if (!inner || (isNorm && inner->curve.exponent != 2) ||
          !add(term.factor, inner->a, inner->curve.scale, inner->curve.shift))
        return;
    }
    for (const auto& [factors, factor] : of.products)
      if (!isNorm || factors.size() != 1 || factors[0].exponent != 2 || !add(factor, factors[0].column, 1, 0))
        return;
    // A constant is such a term, too, with a column that has no part in it.
    if (of.constant > 0) add(of.constant, part.form[0].first, 0, isNorm);
    simple.parts.push_back(std::move(part));
  }

  // constant + factor * column for a sum of several terms.
  SUM single(SUM sum) {
    SUM result;
    result.constant = sum.constant;
    tidy(sum);
    if (sum.isConstant()) return result;
    const double factor = sum.linear.empty() ? sum.products[0].factor : sum.linear[0].factor;
    sum.constant = 0;
    if (sum.terms() == 1 && !sum.products.empty()) {
      result.linear.push_back({productColumn(sum.products[0].factors), factor});
    } else if (sum.terms() == 1) {
      result.linear = sum.linear;
    } else {
      scale(sum, 1 / factor);
      result.linear.push_back({sumColumn(sum), factor});
    }
    return result;
  }

  INTERVAL rangeOf(const SUM& sum) const {
    if (!sum.products.empty()) return {-ENDLESS, ENDLESS};
    INTERVAL all = double(sum.constant);
    for (auto [column, factor] : sum.linear) all = all + factor * range(column);
    return all;
  }

  // Of the greater or the smaller of two.
  INTERVAL chosenRange(const SUM& first, const SUM& second, bool isGreater) const {
    const INTERVAL a = rangeOf(first), b = rangeOf(second);
    if (isGreater) return {std::max(a.low, b.low), std::max(a.high, b.high)};
    return {std::min(a.low, b.low), std::min(a.high, b.high)};
  }

  // A sum that is known to stay within closer limits than its terms tell.
  SUM within(INTERVAL limits, const SUM& sum) {
    const INTERVAL known = rangeOf(sum);
    if (!(limits.low > known.low || limits.high < known.high)) return sum;
    const SUM one = single(sum);
    if (one.isConstant()) return one;
    const auto [column, factor] = one.linear[0];
    cut(column, (limits + -one.constant) / factor);
    return one;
  }

  double lowestOf(SUM sum) {
    tidy(sum);
    return rangeOf(sum.products.empty() ? sum : single(sum)).low;
  }

  bool isAlwaysWhole(const SUM& sum) const {
    return sum.products.empty() && isWhole(sum.constant) &&
           std::ranges::all_of(sum.linear, [&](const LINEARTERM& term) {
             return simple.isInteger[term.column] && isWhole(term.factor);
           });
  }

  // A column for all of a sum, its constant included.
  int wholeColumn(const SUM& sum) {
    SUM one = single(sum);
    if (one.constant == 0 && one.linear[0].factor == 1) return one.linear[0].column;
    return sumColumn(one);
  }

  SUM applied(CURVE curve, const SUM& argument) {
    const SUM one = single(argument);
    SUM result;
    curve.shift += curve.scale * one.constant;
    curve.scale *= one.isConstant() ? 0 : one.linear[0].factor;
    if (curve.scale == 0) { // also of 1 ^ X
      result.constant = curve.value(0);
      return result;
    }
    result.linear.push_back({curveColumn(curve, one.linear[0].column), 1});
    return result;
  }

  // The column of a term that may be there already.
  template <class MAKE>
  int shared(std::vector<double> key, MAKE make) {
    auto [place, isNew] = known.try_emplace(std::move(key), 0);
    if (isNew) place->second = make();
    return place->second;
  }

  INTERVAL range(int column) const { return simple.bounds.of(column); }

  int curveColumn(const CURVE& curve, int a) {
    INTERVAL domain = curve.domain();
    if (simple.isInteger[a]) { // the first that has a value may be the one behind the edge
      domain = {std::ceil(domain.low), std::floor(domain.high)};
      if (!std::isfinite(curve.value(domain.low))) ++domain.low;
      if (!std::isfinite(curve.value(domain.high))) --domain.high;
    }
    cut(a, domain);
    return shared(
        {double(TERM_CURVE), double(curve.kind), curve.exponent, curve.scale, curve.shift, double(a)}, [&] {
          const bool keepsWhole =
              (curve.kind == CURVE_POWER && curve.exponent > 0 && isWhole(curve.exponent)) ||
              curve.kind == CURVE_ABS;
          return simple.addTerm(TERM_CURVE, a, -1, curve, curve.range(range(a)),
                                keepsWhole && simple.isInteger[a] && isWhole(curve.scale) &&
                                    isWhole(curve.shift));
        });
  }

  int pairColumn(TERMKIND kind, int a, int b) {
    if (kind == TERM_PRODUCT && a > b) std::swap(a, b);
    return shared({double(kind), double(a), double(b)}, [&] {
      const INTERVAL range =
          kind == TERM_PRODUCT ? this->range(a) * this->range(b) : this->range(a) / this->range(b);
      return simple.addTerm(kind, a, b, {}, range,
                            kind == TERM_PRODUCT && simple.isInteger[a] && simple.isInteger[b]);
    });
  }

  // Of linear and other terms without a constant, or of a single column with one.
  int sumColumn(SUM& sum) {
    const size_t parts = simple.parts.size();
    const std::vector<LINEARTERM> terms = closed(sum, false, 0);
    std::vector<double> key{double(TERM_SUM), sum.constant};
    for (const LINEARTERM& term : terms) {
      key.push_back(term.column);
      key.push_back(term.factor);
    }
    if (known.contains(key)) simple.parts.erase(simple.parts.begin() + parts, simple.parts.end());
    return shared(std::move(key), [&] {
      RANGESUM range;
      range.add(double(sum.constant));
      for (auto [column, factor] : terms) range.add(factor * this->range(column));
      const int result = simple.addTerm(TERM_SUM, simple.rows.lines(), -1, {}, range.all(),
                                        isAlwaysWhole({sum.constant, terms, {}}));
      simple.rows.add(result, -1);
      simple.addRow(terms, -sum.constant, -sum.constant, true);
      return result;
    });
  }

  int powerColumn(const FACTOR& factor) {
    return factor.exponent == 1 ? factor.column : curveColumn({CURVE_POWER, factor.exponent}, factor.column);
  }

  // x times ln x is a function of its own.
  int entropyColumn(const FACTORS& factors) {
    if (factors.size() != 2 || factors[0].exponent != 1 || factors[1].exponent != 1) return -1;
    const int argument = logarithmOf(factors[1].column);
    return argument == factors[0].column ? curveColumn({CURVE_XLNX}, argument) : -1;
  }
  // The column whose plain logarithm this one is, or -1.
  int logarithmOf(int column) const {
    const TERM* term = curveOf(column, CURVE_LN);
    return term && term->curve.scale == 1 && term->curve.shift == 0 ? term->a : -1;
  }
  // The term of a column, if it is such a curve.
  const TERM* curveOf(int column, CURVEKIND kind) const {
    if (column < simple.originals) return nullptr;
    const TERM& term = simple.terms[column - simple.originals];
    return term.kind == TERM_CURVE && term.curve.kind == kind ? &term : nullptr;
  }

  int productColumn(const FACTORS& factors) {
    if (factors.size() == 1) return powerColumn(factors[0]);
    if (int column = entropyColumn(factors); column >= 0) return column;
    FACTORS above, below;
    for (FACTOR factor : factors)
      if (factor.exponent > 0)
        above.push_back(factor);
      else
        below.push_back({factor.column, -factor.exponent});
    auto chain = [&](const FACTORS& part) {
      int result = powerColumn(part[0]);
      for (size_t i = 1; i < part.size(); ++i)
        result = pairColumn(TERM_PRODUCT, result, powerColumn(part[i]));
      return result;
    };
    int result;
    if (below.empty())
      result = chain(above);
    else if (above.empty())
      result = curveColumn({CURVE_POWER, -1}, chain(below));
    else
      result = pairColumn(TERM_QUOTIENT, chain(above), chain(below));
    if (reformulation >= ALLPARTS) findPowers(factors, result);
    return result;
  }

  // Products of powers of columns that are not negative are convex when all exponents are negative, or one is
  // positive and their sum at least 1; concave when all are positive and their sum is at most 1.
  void findPowers(const FACTORS& factors, int result) {
    double sum = 0;
    int positive = 0;
    CONVEXPART part{CONVEXPART::PART_POWERS, 1, {}, {{result, 1}}};
    for (const FACTOR& factor : factors) {
      if (!isPositive(factor)) return;
      sum += factor.exponent;
      positive += factor.exponent > 0;
      part.form.push_back({factor.exponent, factor.column, -1});
    }
    if (positive == int(factors.size()) && sum <= 1)
      part.side = -1;
    else if (positive > 1 || (positive == 1 && sum < 1))
      return;
    simple.parts.push_back(std::move(part));
  }

  // The sum with a column for each product. Parts that are convex together are noted for its row, which can
  // only be missed on one side unless `side` is 0.
  std::vector<LINEARTERM> closed(SUM& sum, bool isCost, int side) {
    tidy(sum);
    std::vector<CONVEXPART> found;
    if (reformulation >= QUADRATICPARTS) findForms(sum, side, found);
    if (reformulation >= ALLPARTS) findEntropies(sum.products, found);
    std::vector<LINEARTERM> terms = sum.linear;
    for (const PRODUCT& product : sum.products)
      terms.push_back({productColumn(product.factors), product.factor});
    for (CONVEXPART& part : found) {
      part.row = isCost ? -1 : simple.rows.lines();
      simple.parts.push_back(std::move(part));
    }
    addUpAlike(terms, &LINEARTERM::column, &LINEARTERM::factor);
    return terms;
  }

  // Quadratic terms are squares and products of two columns.
  static bool isQuadratic(const FACTORS& f) {
    return f.size() == 1 ? f[0].exponent == 2 : f.size() == 2 && f[0].exponent == 1 && f[1].exponent == 1;
  }

  // The quadratic terms that hang together, as their places. Squares alone don't; other products count as
  // squares of no column.
  static std::vector<std::vector<int>> forms(const std::vector<PRODUCT>& products,
                                             std::vector<FORMENTRY>& entries) {
    for (const auto& [f, factor] : products)
      entries.push_back(isQuadratic(f) ? FORMENTRY{factor, f[0].column, f.back().column}
                                       : FORMENTRY{0, -1, -1});
    std::vector<std::vector<int>> groups = connected(entries);
    std::erase_if(groups, [&](const std::vector<int>& group) {
      return std::all_of(group.begin(), group.end(),
                         [&](int i) { return entries[i].first == entries[i].second; });
    });
    return groups;
  }

  // Looks for quadratic terms that are convex together.
  void findForms(SUM& sum, int side, std::vector<CONVEXPART>& found) {
    std::vector<FORMENTRY> entries;
    for (const std::vector<int>& group : forms(sum.products, entries)) {
      CONVEXPART part{CONVEXPART::PART_QUADRATIC, side};
      for (int i : group) part.form.push_back(entries[i]);
      if (side != 0 && isConvex(part.form, side)) {
        join(part, group, sum);
        continue;
      }
      for (int i : group) part.sum.push_back({productColumn(sum.products[i].factors), entries[i].factor});
      if (side != 0 && reformulation >= ALLPARTS && straighten(part)) found.push_back(part);
      for (int either : {1, -1}) {
        part.side = either;
        if (side == 0 && isConvex(part.form, either)) found.push_back(part);
      }
    }
    std::erase_if(sum.products, [](const PRODUCT& product) { return product.factor == 0; });
  }

  // Where a row can only be missed on the side where its terms are convex, a single column stands for all of
  // them.
  void join(CONVEXPART part, const std::vector<int>& group, SUM& sum) {
    // Squares of columns that are whole, or that 0/1 columns switch off, say more on their own.
    std::vector<double> spared(group.size());
    if (problem.hasIntegers() && isTaken(SHORTCUT::SQUARES)) spared = squaresToSpare(part.form, part.side);
    INTERVAL range = 0;
    for (size_t k = 0; k < group.size(); ++k) {
      FORMENTRY& entry = part.form[k];
      entry.factor -= spared[k];
      sum.products[group[k]].factor = spared[k];
    }
    if (problem.hasIntegers() && isTaken(SHORTCUT::SQUARES)) separate(part, sum);
    for (const FORMENTRY& entry : part.form)
      range = range + rangeOfEntry(entry, this->range(entry.first), this->range(entry.second));
    (part.side > 0 ? range.low : range.high) =
        part.side > 0 ? std::max(0.0, range.low) : std::min(0.0, range.high);
    const int result = simple.addTerm(TERM_FORM, int(simple.parts.size()), -1, {}, range, false);
    part.sum = {{result, 1}};
    simple.parts.push_back(std::move(part));
    sum.linear.push_back({result, 1});
  }

  // A few planes that touch squares of sums say what takes very many that touch a form of many columns.
  // Leaves the form next to nothing.
  void separate(CONVEXPART& part, SUM& sum) {
    constexpr size_t MOST = 200 * 201 / 2, LEAST = 4; // entries
    constexpr double KEPT = 1e-7;                     // of the greatest bend, for rounding errors
    auto isWhole = [&](const FORMENTRY& entry) { return simple.isInteger[entry.first]; };
    if (part.form.size() < LEAST || part.form.size() > MOST || std::ranges::any_of(part.form, isWhole))
      return;
    std::vector<BEND> bends = wrongBends(part.form, -part.side);
    double most = 0;
    for (const BEND& bend : bends) most = std::max(most, bend.strength);
    std::erase_if(bends, [&](BEND& bend) { return (bend.strength -= KEPT * most) <= 0; });
    CONVEXPART rest = part;
    for (const BEND& bend : bends) addSquare(bend, -part.side * bend.strength, rest.form);
    if (!isConvex(rest.form, part.side)) return;
    part = std::move(rest);
    for (const BEND& bend : bends) sum.linear.push_back({squareColumn(bend), part.side * bend.strength});
  }

  // Forms that bend the wrong way in a few directions only: the rest is convex, and a column for each of
  // these directions is all that has to be split.
  [[nodiscard]] bool straighten(CONVEXPART& part) {
    constexpr size_t LARGEST = 400, MOSTBENDS = 3; // entries; more directions cost more than they bring
    double squares = 0;
    for (const auto& [factor, first, second] : part.form) squares += first == second ? part.side * factor : 0;
    if (part.form.size() > LARGEST || !(squares > 0)) return false;
    const std::vector<BEND> bends = wrongBends(part.form, part.side);
    if (bends.empty() || bends.size() > MOSTBENDS) return false;
    for (const BEND& bend : bends) {
      const double strength = part.side * bend.strength;
      part.sum.push_back({squareColumn(bend), strength});
      ++part.added;
      addSquare(bend, strength, part.form);
    }
    return isConvex(part.form, part.side);
  }

  int squareColumn(const BEND& bend) {
    SUM sum;
    for (auto [column, factor] : bend.sum) sum.linear.push_back({column, factor});
    return curveColumn({CURVE_POWER, 2}, sumColumn(sum));
  }

  static void addSquare(const BEND& bend, double strength, std::vector<FORMENTRY>& form) {
    for (size_t i = 0; i < bend.sum.size(); ++i)
      for (size_t k = i; k < bend.sum.size(); ++k)
        form.push_back({strength * bend.sum[i].second * bend.sum[k].second * (i == k ? 1 : 2),
                        bend.sum[i].first, bend.sum[k].first});
    addUpAlike(
        form, [](const FORMENTRY& entry) { return std::pair(entry.first, entry.second); },
        &FORMENTRY::factor);
  }

  // x ln x - x ln y
  void findEntropies(const std::vector<PRODUCT>& products, std::vector<CONVEXPART>& found) {
    std::multimap<int, int> withLogarithm; // products, by the column beside it
    for (size_t k = 0; k < products.size(); ++k) {
      const FACTORS& f = products[k].factors;
      if (f.size() != 2 || f[0].exponent != 1 || f[1].exponent != 1) continue;
      for (int i : {0, 1})
        if (curveOf(f[1 - i].column, CURVE_LN)) withLogarithm.insert({f[i].column, int(k)});
    }
    if (withLogarithm.empty()) return;
    for (const auto& [factors, factor] : products) {
      const int column = entropyColumn(factors);
      if (column < 0) continue;
      const int x = curveOf(column, CURVE_XLNX)->a;
      const auto [begin, end] = withLogarithm.equal_range(x);
      const auto other = std::find_if(begin, end, [&](const auto& entry) {
        return std::abs(products[entry.second].factor + factor) <= 1e-12 * std::abs(factor);
      });
      if (other == end) continue;
      const FACTORS& f = products[other->second].factors;
      const TERM& logarithm = *curveOf(f[f[0].column == x].column, CURVE_LN);
      const double size = std::abs(factor);
      CONVEXPART part{CONVEXPART::PART_ENTROPY, factor > 0 ? 1 : -1};
      part.form = {{size, x, -1}, {size * logarithm.curve.scale, logarithm.a, -1}};
      part.shift = {0, size * logarithm.curve.shift};
      part.sum = {{column, factor}, {productColumn(f), -factor}};
      found.push_back(std::move(part));
    }
  }

  void closeRow(SUM& sum, double low, double high) {
    if (reformulation >= ALLPARTS && addLevel(sum, low, high) && low != high) return;
    const std::vector<LINEARTERM> terms = closed(sum, false, low == -ENDLESS ? 1 : high == ENDLESS ? -1 : 0);
    simple.addRow(terms, low - sum.constant, high - sum.constant, false);
  }

  // Where a product must not get too small, its logarithm says the same, and is concave.
  bool addLevel(SUM& sum, double low, double high) {
    tidy(sum);
    if (!sum.linear.empty() || sum.products.size() != 1) return false;
    const auto& [factors, factor] = sum.products[0];
    const double level = ((factor > 0 ? low : high) - sum.constant) / factor;
    auto mayGrow = [&](const FACTOR& f) { return f.exponent > 0 && isPositive(f); };
    if (factors.size() < 2 || !(level > 0 && level < ENDLESS) || !std::ranges::all_of(factors, mayGrow))
      return false;
    SUM product;
    product.products.push_back({factors, 1 / level});
    SUM size = logarithm(product);
    closeRow(size, 0, ENDLESS);
    return true;
  }

  void closeObjective(SUM& sum) {
    scale(sum, problem.sense);
    const std::vector<LINEARTERM> terms = closed(sum, true, 1);
    simple.constant = sum.constant;
    simple.cost.resize(simple.columns());
    for (const LINEARTERM& term : terms) simple.cost[term.column] = term.factor;
  }

  const PROBLEM& problem;
  const int reformulation;
  const size_t mostTerms;
  std::map<int, SUM> defined;  // columns that an equation gives by others
  std::map<int, SUM> divisors; // columns that stand for a sum that something is divided by
  std::map<std::vector<double>, int> known;
};

} // namespace

std::optional<SIMPLEPROBLEM> withSimpleTerms(const PROBLEM& problem, int reformulation,
                                             std::vector<double> units, size_t mostTerms) {
  // Defined columns multiply terms: they pay only where all is convex then.
  constexpr int SEVERAL = 5;
  std::optional<SIMPLEPROBLEM> found;
  for (int mostEntries : {0, SEVERAL}) {
    TERMWRITER writer(problem, reformulation, mostEntries, units, mostTerms);
    if (!writer.run()) break;
    const bool isConvex = !writer.simple.isEmpty && writer.simple.markNeeds();
    if (!found || isConvex) found = std::move(writer.simple);
    if (isConvex || reformulation < QUADRATICPARTS) break;
  }
  return found;
}

} // namespace persa
