#include "platform/persa/global/curve.h"

#include <algorithm>
#include <numbers>

namespace persa {

namespace {

using std::numbers::pi;

// Rounding errors of a function's value, relative to the numbers that went into it.
constexpr double ROUNDING = 1e-14;

// The plain functions of t = scale * x + shift.
struct PLAIN {
  CURVEKIND kind;
  double exponent;

  bool isWhole() const { return exponent == std::round(exponent); }
  bool isEven() const { return isWhole() && std::fmod(exponent, 2) == 0; }
  bool hasPole() const { return kind == CURVE_POWER && exponent < 0; }
  bool hasOddPole() const { return hasPole() && isWhole() && !isEven(); }
  // Between whole multiples of pi the sine doesn't change its bend.
  static double arc(double t) { return std::floor(t / pi); }

  double value(double t) const {
    switch (kind) {
    case CURVE_POWER: return exponent == 2 ? t * t : exponent == -1 ? 1 / t : std::pow(t, exponent);
    case CURVE_EXP: return std::exp(t);
    case CURVE_LN: return std::log(t);
    case CURVE_SIN: return std::sin(t);
    case CURVE_ATAN: return std::atan(t);
    case CURVE_TANH: return std::tanh(t);
    case CURVE_ABS: return std::abs(t);
    case CURVE_XLNX: return t == 0 ? 0 : t * std::log(t);
    case CURVE_NORMAL: return std::erfc(-t / std::numbers::sqrt2) / 2;
    case CURVE_LOSS:
      return std::isfinite(t) ? density(t) - t * std::erfc(t / std::numbers::sqrt2) / 2 : std::max(0.0, -t);
    }
    return 0;
  }

  static double density(double t) { return std::exp(-t * t / 2) / std::sqrt(2 * pi); }

  // By how much a search's values may differ.
  double error() const { return kind == CURVE_NORMAL || kind == CURVE_LOSS ? 1e-6 : 0; }

  double slope(double t) const {
    switch (kind) {
    case CURVE_POWER: return exponent == 2 ? 2 * t : exponent * std::pow(t, exponent - 1);
    case CURVE_EXP: return std::exp(t);
    case CURVE_LN: return 1 / t;
    case CURVE_SIN: return std::cos(t);
    case CURVE_ATAN: return 1 / (1 + t * t);
    case CURVE_TANH: {
      const double tanh = std::tanh(t);
      return 1 - tanh * tanh;
    }
    case CURVE_ABS: return t < 0 ? -1 : 1;
    case CURVE_XLNX: return std::log(t) + 1;
    case CURVE_NORMAL: return density(t);
    case CURVE_LOSS: return -std::erfc(t / std::numbers::sqrt2) / 2;
    }
    return 0;
  }

  // Where a function that bends both ways has the slope, on the same side of a change as t.
  double placeOf(double s, double t) const {
    double place = 0; // its distance from 0
    if (kind == CURVE_SIN)
      return pi * arc(t) + std::acos(std::clamp(std::fmod(arc(t), 2) == 0 ? s : -s, -1.0, 1.0));
    if (kind == CURVE_POWER) place = std::pow(std::max(0.0, s / exponent), 1 / (exponent - 1));
    if (kind == CURVE_ATAN) place = std::sqrt(std::max(0.0, 1 / s - 1));
    if (kind == CURVE_TANH) place = std::atanh(std::sqrt(std::max(0.0, 1 - s)));
    if (kind == CURVE_NORMAL) place = std::sqrt(std::max(0.0, -2 * std::log(s * std::sqrt(2 * pi))));
    return t < 0 ? -place : place;
  }

  INTERVAL domain() const {
    const bool needsSign = kind == CURVE_LN || kind == CURVE_XLNX || (kind == CURVE_POWER && !isWhole());
    return {needsSign ? 0 : -ENDLESS, ENDLESS};
  }

