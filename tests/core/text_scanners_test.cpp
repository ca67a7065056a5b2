/*
 * Checks the scanners that read a real number or an integer from a text, starting behind position
 * pos and going no further than a given end. They return a status, set the value and move pos to
 * the last character taken, so a caller can go on from there. Status 0 is success, 1 means no
 * usable number, and 2 a real number that is too large.
 */
#include <gtest/gtest.h>

#include "engine/core/text_scanners.h"
#include "tests/support/engine.h"

namespace {

TEST(TextScanners, ReadRealNumbers) {
  ENGINESTATE state;
  const double inf = ENGINEINF;
  struct {
    std::string text;
    int status;
    double value;
    int pos; // last character taken
  } cases[] = {{"12.5E2", 0, 1250, 6}, {"1e-3;", 0, 0.001, 4}, {"  .5", 0, 0.5, 4},
               {"7.", 0, 7, 2},        {"0.1", 0, 0.1, 3},     {"2E+", 0, 2, 1},
               {"3EX", 0, 3, 1},       {"0E400", 0, 0, 5},     {"1E-999", 0, 0, 6},
               {"1E999", 2, inf, 5},   {"1E308", 2, inf, 5},   {std::string(128, '0') + "5", 1, 0, 0},
               {"-3", 1, 0, 0},        {"1..5", 1, 0, 0},      {"E5", 1, 0, 0},
               {"   ", 1, 0, 0},       {"", 1, 0, 0}};
  // A refused text leaves pos at 0 and gives the value 0. An exponent without digits is left
  // unread: 2E+ gives 2 and stops at position 1.
  for (auto& c : cases) {
    int pos = 0;
    double value;
    EXPECT_EQ(TXT2NM(state, c.text, pos, int(c.text.size()), value), c.status) << c.text;
    EXPECT_EQ(pos, c.pos) << c.text;
    EXPECT_EQ(value, c.value) << c.text;
  }

  // In this mode an E ends the number, so 3E4 is read as 3.
  state.reader.SYNTAXMODE = true;
  int pos = 0;
  double value;
  EXPECT_EQ(TXT2NM(state, "3E4", pos, 3, value), 0);
  EXPECT_EQ(value, 3);
  EXPECT_EQ(pos, 1);
}

TEST(TextScanners, ReadIntegersUpToTheLargestOneAccepted) {
  int pos = 0, value;
  EXPECT_EQ(TXT2INT(" 42,", pos, 4, value), 0);
  EXPECT_EQ(value, 42);
  EXPECT_EQ(pos, 3);
  pos = 0;
  EXPECT_EQ(TXT2INT("2147483640", pos, 10, value), 0);
  EXPECT_EQ(value, 2147483640);
  pos = 0;
  // Ten digits can fit, as above, but here the tenth nine would exceed the limit; reading stops
  // after nine digits and still reports success.
  EXPECT_EQ(TXT2INT("99999999999", pos, 11, value), 0);
  EXPECT_EQ(value, 999999999);
  EXPECT_EQ(pos, 9);
  pos = 0;
  EXPECT_EQ(TXT2INT("X", pos, 1, value), 1);
}

} // namespace
