#include "tests/persa/small_model.h"

#include <chrono>
#include <cmath>
#include <gtest/gtest.h>
#include <random>

#include <sys/times.h>
#include <unistd.h>

using namespace persa;

namespace {

constexpr double INF = 1e30;

// The matrix whose lower triangle these are, row by row, is positive semidefinite.
RELATION semidefinite(const std::vector<FORMULA>& elements) {
  FORMULA all;
  for (const FORMULA& element : elements) all.append(element);
  all.code.insert(all.code.end(), {SC_EP_POSD, int(elements.size())});
  return {'G', all};
}

const FORMULA a = column(0), b = column(1), c = column(2), t = column(3); // (a b; b c)

struct ANSWER {
  int status = 0;
  double objective = 0;
  std::vector<double> x, dual;
};
ANSWER solved(int model, int columns, int rows, int (*solve)(int, int*) = QSoptimizeQP) {
  ANSWER answer;
  EXPECT_EQ(solve(model, &answer.status), 0);
  EXPECT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &answer.objective), 0);
  answer.x.resize(columns);
  answer.dual.resize(rows);
  (void)QSgetPrimalSolution(model, answer.x.data()); // zeros where there is none
  (void)QSgetDualSolution(model, answer.dual.data());
  return answer;
}

// A matrix of correlations, none below `least`, with the second column's as large as can be.
SMALLMODEL correlations(int size, double least) {
  SMALLMODEL model{-1, "", {}, {}, b, {b <= 0.5}};
  std::vector<FORMULA> elements;
  for (int i = 0; i < size; ++i)
    for (int j = 0; j <= i; ++j) {
      elements.push_back(column(int(elements.size())));
      model.columnType += 'C';
      model.lower.push_back(i == j ? 1 : least);
      model.upper.push_back(i == j ? 1 : INF);
    }
  model.rows.push_back(semidefinite(elements));
  return model;
}

} // namespace

TEST(Semidefinite, HasTheValuesAndDualsWorkedOutByHand) {
  const RELATION matrix = semidefinite({a, b, c});
  const double least = (5 - std::sqrt(5)) / 2, half = 1 / std::sqrt(5);
  struct {
    const char* name;
    SMALLMODEL model;
    double objective;
    std::vector<double> x, dual; // no duals: they are not unique
  } cases[] = {
      // The greatest t that (2 1; 1 3) - t leaves semidefinite is its least eigenvalue; the duals are the
      // squares and the product of its unit eigenvector's parts.
      {"least eigenvalue",
       {-1, "CCCC", {0, -INF, 0, -INF}, {INF, INF, INF, INF}, t, {a == 2 - t, b == 1, c == 3 - t, matrix}},
       least,
       {2 - least, 1, 3 - least, least},
       {(1 + half) / 2, -2 * half, (1 - half) / 2, -1}},
      // a c >= b^2 = 4: the sum is least at a = c = 2
      {"least trace",
       {1, "CCC", {0, -INF, 0}, {INF, INF, INF}, a + c + 5, {b == 2, matrix}},
       9,
       {2, 2, 2},
       {2, 2}},
      {"an element that is given through its mirror image",
       {1, "CCCC", {0, -INF, 0, -INF}, {INF, INF, INF, INF}, a + c, {t == 1, b == t, matrix}},
       2,
       {1, 1, 1, 1},
       {2, 2, 2}},
      {"both mirror images given, and once more",
       {1, "CCCC", {0, 0, 0, 0}, {INF, INF, INF, INF}, a + c, {b == 3, t == 3, b == t, b + t == 6, matrix}},
       6,
       {3, 3, 3, 3},
       {}},
      // The bound holds b at 2, so that a = 4 / c with c = 3
      {"bounds and inequalities",
       {-1, "CCC", {0, -INF, 0}, {INF, 2, INF}, 2 * b - a, {c <= 3, matrix}},
       8 / 3.0,
       {4 / 3.0, 2, 3},
       {4 / 9.0, -13 / 9.0}},
  };
  for (auto& one : cases) {
    SCOPED_TRACE(one.name);
    LOADED model;
    ASSERT_EQ(model.load(one.model), 0);
    int matrices, type;
    EXPECT_EQ(QSgetInfo(model, ITEM_SEMIDEFINITES, &matrices), 0);
    EXPECT_EQ(QSgetInfo(model, ITEM_CLASS, &type), 0);
    EXPECT_EQ(matrices, 1);
    EXPECT_EQ(type, CLASS_CONVEXQP);
    ANSWER answer = solved(model, int(one.x.size()), int(one.model.rows.size()));
    EXPECT_EQ(answer.status, STATUS_OPTIMAL);
    EXPECT_NEAR(answer.objective, one.objective, 1e-6);
    expectNear(one.x, answer.x, 1e-5, "column");
    if (!one.dual.empty()) expectNear(one.dual, answer.dual, 1e-4, "row");
  }
}

