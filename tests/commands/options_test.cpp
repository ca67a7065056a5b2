/*
 * Sets options by name and checks three things together: the status returned, the mark that shows
 * a changed option, and the fields that the engine reads. The tests fill a state with the defaults
 * first, since marks and limits are judged from there.
 */
#include "engine/session/options.h"

#include "engine/core/option_state.h"

#include <cmath>

#include <gtest/gtest.h>

namespace {

TEST(Options, DefaultsLieWithinTheirLimits) {
  ENGINESTATE state;
  DEFAULTOPTIONS(state);
  // Options are numbered from 1. Setting each to its own default must be accepted and leave its
  // mark blank, so a default outside its limits fails here.
  for (int k = 1; k <= NOPTIONS; ++k) {
    const std::string name = OPTIONTABLE[k].name;
    const OPTIONVALUE value = OPTIONVALUEOF(state.options, k);
    EXPECT_EQ(FINDOPTION(state, name), k);
    EXPECT_EQ(SETOPTIONBYNAME(state, name, value.whole, value.real), OPTION_DONE) << name;
    EXPECT_EQ(OPTMARK(state.options, k), ' ') << name;
  }
}

// Limits are tried on both sides, as with HUGECOUNT and HUGECOUNT + 1. ILFTOL takes its value from
// the real part: 0 is refused there, 1 accepted and NAN refused. Names must match in case, so
// "hurdle" is unknown.
TEST(Options, SetByName) {
  const struct {
    const char* name;
    int whole;
    double real;
    int status;
  } cases[] = {
      {"LINLEN", 64, 0, OPTION_DONE},
      {"LINLEN", 801, 0, OPTION_REFUSED},
      {"WNLINE", HUGECOUNT, 0, OPTION_DONE},
      {"WNLINE", HUGECOUNT + 1, 0, OPTION_REFUSED},
      {"BASEYR", -1000000001, 0, OPTION_REFUSED},
      {"ILFTOL", 0, 0, OPTION_REFUSED},
      {"ILFTOL", 0, 1, OPTION_DONE},
      {"ILFTOL", 0, NAN, OPTION_REFUSED},
      {"HURDLE", 1, -5, OPTION_DONE},
      {"HURDLE", 2, 0, OPTION_REFUSED},
      {"hurdle", 0, 0, OPTION_UNKNOWN},
      {"TERSE", 1, 0, OPTION_UNKNOWN},
  };
  for (const auto& c : cases) {
    ENGINESTATE state;
    DEFAULTOPTIONS(state);
    EXPECT_EQ(SETOPTIONBYNAME(state, c.name, c.whole, c.real), c.status)
        << c.name << ' ' << c.whole << ' ' << c.real;
    // A refused or unknown setting must leave all options unmarked. An accepted value in the table
    // has to differ from its default, else no mark would appear.
    bool changed = false;
    for (int k = 1; k <= NOPTIONS; ++k) changed = changed || OPTMARK(state.options, k) != ' ';
    EXPECT_EQ(changed, c.status == OPTION_DONE) << c.name;
  }
}

TEST(Options, LiveFieldsFollow) {
  ENGINESTATE state;
  DEFAULTOPTIONS(state);
  EXPECT_EQ(SETOPTIONBYNAME(state, "HURDLE", 1, 7.5), OPTION_DONE);
  EXPECT_EQ(state.options.IHURDLE, 1);
  EXPECT_EQ(state.options.HURDLE, 7.5);
  // Written past SETOPTIONBYNAME, so DEFAULT must restore the field itself and not just undo
  // earlier settings by name.
  state.options.TERSEO = 2; // as the command TERSE does
  EXPECT_EQ(SETOPTIONBYNAME(state, "DEFAULT", 0, 0), OPTION_DONE);
  EXPECT_EQ(state.options.IHURDLE, 0);
  EXPECT_EQ(state.options.TERSEO, 0);
}

} // namespace
