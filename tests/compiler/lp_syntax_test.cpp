#include <gtest/gtest.h>

#include "engine/compiler/lp_syntax.h"
#include "engine/compiler/reader.h"
#include "engine/generator/release.h"
#include "engine/session/model_text.h"
#include "engine/session/title.h"
#include "tests/compiler/words.h"
#include "tests/support/engine.h"

namespace {

std::string compiled(Engine& engine, std::string_view text) {
  auto& [work, state] = engine;
  RLSGENMODEL(work, state);
  LOADMODEL(work, state, text);
  RESETREADER(state);
  state.reader.SYNTAXMODE = true;
  int next = 1, errpos, code = 0;
  while (code == 0 && !textEnded(work, state)) code = COMPILELP(work, state, next, errpos);
  return code > 0 ? "error " + std::to_string(code) : words(engine);
}

TEST(LpSyntax, CompilesRowsAndDeclarations) {
  struct {
    const char* text;
    const char* words;
  } cases[] = {
      {"MAX 2X - Y S.T. X + Y >= -5 END", "-1 1 {2} 2 1 33 2 2 32 0 2 -1 2 1 2 2 31 1 {5} 21 32 0 -1"},
      {"minimize X subject to ROW1) -X - 2 Y < 4 7) X = 1 END",
       "-1 2 1 0 -2 -1 -7 1 2 1 21 1 {2} 2 2 33 32 1 {4} 32 0 1 -1 2 1 1 {1} 32 0 0"},
      {"MAX 0 X + MAXCAP ST MAXCAP <= 3 END", "-1 2 1 0 2 -1 2 1 1 {3} 32 0 1"},
      {"MAX X + Y ST END FREE X INTEGER 2 SUB Y 4 SLB Y -4",
       "-1 2 1 2 2 31 0 2 -1 2 1 -10 0 3 -1 2 1 -11 0 3 2 2 -11 0 3 "
       "-1 2 2 1 {4} -14 0 3 -1 2 2 1 {-4} -13 0 3"},
      {"MAX 2E1 ST E1 <= -1.5E+1 END SUB E1 2E1", // the first is a variable
       "-1 1 {2} 2 1 33 0 2 -1 2 1 1 {15} 21 32 0 1 -1 2 1 1 {20} -14 0 3"},
      {"MIN 0 X ST 0 X >= -3 END", "-1 1 {0} 0 -2 -1 1 {0} 1 {3} 21 32 0 -1"},
      {"MAX X ST X <= 1 <= 2 END", "error 1"},
      {"MAX X <= 1 END", "error 12"},
      {"MAX X ST X) X <= 1 END", "error 27"},
      {"MAX X ST END GIN 2", "error 1"},
      {"MAX X ST END SUB 2", "error 1"},
  };
  for (auto [text, expected] : cases) {
    Engine engine;
    EXPECT_EQ(compiled(engine, text), expected) << text;
  }
}

TEST(LpSyntax, TakesTheRestOfItsLineAsTitle) {
  Engine engine;
  EXPECT_EQ(compiled(engine, "TITLE A mix; of 3 ! feeds\nMIN X\nST\nEND"), "-1 -16 2 2 1 -16 3 0 -2");
  EXPECT_EQ(GETTITLE(engine.work, engine.state), "A mix; of 3");
}

} // namespace
