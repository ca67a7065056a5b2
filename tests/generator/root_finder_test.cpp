/*
 * Drives ROOTFINDER from outside: the caller evaluates the function at the newest point, and
 * step() either chooses the next point or reports the end. Two evaluated points are needed before
 * the first step.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "engine/generator/root_finder.h"

// Every function has a root; the finder reaches it from the start point, also where the function has no value
// on the way.
TEST(RootFinder, ReachesRoots) {
  struct {
    const char* name;
    std::function<double(double)> f;
    double start, root;
  } cases[] = {
      {"line", [](double x) { return 3 * x - 12; }, 0, 4},
      {"steep", [](double x) { return std::exp(x) - 1000; }, 1, std::log(1000.0)},
      {"flat", [](double x) { return std::atan(x - 2); }, 1.2, 2},
      {"cube", [](double x) { return x * x * x + 8; }, 5, -2},
      {"root", [](double x) { return std::sqrt(x) - 3; }, 1, 9},
      {"logarithm", [](double x) { return std::log(x) + 2; }, 1, std::exp(-2.0)},
      {"quotient", [](double x) { return 5 / x - 2; }, 1, 2.5},
  };
  for (auto& c : cases) {
    ROOTFINDER finder;
    auto evaluate = [&c](ROOTFINDER::POINT& point) {
      point.f = c.f(point.x);
      point.sign = std::isnan(point.f) ? 0 : point.f >= 0 ? 1 : -1;
      // Where the function has no value, g tells how far x is from 1, a point where the functions
      // with gaps can be computed.
      point.g = std::isnan(point.f) ? point.x - 1 : 0;
    };
    finder.newest.x = c.start;
    // The added 0.01 keeps the two points apart when the start is 0.
    finder.reference.x = 1.1 * c.start + 0.01;
    evaluate(finder.newest);
    evaluate(finder.reference);
    int steps = 0;
    while (steps++ < 120 && !finder.step()) evaluate(finder.newest);
    EXPECT_LT(steps, 120) << c.name;
    EXPECT_NEAR(finder.newest.x, c.root, 1e-9 * std::fabs(c.root)) << c.name;
  }
}
