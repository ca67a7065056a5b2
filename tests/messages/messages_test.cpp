/*
 * Checks the message catalogue with a fresh engine in each test: the numbers ascend, the texts
 * come out filled in from the error state, and a second reason for stopping stays unprinted. The
 * catalogue tests read the texts through linesOf without printing them; the last test calls ERRMSH
 * and captures the standard output.
 */
#include <gtest/gtest.h>

#include "engine/core/name_tables.h"
#include "engine/messages/catalogue.h"
#include "engine/messages/display_names.h"
#include "engine/messages/errmsh.h"
#include "engine/messages/message_text.h"
#include "tests/support/engine.h"

namespace {

// A number that the catalogue does not hold gives an empty string, and one held twice would give
// both texts in a row.
std::string linesOf(Engine& engine, int number) {
  std::string text;
  for (int i = 0; i < NMESSAGES; ++i)
    if (MESSAGES[i].number == number)
      for (const std::string& line : MESSAGELINES(engine.state, MESSAGES[i].text)) text += line + "\n";
  return text;
}

TEST(Messages, AreWholeInAscendingOrder) {
  Engine engine;
  for (int i = 0; i < NMESSAGES; ++i) {
    // Strictly greater rules out duplicates, and the -1 lets the first message have the number 0.
    EXPECT_GT(MESSAGES[i].number, i > 0 ? MESSAGES[i - 1].number : -1);
    std::string text = linesOf(engine, MESSAGES[i].number);
    EXPECT_FALSE(text.empty()) << MESSAGES[i].number;
    EXPECT_EQ(text.find_first_of("{}"), text.npos) << text;
  }
}

TEST(Messages, FillInWhatTheCallerSupplies) {
  Engine engine;
  auto& errors = engine.state.errors;
  // Sets all three arguments and both texts each time, so that nothing of the case before shows in
  // the next. The arguments count from 1.
  auto with = [&](int a, int b, int c, const char* text) {
    errors.ERRARG[1] = a;
    errors.ERRARG[2] = b;
    errors.ERRARG[3] = c;
    errors.ERRTEXT = errors.MSGBUF = text;
  };
  // One number can give different lines: 182 names a line of the input when a is 57 and none when
  // it is 0, and 222 names a function for 6 but not for 0.
  struct {
    int number, a, b, c;
    const char *text, *lines;
  } cases[] = {
      {3, 0, 0, 0, "A LONG LINE",
       "  Overlength line, characters may have been lost off end.\n"
       "  Use carriage returns to break up over several input lines\n"
       "  so that line length does not exceed: 800\n\n A LONG LINE\n"},
      {29, 0, 7, 0, "",
       "  Invalid number of initialization values in a DATA/INIT/CALC\n"
       "  statement.  The required number of values is:           7.\n"},
      {63, 12, 0, 0, "",
       "  Model is ill defined.\n\n"
       "  Check for undefined indices and/or conditions in expression: \n    12\n"},
      {129, 10, 0, 0, "",
       "  The parameter value is not valid.\n  An integer value was expected in the range of:\n"
       "            0 to +inf.\n"},
      {167, 0, 4, 0, "", "  Incorrect number of ranges specified.\n"},
      {182, 0, 0, 0, "  ", "  Error in MPS, MPI or LP file.\n"},
      {182, 57, 0, 0, "BAD LINE",
       "  Error in MPS, MPI or LP file on line number:           57\n\n  Text of invalid line:\n BAD LINE\n"},
      {222, 0, 0, 0, "", "  A variable or row reference argument was expected\n"},
      {222, 6, 0, 0, "",
       "  A variable or row reference argument was expected\n  for the following function:\n     "
       "@SPSTDDEV()\n"},
      {231, 1000, 0, 5, "",
       "  Unable to set Persa API parameter:\n       id:         1000\n"
       "     type:          INT\n    value:            5\n"},
      {334, -1, 0, 0, "", "  No recourse variables assigned to at least one stage.\n"},
  };
  for (auto& c : cases) {
    with(c.a, c.b, c.c, c.text);
    EXPECT_EQ(linesOf(engine, c.number), c.lines) << c.number;
  }
}

TEST(Messages, TellOnceWhyWorkStopped) {
  Engine engine;
  engine.state.io.OUTSUPPRESS = 1; // a message speaks all the same
  testing::internal::CaptureStdout();
  ERRMSH(engine.state, MSG_INTERRUPT);
  ERRMSH(engine.state, MSG_TIMELIMIT);
  const std::string told = testing::internal::GetCapturedStdout();
  EXPECT_NE(told.find("A user interrupt occurred."), told.npos);
  EXPECT_EQ(told.find("time limit"), told.npos);
  // The second reason is still recorded, though it is not told, and the suppression is as the
  // caller left it.
  EXPECT_EQ(engine.state.errors.LASTERROR, MSG_TIMELIMIT);
  EXPECT_EQ(engine.state.io.OUTSUPPRESS, 1);
}

} // namespace
