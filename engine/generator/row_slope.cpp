/*
 * Finds bounds for the slope of a row with respect to one variable while that variable goes
 * through its range. SYMXEC runs the row's scalar words on a stack of VALUEs, each with the
 * interval of its values and that of its slope. compute applies arithmetic, constants, special
 * cases or a CURVE to the last ones. Whatever cannot be bounded becomes ANYTHING, whose slope is
 * unlimited and not steep, so doubt widens the answer.
 */
#include <algorithm>
#include <cmath>
#include <numeric>
#include <vector>

#include "engine/generator/row_solving.h"
#include "engine/scalarisation/row_scalariser.h"
#include "platform/numerics/functions.h"

using persa::ENDLESS;
using persa::INTERVAL;

namespace {
// What a value can be while the variable goes through its range.
struct VALUE {
  // Every value that the expression can take lies in here, though the interval may be wider than
  // needed.
  INTERVAL range;
  // `steep` tells that the slope is 0 at single points at most, which its range alone cannot show
  // when it touches 0.
  SLOPE slope;
  // Decided by the slope: a constant whose value is unknown has an unlimited range and still does
  // not vary.
  bool varies() const { return slope.range.low != 0 || slope.range.high != 0; }
  bool isNumber() const { return !varies() && range.low == range.high; }
};

constexpr VALUE ANYTHING{{}, {{}, false}}, UNKNOWN{{}, {}}; // the second is a constant

// Without what rounding leaves where numbers cancel out: also in the values of variables that other rows have
// determined.
INTERVAL sumOf(INTERVAL a, INTERVAL b) {
  // Relative to the terms: 0.3 and -0.30000000000000004 leave about 5e-17, far below 6e-13, and so
  // give exactly 0.
  constexpr double ROUNDING = 1e-12;
  auto add = [](double x, double y) {
    const double sum = x + y;
    return std::fabs(sum) < ROUNDING * (std::fabs(x) + std::fabs(y)) ? 0 : sum;
  };
  const INTERVAL sum{add(a.low, b.low), add(a.high, b.high)};
  // Opposite infinities have no sum, so nothing is known about the result.
  return std::isnan(sum.low) || std::isnan(sum.high) ? INTERVAL{} : sum;
}
INTERVAL operator-(INTERVAL a) {
  return {-a.high, -a.low};
}

SLOPE operator+(SLOPE a, SLOPE b) {
  const INTERVAL sum = sumOf(a.range, b.range);
  // Slopes that never point in opposite directions cannot cancel out, so one steep term is enough
  // to make the sum steep.
  const bool agree = (a.range.low >= 0 && b.range.low >= 0) || (a.range.high <= 0 && b.range.high <= 0);
  return {sum, !sum.contains(0) || (agree && (a.steep || b.steep))};
}
SLOPE operator*(SLOPE slope, VALUE by) {
  // A factor keeps the product steep if it excludes 0 or is itself steep and so passes 0 at single
  // points only.
  return {slope.range * by.range, slope.steep && (by.slope.steep || !by.range.contains(0))};
}
// For factors that are 0 at single points at most.
SLOPE operator*(SLOPE slope, INTERVAL by) {
  return {slope.range * by, slope.steep};
}

// Most values of a long row are constants, whose slope stays 0.
VALUE operator+(VALUE a, VALUE b) {
  if (!a.varies() && !b.varies()) return {sumOf(a.range, b.range), {}};
  return {sumOf(a.range, b.range), a.slope + b.slope};
}
VALUE operator-(VALUE a) {
  return {-a.range, a.slope * -1};
}
VALUE operator*(VALUE a, VALUE b) {
  if (!a.varies() && !b.varies()) return {a.range * b.range, {}};
  // The product rule. For X * X with X from 1 to 2, each term gives 1 to 2 and the slope is 2 to
  // 4.
  return {a.range * b.range, a.slope * b + b.slope * a};
}

VALUE inverse(VALUE a) {
  const INTERVAL range = 1 / a.range;
  // The slope of 1 / a is that of a times -1 / a². For a from 2 to 4 the factor lies between -0.25
  // and -0.0625.
  return {range, a.slope * -(range * range)};
}

VALUE quotient(VALUE a, VALUE b) {
  const VALUE result = a * inverse(b);
  auto isLine = [](VALUE x) { return x.varies() && x.slope.range.low == x.slope.range.high; };
  if (!isLine(a) || !isLine(b)) return result;
  // Of two lines, such as a share X / ( X + 7): its slope has the same sign everywhere.
  auto first = [](VALUE line) { return line.slope.range.low > 0 ? line.range.low : line.range.high; };
  // For X / (X + 7) with X from 0 to 3, rise is 7 and fall is 0. The slope is 7 over the divisor's
  // square, from 7/100 to 7/49.
  const double rise = a.slope.range.low * first(b), fall = first(a) * b.slope.range.low;
  // The two lines are proportional, so the quotient is practically constant and must not be called
  // steep.
  if (std::fabs(rise - fall) <= 1e-10 * (std::fabs(rise) + std::fabs(fall))) return result;
  const INTERVAL inverted = 1 / b.range;
  return {result.range, {(rise - fall) * (inverted * inverted), true}};
}

// Functions of one argument that are smooth, or nearly so: where they are defined, and their slope between
// two points there.
struct CURVE {
  int opcode;
  INTERVAL domain;
  INTERVAL (*slope)(INTERVAL x);
};
#define SLOPES(...) [](INTERVAL x [[maybe_unused]]) { return INTERVAL{__VA_ARGS__}; }
// SC_EXP has to stay first, because power takes it as CURVES[0]. Each slope gives its low end
// first, so falling ones such as 1 / x use x.high for it. Those of SC_LOG10 are rounded outwards:
// 0.4 and 0.5 enclose the true factor of about 0.434.
const CURVE CURVES[] = {
    {SC_EXP, {}, SLOPES(std::exp(x.low), std::exp(x.high))},
    {SC_LN, {0, ENDLESS}, SLOPES(1 / x.high, 1 / x.low)},
    {SC_LOG10, {0, ENDLESS}, SLOPES(0.4 / x.high, 0.5 / x.low)},
    {SC_SQRT, {0, ENDLESS}, SLOPES(0.5 / std::sqrt(x.high), 0.5 / std::sqrt(x.low))},
    {SC_ABS, {}, SLOPES(x.low >= 0 ? 1.0 : -1.0, x.high <= 0 ? -1.0 : 1.0)},
    {SC_SIN, {}, SLOPES(-1, 1)},
    {SC_COS, {}, SLOPES(-1, 1)},
    {SC_ATAN, {}, SLOPES(0, 1)},
    {SC_ASIN, {-1, 1}, SLOPES(1, ENDLESS)},
    {SC_ACOS, {-1, 1}, SLOPES(-ENDLESS, -1)},
    {SC_SINH, {}, SLOPES(1, ENDLESS)},
    {SC_COSH, {}, SLOPES(std::sinh(x.low), std::sinh(x.high))},
    {SC_TANH, {}, SLOPES(0, 1)},
    {SC_ASINH, {}, SLOPES(0, 1)},
    {SC_ACOSH, {1, ENDLESS}, SLOPES(0, ENDLESS)},
    {SC_ATANH, {-1, 1}, SLOPES(1, ENDLESS)},
    {SC_PSN, {}, SLOPES(0, 0.4)},
    {SC_PSL, {}, SLOPES(-1, 0)},
    {SC_NORMSINV, {0, 1}, SLOPES(2.5, ENDLESS)},
};

VALUE follow(const CURVE& curve, VALUE a) {
  // Only the part of the argument inside the domain counts. If none is left, nothing is known
  // about the result.
  const INTERVAL x{std::max(a.range.low, curve.domain.low), std::min(a.range.high, curve.domain.high)};
  if (x.isEmpty()) return ANYTHING;
  const INTERVAL slope = curve.slope(x);
  const auto routine = FUNCTIONBYSCALAR(curve.opcode)->routine;
  // The values at the two ends bound the function only while it does not turn. A falling one has
  // them swapped, and one whose slope can have both signs gets an unlimited range.
  double low = routine(&x.low, 1), high = routine(&x.high, 1);
  if (slope.high <= 0) std::swap(low, high);
  INTERVAL range{std::isnan(low) ? -ENDLESS : low, std::isnan(high) ? ENDLESS : high};
  if (slope.low < 0 && slope.high > 0) range = {};
  return {range, a.slope * slope};
}

INTERVAL power(INTERVAL a, double exponent) {
  if (exponent == 0) return {1, 1};
  if (exponent != std::floor(exponent)) a.low = std::max(a.low, 0.0); // no other base has a power
  const double low = std::pow(a.low, exponent), high = std::pow(a.high, exponent);
  // An even power turns at 0: from -2 to 3 the ends give 4 and 9, but the range of the square is 0
  // to 9.
  const bool turns = a.low < 0 && a.high > 0 && std::fmod(exponent, 2) == 0;
  return {turns ? 0 : std::min(low, high), std::max(low, high)};
}

VALUE power(VALUE a, VALUE b) {
  // A positive constant base with a varying exponent is rewritten, 2 ^ X as exp(X * ln 2). Any
  // other varying exponent is given up.
  if (!b.isNumber())
    return a.isNumber() && a.range.low > 0
               ? follow(CURVES[0], b * VALUE{{std::log(a.range.low), std::log(a.range.low)}, {}})
               : ANYTHING;
  const double exponent = b.range.low;
  if (exponent < 0) return inverse(power(a, -b));
  // For exponent 2 and a from 1 to 3, the range is 1 to 9 and the slope factor is 2 times 1 to 3,
  // so 2 to 6.
  return {power(a.range, exponent), a.slope * (exponent * power(a.range, exponent - 1))};
}

VALUE greatest(VALUE a, VALUE b) {
  // Either argument may be the greater one at some point, so the slope covers both, and it is
  // steep only if both are.
  return {{std::max(a.range.low, b.range.low), std::max(a.range.high, b.range.high)},
          {{std::min(a.slope.range.low, b.slope.range.low), std::max(a.slope.range.high, b.slope.range.high)},
           a.slope.steep && b.slope.steep}};
}

// A function of values: the stack's last ones, from `a` on.
VALUE compute(int opcode, const VALUE* a, int count) {
  switch (opcode) {
  case SC_PLUS: return a[0] + a[1];
  case SC_MINUS: return a[0] + -a[1];
  case SC_NEGATE: return -a[0];
  case SC_MULTIPLY: return a[0] * a[1];
  case SC_DIVIDE: return quotient(a[0], a[1]);
  }
  const NUMERICFUNCTION* function = FUNCTIONBYSCALAR(opcode);
  // With constant arguments the result is constant too. If one is unknown or the function has no
  // value there, UNKNOWN still keeps the slope at 0, where ANYTHING would spoil the row's answer.
  if (std::none_of(a, a + count, [](const VALUE& value) { return value.varies(); })) {
    std::vector<double> arguments;
    for (int i = 0; i < count && a[i].isNumber(); ++i) arguments.push_back(a[i].range.low);
    if (!function || int(arguments.size()) < count) return UNKNOWN;
    const double value = function->routine(arguments.data(), count);
    return std::isnan(value) ? UNKNOWN : VALUE{{value, value}, {}};
  }
  switch (opcode) {
  case SC_SQR: return power(a[0], {{2, 2}, {}});
  case SC_POWER: return power(a[0], a[1]);
  // A condition that is not a known number may switch branches within the range, and the jump has
  // no bounded slope.
  case SC_IF: return !a[0].isNumber() ? ANYTHING : a[0].range.low != 0 ? a[1] : a[2];
  case SC_MAX: return std::accumulate(a + 1, a + count, a[0], greatest);
  case SC_MIN:
    // The minimum is the negated maximum of the negated values.
    return -std::accumulate(a + 1, a + count, -a[0], [](VALUE x, VALUE y) { return greatest(x, -y); });
  }
  auto curve = std::ranges::find(CURVES, opcode, &CURVE::opcode);
  return curve == std::end(CURVES) ? ANYTHING : follow(*curve, a[0]);
}
} // namespace

