#include "tests/persa/small_model.h"

#include <cmath>
#include <gtest/gtest.h>
#include <random>

using namespace persa;

namespace {

// A random program over few integers, and its optimum found by trying every point.
struct RANDOMPROGRAM {
  SMALLMODEL model;
  std::vector<std::vector<double>> coefficient;
  std::vector<double> cost, constant;

  explicit RANDOMPROGRAM(unsigned seed) {
    std::mt19937 generator(seed);
    auto random = [&](int low, int high) { return low + int(generator() % unsigned(high - low + 1)); };
    int columns = random(1, 7), rows = random(1, 6);
    bool binaries = random(0, 1);
    model.sense = random(0, 1) ? 1 : -1;
    model.objective = 0;
    for (int j = 0; j < columns; ++j) {
      model.columnType += binaries ? 'B' : 'I';
      model.lower.push_back(binaries ? 0 : random(-2, 0));
      model.upper.push_back(model.lower[j] + (binaries ? 1 : random(1, 3)));
      cost.push_back(random(-9, 9));
      model.objective = model.objective + cost[j] * column(j);
    }
    for (int i = 0; i < rows; ++i) {
      constant.push_back(-random(-4, 12));
      FORMULA row = constant[i];
      coefficient.emplace_back();
      for (int j = 0; j < columns; ++j) {
        coefficient[i].push_back(random(0, 2) ? random(-5, 9) : 0);
        row = row + coefficient[i][j] * column(j);
      }
      model.rows.push_back({"LLLLGGE"[random(0, 6)], row});
    }
  }

  bool isFeasible(const double* x) const {
    for (size_t i = 0; i < model.rows.size(); ++i) {
      double value = constant[i];
      for (size_t j = 0; j < cost.size(); ++j) value += coefficient[i][j] * x[j];
      char type = model.rows[i].type;
      if ((type != 'G' && value > 1e-6) || (type != 'L' && value < -1e-6)) return false;
    }
    return true;
  }
  double valueOf(const double* x) const {
    double value = 0;
    for (size_t j = 0; j < cost.size(); ++j) value += cost[j] * x[j];
    return value;
  }
  // Not-a-number when no point is feasible.
  double optimum() const {
    std::vector<double> x = model.lower;
    double best = NAN;
    for (;;) {
      if (isFeasible(x.data()) && !(model.sense * (valueOf(x.data()) - best) >= 0)) best = valueOf(x.data());
      size_t j = 0;
      while (j < x.size() && ++x[j] > model.upper[j]) {
        x[j] = model.lower[j];
        ++j;
      }
      if (j == x.size()) return best;
    }
  }
};

} // namespace

TEST(IntegerSolver, FindsTheOptimumThatEnumerationFinds) {
  for (unsigned seed = 1; seed <= 400; ++seed) {
    SCOPED_TRACE(seed);
    RANDOMPROGRAM program(seed);
    LOADED model;
    ASSERT_EQ(model.load(program.model), 0);
    struct INCUMBENTS {
      const RANDOMPROGRAM& program;
      int wrong = 0;
    } incumbents{program};
    auto look = [](int, void* user, double objective, const double* x) {
      INCUMBENTS& incumbents = *static_cast<INCUMBENTS*>(user);
      incumbents.wrong +=
          !incumbents.program.isFeasible(x) || std::abs(incumbents.program.valueOf(x) - objective) > 1e-6;
      return 0;
    };
    QSsetMIPCallback(model, look, &incumbents);
    int status;
    ASSERT_EQ(QSsolveMIP(model, &status), 0);
    EXPECT_EQ(incumbents.wrong, 0);
    double best = program.optimum(), objective;
    if (std::isnan(best)) {
      EXPECT_EQ(status, STATUS_INFEASIBLE);
      continue;
    }
    ASSERT_EQ(status, STATUS_OPTIMAL);
    std::vector<double> x(program.cost.size());
    ASSERT_EQ(QSgetMIPSolution(model, &objective, x.data()), 0);
    EXPECT_NEAR(objective, best, 1e-6);
    EXPECT_TRUE(program.isFeasible(x.data()));
  }
}
