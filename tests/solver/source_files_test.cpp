// A model is its text, the folder in which it is read, and its files.
#include <filesystem>
#include <fstream>

#include "engine/compiler/model_stages.h"
#include "engine/core/option_state.h"
#include "tests/support/solving_engine.h"

namespace fs = std::filesystem;

namespace {

// Two folders hold a limit.txt of their own, 4 in one and 50 in the other, so the objective tells
// which file a solve has read.
struct SourceFiles : testing::Test {
  SourceFiles() {
    for (const char* name : {"one", "two"}) fs::create_directories(folder / name);
    write("one", "4");
    write("two", "50");
    engine.state.options.MREGEN = 1;
  }
  ~SourceFiles() override { fs::remove_all(folder); }

  void write(const char* name, const char* text) { std::ofstream(folder / name / "limit.txt") << text; }

  // Solves the model as it stands in the folder.
  double solve(const char* name, const char* model) {
    // The folder is set before the solve, which finds limit.txt there.
    EXPECT_TRUE(LOADMODEL(engine.state, model));
    engine.state.text.FOLDER = folder / name;
    EXPECT_TRUE(SOLVER(engine.state, {}));
    return engine.state.solution.OBJVALUE;
  }
  bool holds() { return HOLDSSOLUTION(engine.state); }

  const fs::path folder = fs::path(testing::TempDir()) / ("sources" + std::to_string(getpid()));
  SolvingEngine engine;
};

// The same model, which takes its limit through @FILE in one case and through @TEXT in the other.
constexpr const char *INCLUDED = "DATA: L = @FILE( 'limit.txt'); ENDDATA MAX = X; X <= L;",
                     *LINKED = "DATA: L = @TEXT( 'limit.txt'); ENDDATA MAX = X; X <= L;";

} // namespace

TEST_F(SourceFiles, MakeAnotherModelWhenTheyChange) {
  for (const char* model : {INCLUDED, LINKED}) {
    write("one", "4");
    EXPECT_EQ(solve("one", model), 4);
    const size_t first = SOLVEDMODEL(engine.state);
    EXPECT_TRUE(holds());
    write("one", "30");
    // The solution is out of date as soon as the file changes, before any new solve.
    EXPECT_FALSE(holds());
    EXPECT_EQ(solve("one", model), 30);
    EXPECT_EQ(SOLVEDMODEL(engine.state), first) << "it is still the one of this text in this folder";
    engine.state.text.FOLDER = folder / "two";
    EXPECT_FALSE(holds());
    EXPECT_EQ(solve("two", model), 50);
    // The same text in another folder counts as another model.
    EXPECT_NE(SOLVEDMODEL(engine.state), first);
  }
}

TEST_F(SourceFiles, OfAnotherFolderCountEvenWhereOnlyTheTextDoes) {
  // With MREGEN at 0 a changed file alone doesn't lead to a new reading: the second solve still
  // gives 4 although the file says 30. Another folder does.
  engine.state.options.MREGEN = 0;
  EXPECT_EQ(solve("one", INCLUDED), 4);
  write("one", "30");
  EXPECT_EQ(solve("one", INCLUDED), 4);
  EXPECT_EQ(solve("two", INCLUDED), 50);
}