SLOPE SYMXEC(ENGINESTATE& state, int row, BOUNDS bounds) {
  SCALARLISTS lists;
  // A row that cannot be loaded gets the slope about which nothing is known.
  if (ROWSCALARISER(state).LOADROWFRAME_P(row, lists) != 0) return ANYTHING.slope;
  std::vector<VALUE> stack;
  for (std::size_t i = 0; i < lists.words.size(); ++i) {
    const int opcode = lists.words[i], operand = HASOPERAND(opcode) ? lists.words[++i] : 0;
    switch (opcode) {
    case SC_MARK: break;
    case SC_PUSHNUM: stack.push_back({{lists.numbers[operand], lists.numbers[operand]}, {}}); break;
    case SC_PUSHVAR:
    // The variable itself: its range is the bounds and its slope is exactly 1.
    case SC_PUSHRNDV: stack.push_back({{bounds.lower, bounds.upper}, {{1, 1}, true}}); break;
    default: {
      const NUMERICFUNCTION* function = FUNCTIONBYSCALAR(opcode);
      // A function with a fixed number of arguments takes that many. For others the operand gives
      // the count.
      const std::size_t count = function && function->arguments >= 0 ? function->arguments : operand;
      if (count > stack.size()) return ANYTHING.slope;
      // Computed before the stack shrinks, because the arguments are read in place.
      const VALUE result = compute(opcode, stack.data() + stack.size() - count, int(count));
      stack.resize(stack.size() - count);
      stack.push_back(result);
    }
    }
  }
  // A complete expression leaves exactly one value.
  return stack.size() == 1 ? stack[0].slope : ANYTHING.slope;
}
