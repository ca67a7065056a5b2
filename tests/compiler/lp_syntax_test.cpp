/*
 * Feeds short linear models to COMPILELP and compares the instruction code, spelled as words, with
 * the expected string. compiled() empties the engine's model, loads the text, switches the reader
 * to SYNTAXMODE and compiles until the text ends or a code other than 0 comes back. A positive
 * code turns the answer into "error n". Each case has its own Engine, so the variables are
 * numbered from 1 again.
 */
#include <gtest/gtest.h>

#include "engine/compiler/lp_syntax.h"
#include "engine/compiler/reader.h"
#include "engine/session/model_text.h"
#include "engine/session/release.h"
#include "engine/session/title.h"
#include "tests/compiler/words.h"
#include "tests/support/engine.h"

namespace {

std::string compiled(Engine& engine, std::string_view text) {
  ENGINESTATE& state = engine.state;
  need(RLSGENMODEL(state));
  need(LOADMODEL(state, text));
  RESETREADER(state);
  state.reader.SYNTAXMODE = true;
  int next = 1, errpos, code = 0;
  while (code == 0 && !textEnded(state)) code = COMPILELP(state, next, errpos);
  // A negative code ends the loop as well, but then the words compiled so far are the answer.
  return code > 0 ? "error " + std::to_string(code) : words(engine);
}

TEST(LpSyntax, CompilesRowsAndDeclarations) {
  struct {
    const char* text;
    // A row is left side, right side, SUB, then ENDROW with its type: -1 for >=, 0 for =, 1 for
    // <=, 2 for MAX, -2 for MIN, 3 for declarations. A term with factor 0 leaves no PUSHV, yet its
    // variable is numbered: in MAX 0 X + MAXCAP the objective is PUSHV 2, and FREE X refers to 1.
    const char* words;
  } cases[] = {
      {"MAX 2X - Y S.T. X + Y >= -5 END", "BEGROW PUSHN {2} PUSHV 1 MUL PUSHV 2 SUB ENDROW 2 BEGROW PUSHV "
                                          "1 PUSHV 2 ADD PUSHN {5} NEGATE SUB ENDROW -1"},
      {"minimize X subject to ROW1) -X - 2 Y < 4 7) X = 1 END",
       "BEGROW PUSHV 1 ENDROW -2 BEGROW ROWNAME 1 PUSHV 1 NEGATE PUSHN {2} PUSHV 2 MUL SUB PUSHN {4} SUB "
       "ENDROW 1 BEGROW PUSHV 1 PUSHN {1} SUB ENDROW 0"},
      {"MAX 0 X + MAXCAP ST MAXCAP <= 3 END FREE X",
       "BEGROW PUSHV 2 ENDROW 2 BEGROW PUSHV 2 PUSHN {3} SUB ENDROW 1 BEGROW PUSHV 1 FREE ENDROW 3"},
      {"MAX X + Y ST END FREE X INTEGER 2 SUB Y 4 SLB Y -4",
       "BEGROW PUSHV 1 PUSHV 2 ADD ENDROW 2 BEGROW PUSHV 1 FREE ENDROW 3 BEGROW PUSHV 1 BIN ENDROW 3 "
       "BEGROW PUSHV 2 BIN ENDROW 3 BEGROW PUSHV 2 PUSHN {4} SUBND ENDROW 3 BEGROW PUSHV 2 PUSHN {-4} SLBND "
       "ENDROW 3"},
      {"MAX 2E1 ST E1 <= -1.5E+1 END SUB E1 2E1", // the first is a variable
       "BEGROW PUSHN {2} PUSHV 1 MUL ENDROW 2 BEGROW PUSHV 1 PUSHN {15} NEGATE SUB ENDROW 1 BEGROW PUSHV "
       "1 PUSHN {20} SUBND ENDROW 3"},
      {"MIN 0 X ST 0 X >= -3 END", "BEGROW PUSHN {0} ENDROW -2 BEGROW PUSHN {0} PUSHN {3} NEGATE SUB "
                                   "ENDROW -1"},
      {"MAX X ST X <= 1 <= 2 END", "error 11"},
      {"MAX X <= 1 END", "error 22"},
      {"MAX X ST X) X <= 1 END", "error 37"},
      {"MAX X ST END GIN 2", "error 11"},
      {"MAX X ST END SUB 2", "error 11"},
  };
  for (auto [text, expected] : cases) {
    Engine engine;
    EXPECT_EQ(compiled(engine, text), expected) << text;
  }
}

// The title keeps its semicolon and ends in front of the comment.
TEST(LpSyntax, TakesTheRestOfItsLineAsTitle) {
  Engine engine;
  EXPECT_EQ(compiled(engine, "TITLE A mix; of 3 ! feeds\nMIN X\nST\nEND"), "BEGROW LINEMARK 2 PUSHV 1 "
                                                                           "LINEMARK 3 ENDROW -2");
  EXPECT_EQ(GETTITLE(engine.state), "A mix; of 3");
}

} // namespace