  int bend(INTERVAL t) const {
    const int side = t.sign();
    switch (kind) {
    case CURVE_POWER:
      if (!isWhole()) return exponent > 0 && exponent < 1 ? -1 : 1;
      if (isEven()) return exponent > 0 ? 1 : std::abs(side);
      return side;
    case CURVE_EXP:
    case CURVE_ABS:
    case CURVE_XLNX:
    case CURVE_LOSS: return 1;
    case CURVE_LN: return -1;
    case CURVE_ATAN:
    case CURVE_TANH:
    case CURVE_NORMAL: return -side;
    case CURVE_SIN:
      if (!(t.width() <= pi) || (arc(t.low) != arc(t.high) && t.high > (arc(t.low) + 1) * pi)) return 0;
      return std::fmod(arc(t.low), 2) == 0 ? -1 : 1;
    }
    return 0;
  }

  // The next point behind t where the function turns from rising to falling or back, or has a pole.
  double turnAfter(double t) const {
    const bool turns = kind == CURVE_ABS || hasPole() || (kind == CURVE_POWER && isEven());
    double turn = kind == CURVE_XLNX ? 1 / std::numbers::e : turns ? 0 : ENDLESS;
    if (kind == CURVE_SIN) {
      turn = pi * (std::floor(t / pi + 0.5) + 0.5);
      if (turn <= t) turn += pi; // it was the one at t, but for rounding
    }
    return turn > t ? turn : ENDLESS;
  }

  // Over an interval within the domain.
  INTERVAL range(INTERVAL t) const {
    constexpr double LARGE = 1e30;
    INTERVAL all = values(t);
    // Where numbers end, bounds still have to be some.
    if (kind == CURVE_EXP) all.low = std::min(all.low, LARGE);
    return all;
  }

  INTERVAL values(INTERVAL t) const {
    constexpr double FAR = 1e6; // beyond, the digits of a turn are lost
    if (kind == CURVE_SIN && t.width() != 0 && !(t.width() < 2 * pi && t.low > -FAR && t.high < FAR))
      return {-1, 1};
    if (hasPole() && t.low == 0 && t.high == 0) return {ENDLESS, -ENDLESS}; // no value
    if (hasOddPole() && t.low < 0 && t.high >= 0) return {-ENDLESS, t.high > 0 ? ENDLESS : value(t.low)};
    const double a = value(t.low), b = value(t.high);
    INTERVAL all{std::min(a, b), std::max(a, b)};
    for (double turn = turnAfter(t.low); turn < t.high; turn = turnAfter(turn)) {
      const double end = kind == CURVE_SIN ? std::round(value(turn)) : value(turn);
      all = {std::min(all.low, end), std::max(all.high, end)};
    }
    return all;
  }

  int direction(INTERVAL t) const {
    if (turnAfter(t.low) < t.high) return 0;
    return hasOddPole() || value(t.low) > value(t.high) ? -1 : 1;
  }

