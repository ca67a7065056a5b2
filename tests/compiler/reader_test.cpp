/*
 * Checks the steps between a model text and its tokens. stream() loads a text, lets FILBUF fill
 * the buffer and makes its line marks readable, so that comments and spliced files can be compared
 * as plain strings. The token test uses stream() to fill the buffer and then calls SCANTOKEN on
 * it. The last test runs the whole compiler on texts of growing length, which shifts the place
 * where the buffer has to be refilled.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "engine/compiler/reader.h"
#include "engine/core/text_scanners.h"
#include "engine/session/model_text.h"
#include "tests/compiler/words.h"
#include "tests/support/engine.h"

namespace {

// What the scanner sees of a model text, a line marker shown as {n}.
std::string stream(Engine& engine, std::string_view text) {
  RESETREADER(engine.state);
  need(LOADMODEL(engine.state, text));
  FILBUF(engine.state);
  if (const int message = engine.state.reader.FAILURE) return "message " + std::to_string(message);
  const std::string& buffer = engine.state.reader.INPUTBUF;
  std::string shown;
  for (size_t i = 0; i < buffer.size(); ++i) {
    if (buffer[i] != LINEMARK) {
      shown += buffer[i];
      continue;
    }
    shown += "{" + std::to_string(CHR4TOINT(std::string_view(buffer).substr(i + 1, 4))) + "}";
    // A mark is six characters long: LINEMARK, four that hold the number, and one more. The loop's
    // own step adds the sixth.
    i += 5;
  }
  return shown;
}

TEST(Reader, MarksLinesAndTurnsCommentsIntoBlanks) {
  Engine engine;
  EXPECT_EQ(stream(engine, "X = 1; ! a note;\nY = 2;"), "{1}{1} X = 1; {2} Y = 2;");
  EXPECT_EQ(stream(engine, "A! over\nlines; B\n\n;"), "{1}{1} A{2}  B{4} ;");
  EXPECT_EQ(stream(engine, "@WRITE( 'no!t;e', \"it's!\");"), "{1}{1} @WRITE( 'no!t;e', \"it's!\");");
  // An apostrophe in a title opens no text that goes beyond its line.
  EXPECT_EQ(stream(engine, "TITLE Bob's;\n! x;A"), "{1}{1} TITLE Bob's;{2} A");
  engine.state.reader.SYNTAXMODE = true;
  // In this mode a comment ends with its line. Otherwise it would go on in search of a semicolon
  // and swallow ST.
  EXPECT_EQ(stream(engine, "MAX X ! note\n! all of it\nST"), "{1}{1} MAX X {3} ST");
}

TEST(Reader, SplicesIncludeFiles) {
  Engine engine;
  std::string path = testing::TempDir() + "reader_include_" + std::to_string(getpid());
  // The ~ ends what one @FILE takes: the first gets 1 2 3 4, the second goes on behind it with 5
  // 6. Line ends and the comment turn into blanks, and the file's lines add no marks.
  std::ofstream(path) << "1  2 ! note; 3\r\n\n4~ 5\n6\n";
  std::string whole = "{1}{1} A =  1 2 3 4 ; B =  5 6 ;";
  EXPECT_EQ(stream(engine, "A = @file( '" + path + "' ); B = @FILE( " + path + " );"), whole);
  EXPECT_EQ(stream(engine, "@WRITE( 'as @FILE( x)');"), "{1}{1} @WRITE( 'as @FILE( x)');");
  EXPECT_EQ(stream(engine, "@FILES( X)"), "{1}{1} @FILES( X)");
  EXPECT_EQ(stream(engine, "@FILE( 'x' y)"), "message 46");
  EXPECT_EQ(stream(engine, "@FILE( " + path + "x)"), "message 48");
  EXPECT_EQ(engine.state.errors.MSGBUF, path + "x");
}

TEST(Reader, ScansTokensLongestFirst) {
  Engine engine;
  CANDIDATES candidates;
  for (const char* text : {"!2", "!1", "<", "<=", "DATA ", "DATA:", "END ", "TITLE", "!4"})
    candidates.add({text, 0, 0});
  // Blanks inside a literal don't matter: "DATA :" is found as DATA: and "< =" as <=. ENDX and
  // TITLES must stay names although they begin like END and TITLE.
  std::string text = "DATA : DATA X ENDX END\nTITLES title < = <4.5 'a b' 'a\nb' ?";
  stream(engine, text);
  std::string found;
  SCANNED token;
  for (;;) {
    SCANTOKEN(engine.state, candidates, token);
    if (!token.found) break;
    found += token.found->text + ("[" + token.text) + "] ";
    token.text.clear();
  }
  EXPECT_EQ(found, "DATA:[] DATA [] !2[X] !2[ENDX] END [] !2[TITLES] TITLE[] <=[] <[] !1[] !4[a b] ");
  EXPECT_FALSE(token.ended);
  EXPECT_EQ(engine.state.reader.INPUTBUF[engine.state.reader.TOKENSTART - 1], '\'');
  EXPECT_EQ(engine.state.reader.CURLINE, 2);
}

// The buffer is refilled wherever it runs short: within a long text, or in front of a file that can't be
// read.
TEST(Reader, LosesNothingWhereTheBufferEnds) {
  const std::string longest(780, 'a');
  Engine engine;
  std::string before;
  // Six characters more in each round, from 0 to 3996, so the long text and the unreadable file
  // begin at a different offset each time.
  for (; before.size() < 4000; before += "N = 1;") {
    ASSERT_EQ(compile(engine, "CALC: " + before + "@WRITE( '" + longest + "'); ENDCALC"), 0) << before.size();
    ASSERT_EQ(compile(engine, before + "@FILE( '/')"), MSG_FILENOTREAD) << before.size(); // a folder
    ASSERT_EQ(engine.state.errors.MSGBUF, "/");
    ASSERT_EQ(compile(engine, before + "@FILE( '/') N = 2;"), MSG_FILENOTREAD) << before.size();
  }
}

} // namespace
