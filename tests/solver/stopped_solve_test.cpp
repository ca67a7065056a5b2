#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <fstream>
#include <thread>

#include "console/frontend.h"
#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/core/solution_values.h"
#include "tests/support/patience.h"
#include "tests/support/solving_engine.h"

namespace {

// To halve seven sums at once: points are easy to find, a proof takes many minutes.
constexpr const char* HARDMODEL = R"(SETS:
 ITEM/ 1..50/: TAKE;
 SUM/ 1..7/: LESS, MORE;
ENDSETS
MIN = MISSED;
MISSED >= @SUM( SUM: LESS + MORE);
@FOR( SUM( I): [HALF] @SUM( ITEM( J): @MOD( J ^ ( I + 1), 101) * ( TAKE( J) - 0.5))
  + LESS( I) - MORE( I) = 0.25);
@FOR( ITEM: @BIN( TAKE));
DATA: @TEXT( 'stopped_plan.txt') = @WRITEFOR( ITEM( I): @WRITEFOR( ITEM( J): TAKE( J)), @NEWLINE( 1)); ENDDATA
)";

std::string wholeFile(const char* name) {
  std::ifstream file(name);
  return {std::istreambuf_iterator<char>(file), {}};
}

} // namespace

TEST(StoppedSolve, KeepsTheBestPointAndTheEngine) {
  SolvingEngine engine(4'000'000);
  ENGINESTATE& state = engine.state;
  LISTENTOINTERRUPTS();
  struct {
    int timelimit, iterations;
    bool interrupt;
    int message;
  } cases[] = {{PATIENCE, 0, false, 90}, {0, 400, false, 109}, {0, 0, true, 73}};
  for (auto& c : cases) {
    SCOPED_TRACE(c.message);
    EXPECT_TRUE(LOADMODEL(state, HARDMODEL));
    std::ofstream("stopped_plan.txt") << "yesterday's";
    state.options.TIMLIM = c.timelimit;
    state.options.ITRLIM = c.iterations;
    std::thread user;
    if (c.interrupt)
      user = std::thread([] {
        std::this_thread::sleep_for(std::chrono::seconds(PATIENCE));
        std::raise(SIGINT);
      });
    EXPECT_TRUE(SOLVER(state, {}));
    if (user.joinable()) user.join();
    EXPECT_EQ(state.errors.LASTERROR, c.message);
    EXPECT_EQ(state.solution.SOLSTATUS, QS_FEASIBLE);
    ASSERT_TRUE(state.solution.SOLVALID);
    const std::string plan = wholeFile("stopped_plan.txt"); // more than a look for interrupts apart
    EXPECT_EQ(std::count(plan.begin(), plan.end(), '\n'), 50) << plan;
    EXPECT_FALSE(state.solution.WITHHELD);
    int variable;
    double missed, redcost;
    EXPECT_EQ(FINDNAMEINDEX(state, "MISSED", variable), NAME_SCALAR);
    GETVARBOUNDS(state, variable, 1, missed, redcost);
    EXPECT_NEAR(missed, state.solution.OBJVALUE, 1e-6);

    engine.solve("MAX = 2 * X;\nX <= 3;\n");
    EXPECT_EQ(state.solution.SOLSTATUS, QS_OPTIMAL);
    EXPECT_EQ(state.solution.OBJVALUE, 6);
  }
  std::signal(SIGINT, SIG_DFL);
}

// Orders next to their dates, which are solved in units of the dates first and then as they stand. That is
// stopped at a plan for 408.
TEST(StoppedSolve, KeepsTheBestPointOfAnEarlierSearch) {
  SolvingEngine engine(4'000'000);
  engine.state.options.ITRLIM = 1400;
  engine.solve(R"(SETS: P/1..8/: B, L, D, W; Q( P, P) | &1 #LT# &2: Y; ENDSETS
DATA: L = 2 2 2 4 3 4 4 6; D = 45011 45024 45006 45023 45026 45010 45018 45025; W = 7 9 6 9 8 9 5 1; ENDDATA
MIN = @SUM( P: W * @ABS( B + L - D)); @FOR( P: B >= 45000);
@FOR( Q( I, J): B( I) + L( I) <= B( J) + 78 * ( 1 - Y); B( J) + L( J) <= B( I) + 78 * Y; @BIN( Y));)");
  EXPECT_EQ(engine.state.solution.SOLSTATUS, QS_FEASIBLE);
  EXPECT_NEAR(engine.state.solution.OBJVALUE, 32, 1e-4);
}

// A pipe that nobody reads is waited for as long as a solve may take.
TEST(StoppedSolve, GivesUpAPipeThatNobodyReads) {
  SolvingEngine engine;
  unlink("nobody_reads");
  ASSERT_EQ(mkfifo("nobody_reads", 0600), 0);
  engine.state.options.TIMLIM = 1;
  engine.solve("MAX = X; X <= 3; DATA: @TEXT( 'nobody_reads') = X; ENDDATA");
  EXPECT_EQ(engine.state.solution.OBJVALUE, 3);
  EXPECT_TRUE(engine.state.solution.WITHHELD);
  unlink("nobody_reads");
}

// Each answer is found at once, but there are more than anybody can wait for.
TEST(StoppedSolve, HasOneTimeLimitForAllOfTheBestAnswers) {
  SolvingEngine engine(4'000'000);
  ENGINESTATE& state = engine.state;
  state.options.TIMLIM = PATIENCE;
  state.options.KBESTS = 1'000'000;
  engine.solve("SETS: ITEM/ 1..30/: TAKE; ENDSETS MAX = @SUM( ITEM: TAKE); @FOR( ITEM: @BIN( TAKE));");
  EXPECT_EQ(state.errors.LASTERROR, 90);
  EXPECT_GT(state.solution.MULTISOLSTORE.size(), 1);
}
