/*
 * Loads texts into the engine's model store and reads the lines back by number, to check how a
 * text is split, compared, replaced and partly deleted. Most tests give each case a fresh engine.
 * The others load twice into one engine, since they are about what the second load keeps or
 * removes.
 */
#include "engine/session/model_text.h"

#include <gtest/gtest.h>

#include "tests/support/engine.h"

namespace {

std::vector<std::string> lines(Engine& engine) {
  std::vector<std::string> all;
  for (int k = 1; k <= engine.state.text.NLINES; ++k) all.push_back(MODELLINE(engine.state, k));
  return all;
}

// Carriage returns before a line feed belong to one line end: "A\r\r\nB" has two lines, but
// "A\r\n\r\nB" has an empty one between them. An end behind the last line opens another, so
// "A\nB\n" has three, while an empty text has none. A zero byte ends the text.
TEST(ModelText, SplitsAtEveryKindOfLineEnd) {
  const struct {
    std::string text;
    std::vector<std::string> lines;
  } cases[] = {
      {"A\r\nB", {"A", "B"}},
      {"A\r\r\nB", {"A", "B"}},
      {"A\nB\n", {"A", "B", ""}},
      {"A\r\n\r\nB", {"A", "", "B"}},
      {"\tA", {" A"}},
      {"A\u2028B\u2029C\u00a0D", {"A", "B", "C D"}},
      {std::string("A\0B", 3), {"A"}},
      {"", {}},
  };
  for (const auto& c : cases) {
    Engine engine;
    need(LOADMODEL(engine.state, c.text));
    EXPECT_EQ(lines(engine), c.lines) << testing::PrintToString(c.text);
  }
}

TEST(ModelText, KeepsItsBlocksWhenTheSameTextIsLoaded) {
  Engine engine;
  need(LOADMODEL(engine.state, "X=1;\r\nEND\r\n"));
  // The same handle afterwards shows that the block was kept, although the two texts differ in
  // their line ends.
  int handle = engine.state.text.HCHARS.handle;
  need(LOADMODEL(engine.state, "X=1;\nEND\n"));
  EXPECT_EQ(engine.state.text.HCHARS.handle, handle);
  EXPECT_TRUE(SAMEMODELTEXT(engine.state, "X=1;\nEND\n"));
  EXPECT_FALSE(SAMEMODELTEXT(engine.state, "X=1;\nEND"));
}

// Else a script would go on with a model that its user has replaced.
TEST(ModelText, IsGoneWhenANewOneDoesNotFit) {
  Engine engine(2000);
  need(LOADMODEL(engine.state, "X=1;"));
  // A value that the load must overwrite: it has to leave 0 even though it fails.
  engine.state.errors.LASTERROR = -1;
  EXPECT_FALSE(LOADMODEL(engine.state, std::string(9000, 'Y')));
  EXPECT_EQ(engine.state.errors.LASTERROR, 0);
  EXPECT_TRUE(lines(engine).empty());
}

// Both ends are included and cut to the lines there are: 0 to 9 removes all three, 3 to 9 just
// "C", and 3 to 2 nothing. The hidden mark is cleared only when no line is left.
TEST(ModelText, DeletesARange) {
  const struct {
    int first, last;
    std::vector<std::string> left;
  } cases[] = {{0, 9, {}}, {2, 2, {"A", "C"}}, {3, 9, {"A", "B"}}, {3, 2, {"A", "B", "C"}}};
  for (const auto& c : cases) {
    Engine engine;
    need(LOADMODEL(engine.state, "A\nB\nC"));
    engine.state.text.MODELHIDDEN = 2;
    DELETELINES(engine.state, c.first, c.last);
    EXPECT_EQ(lines(engine), c.left) << c.first << " to " << c.last;
    EXPECT_EQ(engine.state.text.MODELHIDDEN, c.left.empty() ? 0 : 2);
  }
}

} // namespace