  // Leaves out what lies between an end and the first of the values.
  INTERVAL whereIn(INTERVAL wanted, INTERVAL t) const {
    constexpr int STEPS = 48; // to all digits that count
    auto hasNone = [&](double a, double b) {
      const INTERVAL all = values({std::min(a, b), std::max(a, b)});
      return all.isEmpty() || all.low > wanted.high || all.high < wanted.low;
    };
    if (hasNone(t.low, t.high)) return {1, 0};
    if (hasOddPole() && wanted.low > 0) t.low = std::max(t.low, 0.0);
    if (hasOddPole() && wanted.high < 0) t.high = std::min(t.high, 0.0);
    auto first = [&](double end, double other) {
      if (!hasNone(end, end)) return end;
      double without = end;
      for (int i = 0; i < STEPS; ++i) {
        const double middle = halfway(without, other);
        (hasNone(end, middle) ? without : other) = middle;
      }
      return without;
    };
    return {first(t.low, t.high), first(t.high, t.low)};
  }
};

// The least value of side * (f( t) - s t) over t, and where it is.
struct VALLEY {
  double at, value;
};

VALLEY valley(const PLAIN& f, INTERVAL t, int side, double s) {
  VALLEY least{t.low, ENDLESS};
  auto test = [&](double x) {
    const double value = side * (f.value(x) - s * x);
    if (value < least.value) least = {x, value};
  };
  test(t.low);
  test(t.high);
  // Between its ends a stretch has a valley only where side * f is convex.
  INTERVAL stretch{t.low, t.low};
  for (double arc = PLAIN::arc(t.low); stretch.high < t.high; ++arc) {
    stretch.low = stretch.high;
    const double end = f.kind == CURVE_SIN ? (arc + 1) * pi : stretch.low < 0 ? 0 : ENDLESS;
    stretch.high = std::clamp(end, stretch.low, t.high);
    const double middle = (stretch.low + stretch.high) / 2;
    if (side * f.bend({middle, middle}) <= 0) continue;
    auto falls = [&](double x) { return side * (f.slope(x) - s) < 0; };
    if (!falls(stretch.low) || falls(stretch.high)) continue;
    test(std::clamp(f.placeOf(s, middle), stretch.low, stretch.high));
  }
  return least;
}

// The tangent at a point, of a function that bends away from it.
[[nodiscard]] bool tangent(const PLAIN& f, INTERVAL t, double at, int side, STRAIGHT& found) {
  const double inside = 1e-3 * std::min(1.0, t.width());
  for (double point : {at, std::min(t.low + inside, t.high), std::max(t.high - inside, t.low)}) {
    const double value = f.value(point), slope = f.slope(point);
    if (!std::isfinite(value) || !std::isfinite(slope)) continue;
    found = {slope, value - slope * point - side * ROUNDING * (std::abs(value) + std::abs(slope * point))};
    return true;
  }
  return false;
}

[[nodiscard]] bool level(const PLAIN& f, INTERVAL t, int side, STRAIGHT& found) {
  const INTERVAL range = f.range(t);
  const double value = side > 0 ? range.low : range.high;
  found = {0, value - side * ROUNDING * std::abs(value)};
  return std::isfinite(value);
}

// The line through both ends, of a function that bends towards it.
[[nodiscard]] bool secant(const PLAIN& f, INTERVAL t, int side, STRAIGHT& found) {
  const double a = f.value(t.low), b = f.value(t.high), slope = (b - a) / t.width();
  if (!std::isfinite(slope) || !std::isfinite(t.width())) return level(f, t, side, found);
  const double first = a - slope * t.low, last = b - slope * t.high;
  const double size =
      std::abs(a) + std::abs(b) + std::abs(slope) * std::max(std::abs(t.low), std::abs(t.high));
  found = {slope, (side > 0 ? std::min(first, last) : std::max(first, last)) - side * ROUNDING * size};
  return true;
}

// Any slope gives a line. The steeper it is, the farther to the right the function touches it: looks for the
// one that is touched where the point is, or on both sides of it.
[[nodiscard]] bool envelope(const PLAIN& f, INTERVAL t, double at, int side, STRAIGHT& found) {
  constexpr int STEPS = 50;
  constexpr double TURNS = 4 * pi;
  if (f.hasPole() || !std::isfinite(t.width()) || (f.kind == CURVE_SIN && t.width() > TURNS))
    return level(f, t, side, found);
  double low = f.kind == CURVE_SIN ? -1 : 0, high = 1;
  if (f.kind == CURVE_POWER) high = std::max(f.slope(t.low), f.slope(t.high));
  if (!std::isfinite(high)) return false;
  if (side < 0) std::swap(low, high);
  double best = -ENDLESS;
  auto isLeft = [&](double s) {
    const VALLEY v = valley(f, t, side, s);
    const double height = v.value + side * s * at;
    if (height > best) {
      best = height;
      const double size = std::abs(v.value) + std::abs(s) * std::max(std::abs(t.low), std::abs(t.high));
      found = {s, side * (v.value - 10 * ROUNDING * size)};
    }
    return v.at < at;
  };
  isLeft(low);
  isLeft(high);
  for (int i = 0; i < STEPS && low != high; ++i) {
    const double middle = (low + high) / 2;
    (isLeft(middle) ? low : high) = middle;
  }
  return std::isfinite(best);
}

} // namespace

double CURVE::value(double x) const {
  return PLAIN{kind, exponent}.value(scale * x + shift);
}

double CURVE::slope(double x) const {
  return scale * PLAIN{kind, exponent}.slope(scale * x + shift);
}

// The interval of t for one of x, as far as the function has values there; and the way back.
static INTERVAL inner(const CURVE& curve, INTERVAL x) {
  const double a = curve.scale * x.low + curve.shift, b = curve.scale * x.high + curve.shift;
  const double least = PLAIN{curve.kind, curve.exponent}.domain().low;
  return {std::max(std::min(a, b), least), std::max({a, b, least})};
}
static INTERVAL outer(const CURVE& curve, INTERVAL t) {
  if (curve.scale == 1 && curve.shift == 0) return t;
  auto back = [&](double end, int side) {
    const double x = (end - curve.shift) / curve.scale;
    return x + side * ROUNDING * std::abs(curve.shift / curve.scale);
  };
  return curve.scale > 0 ? INTERVAL{back(t.low, -1), back(t.high, 1)}
                         : INTERVAL{back(t.high, -1), back(t.low, 1)};
}

INTERVAL CURVE::domain() const {
  return outer(*this, PLAIN{kind, exponent}.domain());
}

INTERVAL CURVE::range(INTERVAL x) const {
  const PLAIN f{kind, exponent};
  const INTERVAL range = f.range(inner(*this, x));
  return {range.low - f.error(), range.high + f.error()};
}

INTERVAL CURVE::whereIn(INTERVAL values, INTERVAL x) const {
  const PLAIN f{kind, exponent};
  if (f.error() > 0) return x;
  auto roomy = [](INTERVAL range) { return widened(range, ROUNDING); };
  const INTERVAL t = roomy(inner(*this, x)), found = roomy(f.whereIn(roomy(values), t));
  if (found.isEmpty()) return {1, 0};
  const INTERVAL back = outer(*this, found);
  return {std::max(x.low, back.low), std::min(x.high, back.high)};
}

bool CURVE::isBlurred(INTERVAL x) const {
  const PLAIN f{kind, exponent};
  return f.error() > 0 && f.range(inner(*this, x)).width() <= f.error();
}

int CURVE::bend(INTERVAL x) const {
  const PLAIN f{kind, exponent};
  return f.bend(inner(*this, x));
}

int CURVE::direction(INTERVAL x) const {
  const PLAIN f{kind, exponent};
  return (scale > 0 ? 1 : -1) * f.direction(inner(*this, x));
}

bool CURVE::line(INTERVAL x, double at, int side, bool isWhole, STRAIGHT& found) const {
  const PLAIN f{kind, exponent};
  const INTERVAL t = inner(*this, x);
  const double point = std::clamp(scale * at + shift, t.low, t.high);
  const int bend = side * f.bend(t);
  // Between whole numbers nothing counts: the line may cut off the bend.
  const double next = std::floor(std::min(at, x.high - 1));
  const INTERVAL step = inner(*this, {next, next + 1});
  const bool hasStep = isWhole && next >= x.low && step.low < step.high &&
                       std::isfinite(f.value(step.low) + f.value(step.high));
  const bool exists = bend == 0             ? envelope(f, t, point, side, found)
                      : bend < 0 || hasStep ? secant(f, bend < 0 ? t : step, side, found)
                                            : tangent(f, t, point, side, found);
  if (!exists) return false;
  found.constant -= side * f.error();
  found.constant += found.slope * shift;
  found.slope *= scale;
  return std::isfinite(found.constant);
}

} // namespace persa
