#include "tests/persa/small_model.h"
#include "tests/support/patience.h"

#include <algorithm>
#include <cmath>
#include <csignal>
#include <ctime>
#include <gtest/gtest.h>
#include <random>
#include <thread>

using namespace persa;

namespace {

// Sum of coefficient x column, less a constant.
FORMULA sum(const std::vector<double>& coefficient, double constant) {
  FORMULA result = -constant;
  for (size_t j = 0; j < coefficient.size(); ++j) {
    result.append(coefficient[j]);
    for (int word : {int(SC_PUSHVAR), int(j), int(SC_MULTIPLY), int(SC_PLUS)}) result.code.push_back(word);
  }
  return result;
}

// Programs that take their solver far longer than the test lasts.
SMALLMODEL longLinear() {
  std::mt19937 random(7);
  int size = 1000;
  SMALLMODEL model{
      -1, std::string(size, 'C'), std::vector<double>(size, 0), std::vector<double>(size, 100), 0, {}};
  auto numbers = [&](int lowest) {
    std::vector<double> all(size);
    for (double& one : all) one = int(random() % 1000) - lowest;
    return all;
  };
  model.objective = sum(numbers(0), 0);
  for (int i = 0; i < size; ++i) model.rows.push_back({'L', sum(numbers(450), 1e5 + random() % 100000)});
  return model;
}

// Equal shares of several kinds of goods: nearly every point has to be tried. The extra columns make any
// point feasible at a price.
SMALLMODEL longInteger() {
  std::mt19937 random(3);
  int items = 40, kinds = 5;
  SMALLMODEL model;
  for (int j = 0; j < items + 2 * kinds; ++j) {
    model.columnType += j < items ? 'B' : 'C';
    model.lower.push_back(0);
    model.upper.push_back(j < items ? 1 : 1e30);
  }
  model.objective = 0;
  for (int i = 0; i < kinds; ++i) {
    std::vector<double> weight(items + 2 * kinds);
    double total = 0;
    for (int j = 0; j < items; ++j) total += weight[j] = random() % 100;
    weight[items + 2 * i] = 1;
    weight[items + 2 * i + 1] = -1;
    model.rows.push_back({'E', sum(weight, std::floor(total / 2))});
    model.objective = model.objective + column(items + 2 * i) + column(items + 2 * i + 1);
  }
  return model;
}

// The time this thread has worked, so that a busy machine changes nothing.
double workTime() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return time.tv_sec + time.tv_nsec * 1e-9;
}

struct WATCH {
  int calls = 0, stopAt = 0, refused = 0;
  bool found = true; // a solution to keep
  double asked = 0, latest = 0, longestSilence = 0;
};

// Stops at call number `stopAt`, or at the first one after it that has a solution to keep.
int watch(int model, int location, void* user) {
  WATCH& watch = *static_cast<WATCH*>(user);
  double now = workTime();
  if (watch.calls++) watch.longestSilence = std::max(watch.longestSilence, now - watch.latest);
  watch.latest = now;
  double objective;
  int status;
  EXPECT_EQ(QSgetCallbackInfo(model, location, ITEM_NOWOBJECTIVE, &objective), 0);
  watch.refused += QSoptimize(model, 0, &status) == ERR_NOTNOW && QSdeleteModel(&model) == ERR_NOTNOW;
  if (watch.stopAt == 0 || watch.calls < watch.stopAt || !watch.found) return 0;
  watch.asked = now;
  return -1;
}

int noteSolution(int, void* user, double, const double*) {
  static_cast<WATCH*>(user)->found = true;
  return 0;
}

} // namespace

TEST(Callbacks, StopASolverAndKeepWhatItFound) {
  for (bool integers : {false, true}) {
    SCOPED_TRACE(integers ? "integer" : "linear");
    LOADED model;
    ASSERT_EQ(model.load(integers ? longInteger() : longLinear()), 0);
    WATCH seen;
    seen.stopAt = 3;
    seen.found = !integers;
    ASSERT_EQ(QSsetCallback(model, watch, &seen), 0);
    ASSERT_EQ(QSsetMIPCallback(model, noteSolution, &seen), 0);
    int status;
    ASSERT_EQ(integers ? QSsolveMIP(model, &status) : QSoptimize(model, 1, &status), ERR_STOPPED);
    EXPECT_LT(workTime() - seen.asked, PATIENCE);
    EXPECT_EQ(seen.refused, seen.calls);
    EXPECT_LT(seen.longestSilence, 0.5 * PATIENCE);
    EXPECT_EQ(status, STATUS_FEASIBLE);
    double infeasibility = 1;
    EXPECT_EQ(QSgetPrimalSolution(model, nullptr), 0);
    EXPECT_EQ(QSgetInfo(model, ITEM_INFEASIBILITY, &infeasibility), 0);
    EXPECT_NEAR(infeasibility, 0, 1e-5);
  }
}