TEST(Semidefinite, KnowsModelsWithoutAnOptimum) {
  const RELATION matrix = semidefinite({a, b, c});
  const std::vector<double> low = {0, -INF, 0}, high = {INF, INF, INF};
  struct {
    const char* name;
    SMALLMODEL model;
    int status;
  } cases[] = {
      {"off the diagonal too large",
       {1, "CCC", low, high, a, {a == 1, c == 1, b == 2, matrix}},
       STATUS_INFEASIBLE},
      {"bounds that cross", {1, "CCC", {0, 4, 0}, {9, 3, 9}, a, {matrix}}, STATUS_INFEASIBLE},
      {"no end", {-1, "CCC", low, high, b + c, {a <= 4, matrix}}, STATUS_UNBOUNDED},
      {"no end for an integer", {-1, "ICC", low, high, a + c, {b == 1.5, matrix}}, STATUS_UNBOUNDED},
      {"rows that contradict each other, whatever the free column is",
       {1,
        "CCCC",
        {0, -INF, 0, -INF},
        {INF, INF, INF, INF},
        a + b - c,
        {a - 5 * b + c - t == 6, c - 3 * a - 2 * b - 2 * t == -6, 7 * a + 17 * b + 3 * c + 3 * t == -1,
         matrix}},
       STATUS_INFEASIBLE},
      {"neither point nor end", {-1, "CCC", low, high, c, {a == -1, matrix}}, STATUS_INFEASIBLE},
  };
  for (auto& one : cases) {
    SCOPED_TRACE(one.name);
    LOADED model;
    ASSERT_EQ(model.load(one.model), 0);
    const int columns = int(one.model.columnType.size()), rows = int(one.model.rows.size());
    EXPECT_EQ(solved(model, columns, rows).status, one.status);
  }
}

// Zeros on the diagonal force others: the last element is 0, though hardly any miss of a row lets it grow.
TEST(Semidefinite, TakesNoRoundingErrorForAnEnd) {
  const FORMULA d = column(4), e = column(5);
  const SMALLMODEL corner{-1,
                          "CCCCCC",
                          {0, -INF, 0, -INF, -INF, 0},
                          {INF, INF, INF, INF, INF, INF},
                          d,
                          {a == 0, c == b, semidefinite({a, b, c, t, d, e})}};
  LOADED model;
  ASSERT_EQ(model.load(corner), 0);
  EXPECT_NE(solved(model, 6, 3).status, STATUS_UNBOUNDED);
}

