/*
 * Tests what curves claim over an interval: the range of values, straight lines below and above,
 * the part where given values occur, bend and direction. Random intervals are sampled and the
 * claims compared with the function at each sample point. The other tests hold ranges against
 * PSNEVAL and PSLEVAL, and check lines over intervals where the function bends both ways. A claim
 * may be loose but not wrong, so the sampled checks are one-sided and tightness is checked apart.
 */
#include "platform/numerics/probability.h"
#include "platform/persa/global/curve.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

using namespace persa;

// Whatever a curve says of an interval holds at every point of it.
TEST(Curve, RangesAndLinesHoldEverywhere) {
  // The fixed seed makes a failing trial come back in the next run.
  std::mt19937 random(7);
  auto between = [&](double low, double high) { return std::uniform_real_distribution(low, high)(random); };
  const CURVE curves[] = {{CURVE_POWER, 2},  {CURVE_POWER, 3},  {CURVE_POWER, 4},   {CURVE_POWER, 0.5},
                          {CURVE_POWER, -1}, {CURVE_POWER, -2}, {CURVE_POWER, 1.7}, {CURVE_POWER, -0.3},
                          {CURVE_POWER, 5},  {CURVE_POWER, -3}, {CURVE_EXP},        {CURVE_LN},
                          {CURVE_SIN},       {CURVE_ATAN},      {CURVE_TANH},       {CURVE_ABS},
                          {CURVE_XLNX},      {CURVE_NORMAL},    {CURVE_LOSS}};
  for (int trial = 0; trial < 60000; ++trial) {
    // There are 19 curves, which shares no factor with the 3, 4 and 50 used below, so each curve
    // meets each variant.
    CURVE f = curves[trial % std::size(curves)];
    if (trial % 3 == 0) f.scale = between(-3, 3), f.shift = between(-2, 2);
    const double size = std::pow(10, between(-2, 2));
    INTERVAL x{between(-size, size), 0};
    x.high = x.low + between(0, 2 * size);
    const INTERVAL domain = f.domain();
    // An interval wholly outside the domain shrinks to the border point nearest to it.
    x = {std::clamp(x.low, domain.low, domain.high), std::clamp(x.high, domain.low, domain.high)};
    if (trial % 50 == 0) x.high = x.low;
    const bool isWhole = trial % 4 == 1; // then only whole numbers count
    // Between 0.2 and 0.7 there is no whole number: the ceiling is 1 and the floor 0. The max
    // keeps the ends in order and leaves the single point 1.
    if (isWhole) x = {std::ceil(x.low), std::max(std::ceil(x.low), std::floor(x.high))};
    const double drawn = between(x.low, x.high), at = isWhole ? std::round(drawn) : drawn;
    const INTERVAL range = f.range(x);
    const double a = f.value(between(x.low, x.high)), b = f.value(between(x.low, x.high));
    // Two sampled values span a band. whereIn has to cover each point of x whose value falls into
    // it, which the loop below checks.
    const INTERVAL values{std::min(a, b), std::max(a, b)}, where = f.whereIn(values, x);
    STRAIGHT below, above;
    const bool hasBelow = f.line(x, at, 1, isWhole, below), hasAbove = f.line(x, at, -1, isWhole, above);
    const int bend = f.bend(x), direction = f.direction(x);
    SCOPED_TRACE(testing::Message() << int(f.kind) << " ^" << f.exponent << " of " << f.scale << " x + "
                                    << f.shift << " over " << x.low << " " << x.high);
    // Comparisons with NAN are false, so the first point passes the check of direction without a
    // predecessor.
    double last = NAN;
    for (int i = 0; i <= 100; ++i) {
      // The last point is x.high itself, as the sum could round to slightly beyond it.
      const double place = i == 100 ? x.high : x.low + i * x.width() / 100;
      const double t = isWhole ? std::round(place) : place, value = f.value(t);
      if (!std::isfinite(value)) continue;
      const double margin = 1e-12 * std::max(1.0, std::abs(value));
      ASSERT_GE(value, range.low - margin);
      ASSERT_LE(value, range.high + margin);
      ASSERT_TRUE(!hasBelow || below.slope * t + below.constant <= value + margin);
      ASSERT_TRUE(!hasAbove || above.slope * t + above.constant >= value - margin);
      if (values.contains(value)) {
        ASSERT_GE(t, where.low - 1e-9 * std::max(1.0, std::abs(t)));
        ASSERT_LE(t, where.high + 1e-9 * std::max(1.0, std::abs(t)));
      }
      ASSERT_FALSE(direction * (value - last) < -margin);
      last = value;
    }
    // The line touches where the function bends away from it, and meets both ends where it bends towards it.
    const double meets = bend == 1 ? at : x.low, value = f.value(meets);
    // A line that touches may miss by a thousandth of the range, one through the ends only by
    // about a millionth. Without a finite range there are no two ends to join.
    if (hasBelow && bend != 0 && std::isfinite(value) && std::isfinite(range.width())) {
      EXPECT_NEAR(below.slope * meets + below.constant, value,
                  1e-3 * (bend == 1) * (1 + range.width()) + 1e-6 * (1 + range.width()) +
                      1e-9 * std::abs(value));
    }
  }
}

// Searches use approximations of these: all that is said about the curves must hold for them, too.
TEST(Curve, LeavesRoomForApproximations) {
  for (double x = -9; x < 9; x += 0.01)
    for (auto [kind, approximate] : {std::pair{CURVE_NORMAL, &PSNEVAL}, {CURVE_LOSS, &PSLEVAL}}) {
      // The range of a single point must be wide enough to take in the error of the approximation.
      const INTERVAL point = CURVE{kind}.range({x, x});
      ASSERT_TRUE(point.contains(approximate(x))) << kind << " at " << x;
    }
}

// Where a function bends both ways, the line is one of its envelope.
TEST(Curve, LinesBelowBendsAreTight) {
  STRAIGHT line;
  // The tangent at 1 is 3 t - 2 and gives -8 at -2, where the cube is, too. The tangent at -1
  // would give -4 there, above the cube. The inner parentheses keep the commas in braces from
  // splitting the macro's argument.
  ASSERT_TRUE((CURVE{CURVE_POWER, 3}.line({-2, 2}, -1, 1, false, line))); // touches at -2 and 1
  EXPECT_NEAR(line.slope, 3, 1e-6);
  EXPECT_NEAR(line.constant, -2, 1e-6);
  ASSERT_TRUE(
      (CURVE{CURVE_SIN}.line({0, 2 * M_PI}, 3, -1, false, line))); // touches at its peak or left of 2 pi
  EXPECT_GE(line.slope * 3 + line.constant, std::sin(3.0));
  // The tightest line leaves the sine near 1.79 and ends at 2 pi, which gives about 0.71 at 3; a
  // flat line at the peak would give 1.
  EXPECT_LE(line.slope * 3 + line.constant, 0.8);
}
