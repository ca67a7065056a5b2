/*
 * Formats numbers into fields of a given width and compares the result with the expected text
 * blank for blank. One engine state serves all cases, so each sets its own number of digits before
 * the call.
 */
#include <gtest/gtest.h>

#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "engine/session/value_fields.h"

TEST(ValueFields, PrintsNumbersAsReportsDo) {
  struct {
    double value;
    int digits;
    int width;
    // With this set, a number shown without an exponent ends in four blanks. 9999999.6 rounds to
    // 10000000 at seven digits, one digit too many, so it gets an exponent.
    bool align;
    const char* cell;
  } cases[] = {
      {3, 7, 20, true, "        3.000000    "},
      {-42.5, 7, 20, true, "       -42.50000    "},
      {0.25, 7, 20, false, "           0.2500000"},
      {0.05, 7, 20, true, "       0.5000000E-01"},
      {12345678, 7, 20, true, "       0.1234568E+08"},
      {1234567.4, 7, 20, true, "        1234567.    "},
      {-1e-12, 7, 20, true, "       0.0000000E+00"},
      {1.5e-9, 7, 20, true, "       0.1500000E-08"},
      {9999999.6, 7, 20, false, "       0.1000000E+08"},
      {0.099999996, 7, 20, false, "           0.1000000"},
      {9.9999996, 7, 20, false, "            10.00000"},
      {3, 1, 8, false, "      3."},
      {0.26, 1, 8, false, "     0.3"},
      {-12345678, 7, 14, true, "-0.1234568E+08"},
      {3, 7, 13, true, ""},
      {-1e307, 7, 20, true, "  -0.1000000+308    "},
      {1e200, 17, 24, false, " 0.99999999999999997+200"},
  };
  ENGINESTATE state;
  for (auto& c : cases) {
    state.options.PRECIS = c.digits;
    EXPECT_EQ(FORMATVALUEFIELD(state, c.value, c.width, c.align), c.cell) << c.value;
  }
}
