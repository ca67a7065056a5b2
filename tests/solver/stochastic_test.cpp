/*
 * Solves a model with random demand by sampling and checks three things about it. The scenarios
 * must not depend on the number of threads, the files written from the model must give the same
 * expected value when the solver library reads them back, and an export that fails must leave all
 * former files as they were.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <fstream>

#include "engine/core/option_state.h"
#include "platform/persa/persa9.h"
#include "tests/support/solving_engine.h"

namespace {
// COPIES is chosen in stage 0, before the two demands of stage 1 are known. They are drawn 200
// times, with a rank correlation of 0.4.
constexpr const char* SAMPLED = "MAX = 11*SOLD + SCRAP - 6*COPIES; SOLD <= MORNING + EVENING;\n"
                                "SOLD + SCRAP = COPIES; @SPSTGVAR( 0, COPIES);\n"
                                "@SPSTGRNDV( 1, MORNING); @SPDISTNORM( 60, 12, MORNING);\n"
                                "@SPSTGRNDV( 1, EVENING); @SPDISTGAMM( 10, 4, EVENING);\n"
                                "@SPCORRSPEARMAN( MORNING, EVENING, 0.4); @SPSAMPSIZE( 1, 200);\n";
} // namespace

TEST(StochasticModels, HaveTheSameScenariosOnAnyNumberOfThreads) {
  std::vector<SCENARIO> first;
  for (int threads : {1, 2, 5}) {
    SolvingEngine engine;
    engine.state.options.NTHRDS = threads;
    engine.solve(SAMPLED);
    const std::vector<SCENARIO>& found = engine.state.stoch.SCENARIOSTORE;
    // Must stop the test if it fails, as the loop below uses the same index for both lists.
    ASSERT_EQ(found.size(), 200);
    if (first.empty()) first = found;
    for (size_t s = 0; s < found.size(); ++s) {
      // Equal to the last bit, not just close.
      EXPECT_EQ(found[s].value, first[s].value);
      EXPECT_EQ(found[s].probability, first[s].probability);
    }
  }
}

TEST(StochasticModels, AreTheSameReadFromTheirFiles) {
  SolvingEngine engine;
  const std::string base = std::filesystem::temp_directory_path() / ("plan_" + std::to_string(getpid()));
  // Both formats are written under the same base name, so the second export replaces the core,
  // time and stochastic files of the first.
  for (int mode : {RUN_EXPORTMPS, RUN_EXPORTMPI}) {
    engine.solve(SAMPLED);
    const double expected = engine.state.stoch.SPEV;
    ASSERT_TRUE(SOLVER(engine.state, {.mode = mode, .file = base + ".MPS"}));
    // A second model in the engine's own environment, filled from the files alone.
    int error, status, model = QScreateModel(engine.state.gen.QSENV, &error);
    const std::string core = base + ".CORE", time = base + ".TIME", stochastic = base + ".STOC";
    ASSERT_EQ((mode == RUN_EXPORTMPS
                   ? QSreadSMPSFile(model, core.c_str(), time.c_str(), stochastic.c_str(), 0)
                   : QSreadSMPIFile(model, core.c_str(), time.c_str(), stochastic.c_str())),
              0);
    ASSERT_EQ(QSsolveSP(model, &status), 0);
    double found;
    ASSERT_EQ(QSgetStocInfo(model, persa::ITEM_EV, 0, &found), 0);
    EXPECT_NEAR(found, expected, 1e-6);
    EXPECT_EQ(QSdeleteModel(&model), 0);
  }
  for (const char* part : {".SMPS", ".SMPI", ".CORE", ".TIME", ".STOC"}) std::filesystem::remove(base + part);
}

// As on a disk that has room for the small files but not for the scenarios.
TEST(StochasticModels, ReplaceTheirFilesTogetherOrNotAtAll) {
  SolvingEngine engine;
  // Solved before the limit is set, so that only the export meets it.
  engine.solve(SAMPLED);
  const std::string base = std::filesystem::temp_directory_path() / ("full_" + std::to_string(getpid()));
  const char* const PARTS[] = {".SMPS", ".CORE", ".TIME", ".STOC"};
  for (const char* part : PARTS) std::ofstream(base + part) << "old";
  rlimit limit, whole;
  getrlimit(RLIMIT_FSIZE, &whole);
  std::signal(SIGXFSZ, SIG_IGN);
  // A file may grow to 4096 bytes. The hard limit stays, so the old one can be set again.
  limit = {4096, whole.rlim_max};
  setrlimit(RLIMIT_FSIZE, &limit);
  (void)SOLVER(engine.state, {.mode = RUN_EXPORTMPS, .file = base + ".MPS"});
  EXPECT_TRUE(engine.state.errors.FAILED);
  // Set back before the checks, so that the rest of the program can write again.
  setrlimit(RLIMIT_FSIZE, &whole);
  for (const char* part : PARTS) {
    std::string text;
    std::getline(std::ifstream(base + part), text);
    // This holds for the small files too, which would have fitted: new ones beside old scenarios
    // would describe no model at all.
    EXPECT_EQ(text, "old") << part;
    std::filesystem::remove(base + part);
  }
}
