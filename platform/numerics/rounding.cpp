#include "platform/numerics/rounding.h"
#include <algorithm>
#include <cmath>

namespace {

// How far short of a whole number x may fall and still count as it: never so far that a whole number would.
double TOLERANCE(double x) {
  double size = std::fabs(x);
  return std::min(
      0.1, 1.1 * std::pow(10.0, (size <= 2.220446049250313e-16 ? 0 : std::trunc(std::log10(size))) - 14));
}

int PLACES(double digits) {
  return int(std::clamp(COUNTED(digits), -14.0, 14.0));
}

// Cuts |x| to the places kept and raises the last of them when raise(rest, half a unit, noise) says so. With
// decimals kept, the whole part stays out of it, so that its digits take no precision from the fraction;
// noise is what the binary form of x may have added to it.
template <typename RAISE>
double ROUNDBY(double x, double digits, RAISE raise) {
  int places = PLACES(digits);
  double magnitude = std::fabs(x), whole = std::floor(magnitude), scale = std::pow(10.0, std::abs(places));
  double noise = std::max(1e-15, 4e-16 * magnitude), rounded;
  if (places < 0) {
    double units = TOLINT(magnitude / scale);
    if (raise(magnitude - units * scale, scale / 2, noise)) ++units;
    rounded = units * scale;
  } else {
    double part = magnitude - whole, units = TOLINT(part * scale);
    if (raise(part - units / scale, 0.5 / scale, noise)) ++units;
    // One division gives the number nearest to the decimal one; a sum may miss it by a bit.
    double all = whole * scale + units;
    rounded = all < 9e15 ? all / scale : whole + units / scale;
  }
  return x == 0 ? 0 : std::copysign(rounded, x);
}

} // namespace

double TOLINT(double x) {
  double whole = std::trunc(x), next = whole + std::copysign(1.0, x);
  return std::fabs(next - x) < TOLERANCE(x) ? next : whole + 0.0; // + 0.0: no negative zero
}

double TOLFLOOR(double x) {
  double nearest = std::round(x);
  return (std::fabs(nearest - x) < TOLERANCE(x) ? nearest : std::floor(x)) + 0.0;
}

double COUNTED(double x) {
  constexpr double TOLERANCE = 1e-6;
  double nearest = std::round(x);
  return std::fabs(x - nearest) <= TOLERANCE ? nearest + 0.0 : x;
}

double ROUNDDIGITS(double x, double digits) {
  return ROUNDBY(x, digits, [](double rest, double half, double noise) { return rest > half - noise; });
}

double ROUNDUPDIGITS(double x, double digits) {
  return ROUNDBY(x, digits, [](double rest, double, double noise) { return rest > noise; });
}

double ROUNDDOWNDIGITS(double x, double digits) {
  return ROUNDBY(x, digits, [](double rest, double half, double noise) {
    return rest > 2 * half - std::min(noise, half);
  });
}
