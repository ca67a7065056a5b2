/*
 * Checks the listing of a program's instructions, line by line against a text file. The sample
 * program is written with labels and names, loaded into an engine state and listed into a file by
 * way of DIVERTFILE. The file is closed and then compared with the expected lines.
 */
#include "engine/executors/code_listing.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/core/files.h"
#include "tests/support/sample_program.h"

namespace {

TEST(CodeListing, NamesOperandsAndGoesOnBehindUnknownCodes) {
  SampleProgram program;
  program.load(
      {"BEGROW ROWNAME 2 SETUP 1 top: GETNEXT @end PUSHN {2.5} BEGSUBSCR PUSHX 1 ENDSUBSCR PUSHS 2 1 SUB "
       "ENDROW 1 GOTO @top end: POPSET PUSHSTR 'abc' WRITE 1 999 SOLVE 0"});
  const std::string name = testing::TempDir() + "listing_" + std::to_string(getpid());
  // The listing goes to the unit set in DIVERTFILE; the same unit is kept to close the file, which
  // must happen before it is read.
  int unit = program.state.io.DIVERTFILE = FOPENC(program.state, name, FILE_WRITE);
  LISTCODE(program.state, program.state.program.INSTRLIST, 1, program.state.program.NUMINS);
  ASSERT_TRUE(FCLOSEC(program.state, unit));

  // The number in front is the position of the instruction's first word. A jump counts from its
  // operand: GETNEXT at 6 has its operand at 7, and 7 + 16 = 23; GOTO has it at 22, and 22 - 16 =
  // 6. The unknown 999 takes one word, so SOLVE follows at 30.
  const char* expected[] = {
      "         1)   BEGROW",
      "         2)   ROWNAME        LIM",
      "         4)   SETUP          PROD",
      "         6)   GETNEXT             16   *****>     23",
      "         8)   PUSHN             2.50000000E+00",
      "        11)   BEGSUBSCR",
      "        12)   PUSHX                1",
      "        14)   ENDSUBSCR",
      "        15)   PUSHS                2   PROD",
      "        18)   SUB",
      "        19)   ENDROW               LT",
      "        21)   GOTO               -16   *****>      6",
      "        23)   POPSET",
      "        24)   PUSH STR       abc",
      "        27)   WRITE                1",
      "        29)   999",
      "        30)   SOLVE",
  };
  std::ifstream in(name);
  std::string line;
  for (const char* text : expected) {
    ASSERT_TRUE(std::getline(in, line));
    EXPECT_EQ(line, text);
  }
  // Nothing may follow the last instruction.
  EXPECT_FALSE(std::getline(in, line));
}

} // namespace
