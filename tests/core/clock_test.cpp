/*
 * Checks calendar arithmetic and run times with fixed examples: day numbers and weekdays, stamps
 * in seconds from the start of the base year, and a clock that stands still once it is stopped.
 */
#include <gtest/gtest.h>

#include "engine/core/clock.h"
#include "engine/core/state.h"

namespace {

TEST(Clock, NumbersTheDays) {
  struct {
    // 1 March 1800 is day 1, and a Saturday is 6. Dates that don't exist, such as 29 February
    // 1900, give 0 for both.
    int day, year, month, number, weekday;
  } cases[] = {{1, 1800, 3, 1, 6},  {1, 2000, 1, 72990, 6}, {29, 2000, 2, 73049, 2},
               {29, 1900, 2, 0, 0}, {31, 2001, 4, 0, 0},    {1, 2001, 13, 0, 0}};
  for (auto& c : cases) {
    int weekday;
    EXPECT_EQ(DAYNUMBER(c.day, c.year, c.month, weekday), c.number);
    EXPECT_EQ(weekday, c.weekday);
  }
}

TEST(Clock, TurnsDatesIntoStampsAndBack) {
  ENGINESTATE state; // the base year is 2000
  double stamp;
  EXPECT_TRUE(YMDHMS2STAMP(state, {2001, 1, 1, 0, 0, 0.25}, stamp));
  // The leap year 2000 puts 366 days before this date.
  EXPECT_EQ(stamp, 366 * 86400 + 0.25);
  DATETIME date;
  EXPECT_TRUE(STAMP2YMDHMS(state, stamp, date));
  EXPECT_EQ(date.year, 2001);
  EXPECT_EQ(date.second, 0.25);
  EXPECT_EQ(date.weekday, 1);

  // A second that rounds up carries as far as it must, weekday included.
  EXPECT_TRUE(STAMP2YMDHMS(state, 366 * 86400 - 1e-6, date));
  EXPECT_EQ(date.year, 2001);
  EXPECT_EQ(date.day, 1);
  EXPECT_EQ(date.second, 0);
  EXPECT_EQ(date.weekday, 1);

  EXPECT_FALSE(YMDHMS2STAMP(state, {2001, 2, 29, 0, 0, 0}, stamp));
  EXPECT_FALSE(YMDHMS2STAMP(state, {2001, 1, 1, 0, 0, 60}, stamp));
  // A refused date leaves this mark in stamp. The f matters: 1e30 as a double is another value.
  EXPECT_EQ(stamp, 1e30f);
}

TEST(Clock, MeasuresARun) {
  ENGINESTATE state;
  CLOCKSTART(state);
  EXPECT_GE(CLOCKGETRUNTIME(state), 0);
  CLOCKSTOP(state);
  double run = CLOCKGETRUNTIME(state);
  // Stopping twice must not move the end of the run.
  CLOCKSTOP(state);
  EXPECT_EQ(CLOCKGETRUNTIME(state), run);
  CLOCKCLEAREND(state);
  EXPECT_GE(CLOCKGETRUNTIME(state), run);
}

} // namespace