TEST(Semidefinite, NeverCallsAnotherMatrixOptimal) {
  const std::vector<double> low = {0, -INF, 0}, high = {9, 9, 9};
  const SMALLMODEL cases[] = {
      // rows that say the same twice
      {1, "CCC", low, high, a + c, {b == 2, 2 * b == 4, a + b == a + 2, semidefinite({a, b, c})}},
      // a column at two places, and a constant element
      {1, "CCC", low, high, a, {b == 2, semidefinite({a, b, a}), semidefinite({a, 0, 1})}},
      // integers, and a nonlinear row: a >= 4 / c with c at most 3 leaves 2 and 2
      {1, "ICI", low, high, a + c, {b == 2, c <= 3, semidefinite({a, b, c})}},
      {1, "CCC", low, high, a + c, {b * b == 4, b >= 0, semidefinite({a, b, c})}},
  };
  for (const SMALLMODEL& one : cases) {
    SCOPED_TRACE(&one - cases);
    LOADED model;
    ASSERT_EQ(model.load(one), 0);
    ANSWER answer = solved(model, 3, int(one.rows.size()), QSsolveMIP);
    ASSERT_TRUE(answer.status == STATUS_OPTIMAL || answer.status == STATUS_LOCALOPT) << answer.status;
    EXPECT_GE(answer.x[0] * (&one == cases + 1 ? answer.x[0] : answer.x[2]),
              answer.x[1] * answer.x[1] - 1e-4);
    EXPECT_NEAR(answer.objective, &one == cases + 1 ? 2 : 4, 1e-3);
  }
}

TEST(Semidefinite, SolvesLargeMatrices) {
  const SMALLMODEL large = correlations(300, -INF);
  LOADED model;
  ASSERT_EQ(model.load(large), 0);
  ANSWER answer = solved(model, int(large.columnType.size()), 2);
  EXPECT_EQ(answer.status, STATUS_OPTIMAL);
  EXPECT_NEAR(answer.objective, 0.5, 1e-6);
  EXPECT_NEAR(answer.dual[0], 1, 1e-4);
}

// The time that this process has worked, and those that it has ended: a busy machine changes nothing.
double workTime() {
  tms ticks;
  times(&ticks);
  return double(ticks.tms_utime + ticks.tms_cutime) / sysconf(_SC_CLK_TCK);
}

// One iteration takes seconds here; the first call after half a second stops the solve.
TEST(Semidefinite, StopsWithinAnIteration) {
  using CLOCK = std::chrono::steady_clock;
  LOADED model;
  ASSERT_EQ(model.load(correlations(130, 0)), 0);
  const double worked = workTime();
  CLOCK::time_point began = CLOCK::now();
  auto stopSoon = [](int, int, void* began) {
    return int(CLOCK::now() - *static_cast<CLOCK::time_point*>(began) > std::chrono::milliseconds(500));
  };
  ASSERT_EQ(QSsetCallback(model, stopSoon, &began), 0);
  int status;
  EXPECT_EQ(QSoptimizeQP(model, &status), ERR_STOPPED);
  EXPECT_LT(workTime() - worked, 2);
}

// What a matrix of costs makes of a trace of at most 6 is its least eigenvalue, if that is negative: then
// there is no end where only the first element has a limit, from below.
TEST(Semidefinite, AnyCostsLeadToTheirLeastEigenvalue) {
  std::mt19937 random(1);
  std::uniform_int_distribution<int> number(-100, 100);
  for (int i = 0; i < 1000; ++i) {
    const double p = std::abs(number(random)) / 10.0, q = number(random) / 10.0,
                 r = std::abs(number(random)) / 10.0;
    const double least = (p + r - std::hypot(p - r, q)) / 2;
    SCOPED_TRACE(std::to_string(p) + " " + std::to_string(q) + " " + std::to_string(r));
    SMALLMODEL model{1, "CCC", {0, -INF, 0}, {INF, INF, INF}, p * a + q * b + r * c, {a + c <= 6}};
    model.rows.push_back(semidefinite({a, b, c}));
    LOADED limited;
    ASSERT_EQ(limited.load(model), 0);
    const ANSWER answer = solved(limited, 3, 2);
    EXPECT_EQ(answer.status, STATUS_OPTIMAL);
    EXPECT_NEAR(answer.objective, 6 * std::min(0.0, least), 1e-5);

    model.rows[0] = a >= 1;
    LOADED open;
    ASSERT_EQ(open.load(model), 0);
    if (std::abs(least) > 0.1) {
      EXPECT_EQ(solved(open, 3, 2).status, least < 0 ? STATUS_UNBOUNDED : STATUS_OPTIMAL);
    }
  }
}
