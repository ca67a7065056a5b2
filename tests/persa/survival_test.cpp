// What is left of a program when a solver package comes to an assertion.
#include "tests/persa/small_model.h"

#include <CoinDenseVector.hpp>

#include <cmath>
#include <gtest/gtest.h>

using namespace persa;

namespace {

constexpr double INF = 1e30;
const FORMULA x = column(0), y = column(1), z = column(2);

// Looks at each new solution, and at one of them has the packages' own code fail.
struct LISTENER {
  const SMALLMODEL& model;
  // heard counts the solutions seen, and look fails on the one numbered failsAt. wrong adds up
  // over the runs of a case and is never reset.
  int failsAt, heard = 0, wrong = 0;

  static int hear(int, void* self, double objective, const double* point) {
    return static_cast<LISTENER*>(self)->look(objective, point);
  }
  int look(double objective, const double* point) {
    // Written as a negation so that a NaN, for which both comparisons are false, counts as wrong.
    for (size_t j = 0; j < model.lower.size(); ++j)
      wrong += !(point[j] >= model.lower[j] - 1e-6 && point[j] <= model.upper[j] + 1e-6);
    wrong += !std::isfinite(objective);
    if (++heard == failsAt) CoinDenseVector<double>().setElement(0, 1); // an empty one
    return 0;
  }
};

} // namespace

TEST(Survival, ProgramsGoOnRightlyAfterAFailedAssertion) {
  const struct {
    const char* name;
    SMALLMODEL model;
    // In the first case x = 21, y = 0, z = 8.5 gives 105 + 25.5 = 130.5; in the second x = 5, y =
    // 0 gives 18 + 15 = 33.
    double optimum;
  } cases[] = {
      {"a linear plan",
       {-1,
        "IIC",
        {0, 0, 0},
        {40, 40, 9},
        5 * x + 4 * y + 3 * z,
        {2 * x + 3 * y + z <= 50.5, 4 * x + y + 2 * z <= 111, 3 * x + 4 * y + 2 * z <= 80.5}},
       130.5},
      {"a curve that is solved without its name",
       {1, "ICC", {1, 0, 0}, {40, 100, INF}, z, {z == 90 / x + 3 * x + y * y, y + 2 * x >= 9}},
       33},
  };
  for (const auto& [name, plan, optimum] : cases) {
    SCOPED_TRACE(name);
    LOADED model;
    ASSERT_EQ(model.load(plan), 0);
    LISTENER listener{plan, 0};
    ASSERT_EQ(QSsetMIPCallback(model, LISTENER::hear, &listener), 0);
    // Fails at the first solution, then at the second and so on, until a run ends before it
    // reaches that number.
    do {
      ++listener.failsAt;
      SCOPED_TRACE(listener.failsAt);
      for (const bool isFailing : {true, false}) {
        // Starting at failsAt puts the count past it at the next solution, so the second run has
        // no failure.
        listener.heard = isFailing ? 0 : listener.failsAt;
        int status;
        ASSERT_EQ(QSsolveMIP(model, &status), 0);
        EXPECT_EQ(listener.wrong, 0);
        // Nothing was heard after the failure, so this run may have ended without an optimum. The
        // next run, in the same process, then has to find it.
        if (isFailing && listener.heard == listener.failsAt) continue;
        ASSERT_EQ(status, STATUS_OPTIMAL);
        double objective;
        ASSERT_EQ(QSgetMIPSolution(model, &objective, nullptr), 0);
        EXPECT_NEAR(objective, optimum, 1e-6 * optimum);
        if (isFailing) break;
      }
    } while (listener.heard >= listener.failsAt);
    // At least one run did reach its failure.
    EXPECT_GT(listener.failsAt, 1);
  }
}
