// Stochastic models in files: written and read back, and written by hand.
#include "tests/persa/stochastic_models.h"

#include <filesystem>
#include <fstream>
#include <unistd.h>

using namespace persa;

namespace {

// Three files in a folder of their own, gone at the end.
struct FILES {
  // The process id keeps test programs that run side by side out of each other's files. Two FILES
  // alive in one process would share the folder, and the first to go would empty it for both.
  FILES() : folder(std::filesystem::temp_directory_path() / ("scenarios" + std::to_string(getpid()))) {
    std::filesystem::create_directory(folder);
  }
  ~FILES() { std::filesystem::remove_all(folder); }
  // Each stream is a temporary that closes at the end of its statement, so the text is on disk
  // before a reader opens the file. What was there before is replaced.
  void write(const std::string& coreText, const std::string& timeText, const std::string& stocText) const {
    std::ofstream(core) << coreText;
    std::ofstream(time) << timeText;
    std::ofstream(stoc) << stocText;
  }
  // Has to stand before the three paths: members are initialized in the order they are declared,
  // and the paths are made from it.
  std::filesystem::path folder;
  std::string core = folder / "core", time = folder / "time", stoc = folder / "stoc";
};

// The newspapers again, with the demand in a row's right-hand side.
const std::string CORE = R"(NAME          PAPERS
OBJSENSE
    MAX
ROWS
 N  PROFIT
 L  SALE
 E  REST
COLUMNS
    COPIES    PROFIT    -6   REST      -1
    SOLD      PROFIT    10   SALE      1
    SOLD      REST      1
    SCRAP     PROFIT    1    REST      1
RHS
    RHS       SALE      10
ENDATA
)";
// Each line names the first column and the first row of a stage, so the order in CORE counts:
// COPIES and PROFIT come before the demand is known, and what follows from SOLD and SALE on comes
// after.
const std::string TIME = "TIME PAPERS\nPERIODS IMPLICIT\n COPIES PROFIT NOW\n SOLD SALE LATER\nENDATA\n";

} // namespace

TEST(ScenarioFiles, ReadBackAsTheSameModel) {
  struct CASE {
    const char* name;
    void (*load)(LOADED& model);
  };
  auto loadSampled = [](LOADED& model) {
    STOCHASTICMODEL from = NEWSPAPERS;
    // The new row brings a second parameter, which needs its stage in the next line, as the two
    // lists go by the same index.
    from.core.rows.push_back(column(1) <= parameter(1));
    from.parameterStage.push_back(1);
    ASSERT_EQ(load(model, from), 0);
    ASSERT_EQ(addNormal(model, 0, 100, 20), 0);
    ASSERT_EQ(addNormal(model, 1, 10, 3), 0);
    const int first = 0, second = 1;
    const double value = 0.5;
    // One entry is enough for two parameters: 0.5 between the first and the second.
    ASSERT_EQ(QSloadCorrelationMatrix(model, 2, CORRELATION_SPEARMAN, 1, &first, &second, &value), 0);
    ASSERT_EQ(loadSizes(model, {2, 50}), 0);
  };
  FILES files;
  for (const CASE& one : {CASE{"newspapers", loadNewspapers}, CASE{"farmer", loadFarmer},
                          CASE{"three stages", loadThreeStages}, CASE{"sampled", loadSampled}}) {
    LOADED model, again;
    one.load(model);
    const MEASURES measures = solve(model);
    // Captures by reference, so it solves whatever the latest read has put into again.
    auto expectSame = [&](const char* format) {
      SCOPED_TRACE(std::string(one.name) + " " + format);
      expectMeasures(measures, solve(again), 1e-7 * std::abs(measures.expected));
    };
    ASSERT_EQ(QSwriteSMPSFile(model, files.core.c_str(), files.time.c_str(), files.stoc.c_str(), 0), 0);
    ASSERT_EQ(QSreadSMPSFile(again, files.core.c_str(), files.time.c_str(), files.stoc.c_str(), 0), 0);
    expectSame("SMPS");
    // Written from model and not from again, so that a loss in the first format can't pass into
    // the second.
    ASSERT_EQ(QSwriteSMPIFile(model, files.core.c_str(), files.time.c_str(), files.stoc.c_str()), 0);
    ASSERT_EQ(QSreadSMPIFile(again, files.core.c_str(), files.time.c_str(), files.stoc.c_str()), 0);
    expectSame("SMPI");
  }
}

