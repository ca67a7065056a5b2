#include "platform/persa/lists/derivatives.h"

#include "platform/numerics/distributions.h"
#include "platform/numerics/functions.h"
#include "platform/numerics/probability.h"
#include "platform/numerics/scalar_opcodes.h"

#include <algorithm>
#include <cmath>

namespace persa {

namespace {

// First and second derivative of a function of one number.
struct SLOPE {
  double first, second;
};

// Elementary functions; false for all others.
[[nodiscard]] bool deriveUnary(int opcode, double a, double v, SLOPE& d) {
  constexpr double LN10 = 2.302585092994046;
  switch (opcode) {
  case SC_NEGATE: d = {-1, 0}; return true;
  case SC_SQR: d = {2 * a, 2}; return true;
  case SC_ABS: d = {double((a > 0) - (a < 0)), 0}; return true;
  case SC_SQRT: d = {0.5 / v, -0.25 / (v * a)}; return true;
  case SC_LN: d = {1 / a, -1 / (a * a)}; return true;
  case SC_LOG10: d = {1 / (a * LN10), -1 / (a * a * LN10)}; return true;
  case SC_EXP: d = {v, v}; return true;
  case SC_SIN: d = {std::cos(a), -v}; return true;
  case SC_COS: d = {-std::sin(a), -v}; return true;
  case SC_TAN: d = {1 + v * v, 2 * v * (1 + v * v)}; return true;
  case SC_ATAN: d = {1 / (1 + a * a), -2 * a / ((1 + a * a) * (1 + a * a))}; return true;
  case SC_ASIN:
  case SC_ACOS: {
    double s = 1 - a * a, sign = opcode == SC_ASIN ? 1 : -1;
    d = {sign / std::sqrt(s), sign * a / (s * std::sqrt(s))};
    return true;
  }
  case SC_SINH: d = {std::cosh(a), v}; return true;
  case SC_COSH: d = {std::sinh(a), v}; return true;
  case SC_TANH: d = {1 - v * v, -2 * v * (1 - v * v)}; return true;
  case SC_ASINH: d = {1 / std::sqrt(a * a + 1), -a / std::pow(a * a + 1, 1.5)}; return true;
  case SC_ACOSH: d = {1 / std::sqrt(a * a - 1), -a / std::pow(a * a - 1, 1.5)}; return true;
  case SC_ATANH: d = {1 / (1 - a * a), 2 * a / ((1 - a * a) * (1 - a * a))}; return true;
  case SC_PSN: d = {NORMSDENSITY(a), -a * NORMSDENSITY(a)}; return true;
  case SC_PSL: d = {PSNEVAL(a) - 1, NORMSDENSITY(a)}; return true;
  case SC_NORMSDENS: d = {-a * v, (a * a - 1) * v}; return true;
  case SC_NORMSINV: {
    double density = NORMSDENSITY(v);
    d = {1 / density, v / (density * density)};
    return true;
  }
  }
  return false;
}

// The same for two numbers: d[0] d[1], and h[0] for aa, h[1] for ab, h[2] for bb. Those by a constant may be
// left at 0.
[[nodiscard]] bool deriveBinary(int opcode, double a, double b, const char* variable, double v, double* d,
                                double* h) {
  auto set = [&](double da, double db, double aa = 0, double ab = 0, double bb = 0) {
    d[0] = da, d[1] = db;
    h[0] = aa, h[1] = ab, h[2] = bb;
    return true;
  };
  switch (opcode) {
  case SC_MULTIPLY: return set(b, a, 0, 1, 0);
  case SC_DIVIDE: return set(1 / b, -v / b, 0, -1 / (b * b), 2 * v / (b * b));
  case SC_POWER: {
    auto power = [&](double exponent) {
      return exponent == 0 ? 1 : exponent == 1 ? a : std::pow(a, exponent);
    };
    double da = b == 0 ? 0 : b * power(b - 1), aa = b == 0 || b == 1 ? 0 : b * (b - 1) * power(b - 2);
    if (a <= 0 || !variable[1]) return set(da, 0, aa); // the exponent has to stay what it is
    double log = std::log(a);
    return set(da, v * log, aa, std::pow(a, b - 1) * (1 + b * log), v * log * log);
  }
  case SC_ATAN2: {
    double r = a * a + b * b;
    return set(b / r, -a / r, -2 * a * b / (r * r), (a * a - b * b) / (r * r), 2 * a * b / (r * r));
  }
  case SC_LOGB: {
    double log = std::log(b);
    return set(1 / (a * log), -v / (b * log), -1 / (a * a * log), -1 / (a * b * log * log),
               v * (1 + 2 / log) / (b * b * log));
  }
  case SC_MOD: return set(1, -std::trunc(a / b));
  case SC_WRAP: return set(1, std::round((v - a) / b));
  }
  return false;
}

bool isDiscrete(int distribution) {
  return distribution < DIST_BETA || distribution == DIST_BETABINOMIAL;
}

// Whether an argument counts things. Between whole numbers such functions run straight, or jump at them: the
// slope over a whole unit is what a search can follow.
bool isCount(const NUMERICFUNCTION& function, int argument) {
  switch (function.scalar) {
  case SC_PEL:
  case SC_PEB:
  case SC_PPS:
  case SC_PPL: return argument == 1;
  case SC_EP_PBN:
  case SC_PFS: return argument >= 1;
  case SC_PHG: return true;
  }
  if (!function.distribution || !isDiscrete(function.distribution)) return false;
  if (argument == function.arguments - 1) return function.kind != DIST_INVERSE;
  return function.distribution == DIST_HYPERGEOMETRIC ||
         (argument == 0 &&
          (function.distribution == DIST_BINOMIAL || function.distribution == DIST_BETABINOMIAL));
}

// A function without formulas: by differences, but for the point of a distribution, whose slope is its
// density.
class DIFFERENCES {
public:
  DIFFERENCES(const NUMERICFUNCTION& function, double* argument, int count)
      : function(function), count(count), a(argument) {}