// Everything in proportion to one column: a presolve that writes one by the other would be silent for ten
// seconds.
TEST(Callbacks, HearOfModelsAroundOneColumn) {
  constexpr int SIZE = 80'000;
  SMALLMODEL spokes{
      1,         std::string(SIZE, 'C'), std::vector<double>(SIZE, 0), std::vector<double>(SIZE, 1e30),
      column(0), {column(SIZE - 1) >= 1}};
  for (int j = 1; j < SIZE; ++j) spokes.rows.push_back(column(j) == (1 + j % 9) * column(0));
  LOADED model;
  ASSERT_EQ(model.load(spokes), 0);
  WATCH seen;
  seen.stopAt = 3;
  ASSERT_EQ(QSsetCallback(model, watch, &seen), 0);
  (void)QSoptimize(model, 0, nullptr); // done or stopped
  EXPECT_LT(seen.longestSilence, 3 * PATIENCE);
}

constexpr int LIMIT = PATIENCE + 4; // seconds, in which a busy machine finds a first point, too

// Assertions of the solver packages are survived, those of the program around are not.
TEST(Callbacks, MayEndTheProgram) {
  LOADED model;
  ASSERT_EQ(model.load(longInteger()), 0);
  EXPECT_EQ(QSsetMIPCallback(
                model, [](int, void*, double, const double*) -> int { abort(); }, nullptr),
            0);
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_MIPTIMELIMIT, LIMIT), 0);
  EXPECT_EXIT((void)QSsolveMIP(model, nullptr), testing::KilledBySignal(SIGABRT), "");
}

TEST(Callbacks, SeeTheGivenStartAsTheFirstIncumbent) {
  SMALLMODEL problem = longInteger();
  LOADED model;
  ASSERT_EQ(model.load(problem), 0);
  // Solve a little, and start again from what was found.
  double best = 0;
  std::vector<double> x(problem.columnType.size());
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_MIPTIMELIMIT, LIMIT), 0);
  EXPECT_EQ(QSsolveMIP(model, nullptr), ERR_TIMELIMIT);
  ASSERT_EQ(QSgetMIPSolution(model, &best, x.data()), 0);
  auto takeFirst = [](int, void* user, double objective, const double*) {
    *static_cast<double*>(user) = objective;
    return 1;
  };
  for (auto load : {QSloadVarStartPoint, QSloadMIPVarStartPoint}) {
    LOADED another;
    ASSERT_EQ(another.load(problem), 0);
    ASSERT_EQ(load(another, x.data()), 0);
    double first = -1;
    EXPECT_EQ(QSsetMIPCallback(another, takeFirst, &first), 0);
    EXPECT_EQ(QSsolveMIP(another, nullptr), ERR_STOPPED);
    EXPECT_LE(first, best + 1e-6);
    EXPECT_GE(first, 0);
  }
}

TEST(Callbacks, TimeLimitsEndASolve) {
  LOADED model;
  ASSERT_EQ(model.load(longInteger()), 0);
  ASSERT_EQ(QSsetModelIntParameter(model, PAR_MIPTIMELIMIT, LIMIT), 0);
  int status;
  EXPECT_EQ(QSsolveMIP(model, &status), ERR_TIMELIMIT);
  EXPECT_EQ(status, STATUS_FEASIBLE);
}

TEST(Callbacks, CtrlCStaysTheProgramsOwn) {
  struct sigaction own = {}, before, after;
  own.sa_handler = [](int) {}; // a read of the terminal ends: no SA_RESTART
  sigaction(SIGINT, &own, &before);
  LOADED model;
  model.load({-1, "C", {0}, {1e30}, sum({1}, 0), {{'L', sum({1}, 4)}}});
  int status;
  for (int method : {0, 3}) EXPECT_EQ(QSoptimize(model, method, &status), 0);
  sigaction(SIGINT, &before, &after);
  EXPECT_EQ(after.sa_handler, own.sa_handler);
  EXPECT_EQ(after.sa_flags & SA_RESTART, 0);
}

TEST(Threads, SolveDifferentModelsAtOnce) {
  std::vector<std::thread> threads;
  std::vector<int> wrong(8);
  for (int t = 0; t < 8; ++t)
    threads.emplace_back([&, t] {
      for (int round = 1; round <= 20; ++round) {
        // max sum of (j + 1) x_j over a budget: the last column takes it all
        int size = 10 + 7 * t;
        std::vector<double> gain(size), one(size, 1);
        for (int j = 0; j < size; ++j) gain[j] = j + 1;
        LOADED model;
        model.load({-1,
                    std::string(size, round % 2 ? 'C' : 'I'),
                    std::vector<double>(size, 0),
                    std::vector<double>(size, 1e30),
                    sum(gain, 0),
                    {{'L', sum(one, round)}}});
        int status = 0;
        double objective = 0;
        EXPECT_EQ(QSsolveMIP(model, &status), 0);
        EXPECT_EQ(QSgetInfo(model, ITEM_OBJECTIVE, &objective), 0);
        wrong[t] += status != STATUS_OPTIMAL || std::abs(objective - size * round) > 1e-6;
      }
    });
  for (std::thread& thread : threads) thread.join();
  EXPECT_EQ(wrong, std::vector<int>(8));
}