TEST(ScenarioFiles, TheCoreAloneIsAModelWithValuesThatCanOccur) {
  FILES files;
  LOADED model, core;
  loadNewspapers(model);
  ASSERT_EQ(QSwriteSMPIFile(model, files.core.c_str(), files.time.c_str(), files.stoc.c_str()), 0);
  // The time and scenario files stay unread, so the demand has to have a number in the core
  // itself.
  ASSERT_EQ(QSreadMPIFile(core, files.core.c_str()), 0);
  ASSERT_EQ(QSoptimize(core, 0, nullptr), 0);
  double objective;
  ASSERT_EQ(QSgetInfo(core, ITEM_OBJECTIVE, &objective), 0);
  EXPECT_NEAR(objective, 4 * 50, 1e-9); // as many as are sold
}

TEST(ScenarioFiles, SayTheSameInSeveralWays) {
  struct CASE {
    const char* name;
    std::string stoc;
  };
  FILES files;
  // The core's 10 is replaced, added to or multiplied: 50, 10 + 40 and 10 * 5 are the same demand.
  for (const CASE& one :
       {CASE{"independent", "INDEP DISCRETE\n RHS SALE 50 LATER 0.2\n RHS SALE 60 LATER 0.3\n"
                            " RHS SALE 70 0.3\n RHS SALE 90 0.2\n"},
        CASE{"added",
             "INDEP DISCRETE ADD\n RHS SALE 40 0.2\n RHS SALE 50 0.3\n RHS SALE 60 0.3\n RHS SALE 80 0.2\n"},
        // What an outcome doesn't name is as in the first.
        CASE{"blocks",
             "BLOCKS DISCRETE\n BL DAY LATER 0.2\n RHS SALE 50\n SOLD PROFIT 10\n BL DAY LATER 0.3\n"
             " RHS SALE 60\n BL DAY LATER 0.3\n RHS SALE 70\n BL DAY LATER 0.2\n RHS SALE 90\n"},
        CASE{"scenarios", "SCENARIOS DISCRETE MULTIPLY\n SC A ROOT 0.2 NOW\n RHS SALE 5\n SC B A 0.3 LATER\n"
                          " RHS SALE 6\n SC C B 0.3 LATER\n RHS SALE 7\n SC D A 0.2 LATER\n RHS SALE 9\n"}}) {
    SCOPED_TRACE(one.name);
    files.write(CORE, TIME, "STOCH PAPERS\n" + one.stoc + "ENDATA\n");
    LOADED model;
    ASSERT_EQ(QSreadSMPSFile(model, files.core.c_str(), files.time.c_str(), files.stoc.c_str(), 0), 0);
    // Ordering 60 earns 150 at a demand of 50 and 240 otherwise: 0.2 * 150 + 0.8 * 240 = 222.
    // Knowing the demand gives 4 * 67 = 268, which is 46 more. Ordering the mean of 67 gives
    // 218.5, which is 3.5 less.
    expectMeasures({222, 268, 46, 218.5, 3.5}, solve(model), 1e-6);
  }
}

TEST(ScenarioFiles, NameTheLineThatIsWrong) {
  struct CASE {
    std::string time, stoc;
    int line;
  };
  const std::string head = "STOCH PAPERS\n";
  FILES files;
  // Lines count from 1 in the file at fault, the time file in the first case and the scenario file
  // in the others. A sum of 0.2 shows only once the section ends, hence the line of ENDATA.
  for (const CASE& one :
       {CASE{"TIME PAPERS\nPERIODS IMPLICIT\n COPIES PROFIT NOW\n SOLD NOROW LATER\n", "", 4},
        CASE{TIME, head + "INDEP DISCRETE\n RHS NOROW 50 LATER 1\n", 3},
        CASE{TIME, head + "INDEP DISCRETE\n RHS SALE 50 LATER 0.2\nENDATA\n", 4}, // sum 0.2
        CASE{TIME, head + "INDEP NORMAL\n RHS SALE 50 LATER -1\n", 3},
        CASE{TIME, head + "SCENARIOS DISCRETE\n SC A NOBODY 1 LATER\n", 3},
        CASE{TIME, head + "BLOCKS DISCRETE\n RHS SALE 50\n", 3},
        CASE{TIME, head + "INDEP DISCRETE\n RHS SALE 50 1\n", 3}}) { // no end
    SCOPED_TRACE(one.time + one.stoc);
    files.write(CORE, one.time, one.stoc);
    LOADED model;
    int line = 0;
    EXPECT_EQ(QSreadSMPSFile(model, files.core.c_str(), files.time.c_str(), files.stoc.c_str(), 0), ERR_FILE);
    EXPECT_EQ(QSgetFileError(model, &line, nullptr), 0);
    EXPECT_EQ(line, one.line);
  }
}