  double first(int i) {
    if (function.distribution && i == count - 1 && !isDiscrete(function.distribution)) {
      double x = a[i];
      if (function.kind == DIST_CUMULATIVE) return DISTRIBUTION(function.distribution, DIST_DENSITY, a, x);
      if (function.kind == DIST_INVERSE)
        return 1 / DISTRIBUTION(function.distribution, DIST_DENSITY, a, function.search(a, count));
    }
    return difference(i, 6e-6, [&] { return function.search(a, count); });
  }

  double second(int i, int j) {
    return difference(j, 1e-4, [&] { return first(i); });
  }

private:
  // Of one side only where the other has no value. What can't be below 0, as a rate, may be some billionths,
  // and the steps are of its own size.
  template <class VALUE>
  double difference(int i, double step, VALUE value) {
    const double middle = a[i];
    auto valueAt = [&](double x) {
      a[i] = x;
      const double found = value();
      a[i] = middle;
      return found;
    };
    const bool isPlace = HASPLACE(function.distribution) && function.kind != DIST_INVERSE && i != 1;
    double distance = isCount(function, i) ? 0.5
                      : isPlace            ? step * a[1]
                                           : step * std::max(1.0, std::abs(middle));
    if (middle > 0 && middle < 1 && !isCount(function, i) && std::isnan(valueAt(-distance)))
      distance = step * middle;
    double low = middle - distance, high = middle + distance;
    double above = valueAt(high), below = valueAt(low);
    if (std::isnan(above)) above = value(), high = middle;
    if (std::isnan(below)) below = value(), low = middle;
    return high > low ? (above - below) / (high - low) : 0;
  }

  const NUMERICFUNCTION& function;
  int count;
  double* const a;
};

} // namespace

void derive(int opcode, double* argument, int count, const char* variable, double value, double* first,
            double* second) {
  // What most lists consist of.
  if (opcode == SC_PLUS || opcode == SC_MINUS) {
    first[0] = 1;
    first[1] = opcode == SC_PLUS ? 1 : -1;
    if (second) std::fill_n(second, 3, 0.0);
    return;
  }
  if (opcode == SC_MULTIPLY && std::isfinite(value)) {
    first[0] = argument[1];
    first[1] = argument[0];
    if (second) second[0] = second[2] = 0, second[1] = 1;
    return;
  }
  constexpr double VERTICAL = 1e8;
  SLOPE slope;
  double triangle[3];
  if (count == 1 && deriveUnary(opcode, argument[0], value, slope)) {
    first[0] = slope.first;
    if (second) second[0] = slope.second;
  } else if (count == 2 && deriveBinary(opcode, argument[0], argument[1], variable, value, first, triangle)) {
    if (second) std::copy_n(triangle, 3, second);
  } else if (HASTRAIT(opcode, STEPS)) {
    std::fill_n(first, count, 0.0);
    if (second) std::fill_n(second, count * (count + 1) / 2, 0.0);
  } else {
    DIFFERENCES differences(*FUNCTIONBYSCALAR(opcode), argument, count);
    for (int i = 0, place = 0; i < count; ++i) {
      first[i] = variable[i] ? differences.first(i) : 0;
      if (second)
        for (int j = 0; j <= i; ++j, ++place)
          second[place] = variable[i] && variable[j] ? differences.second(i, j) : 0;
    }
  }
  // A search can follow a steep slope, as that of a root next to 0, but none that goes straight up.
  bool isVertical = false;
  for (int i = 0; i < count; ++i)
    if (std::isinf(first[i])) {
      first[i] = std::copysign(VERTICAL, first[i]);
      isVertical = true;
    }
  for (int i = 0; second && i < count * (count + 1) / 2; ++i)
    if (isVertical || std::isinf(second[i])) second[i] = 0;
}

} // namespace persa
