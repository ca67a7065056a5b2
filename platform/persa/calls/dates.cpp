// Dates and times of the Gregorian calendar.
#include "platform/persa/persa9.h"

#include <chrono>
#include <cmath>
#include <ctime>

using namespace persa;
using namespace std::chrono;

namespace {

constexpr double DAYSECONDS = 86400;

// Checks the parts together, so 29 February passes only in a leap year; hour 24, second 60 and a
// NaN are refused.
bool isValid(int year, int month, int day, int hour, int minute, double second) {
  return year_month_day(std::chrono::year(year), std::chrono::month(unsigned(month)),
                        std::chrono::day(unsigned(day)))
             .ok() &&
         hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60;
}

// Days since 1 January 1970, negative before it. The date must have passed isValid.
int dayNumber(int year, int month, int day) {
  return sys_days(year_month_day(std::chrono::year(year), std::chrono::month(unsigned(month)),
                                 std::chrono::day(unsigned(day))))
      .time_since_epoch()
      .count();
}

double secondOfDay(int hour, int minute, double second) {
  return hour * 3600.0 + minute * 60.0 + second;
}

// A null pointer means that the caller doesn't want this part. Both arguments must agree on
// NUMBER, hence the int casts at some calls.
template <class NUMBER>
void give(NUMBER* to, NUMBER value) {
  if (to) *to = value;
}

} // namespace

int QSdateSetBaseDate(int year, int month, int day) {
  // Every other function names its base date itself.
  return isValid(year, month, day, 0, 0, 0) ? 0 : int(ERR_VALUE);
}

int QSdateToday(int* year, int* month, int* day, int* hour, int* minute, double* second, int* weekday) {
  auto now = system_clock::now();
  // The clock is read once, so that the calendar parts and the fraction of a second added below
  // belong to the same moment.
  std::time_t whole = system_clock::to_time_t(floor<seconds>(now));
  std::tm local;
  if (!localtime_r(&whole, &local)) return ERR_VALUE;
  give(year, local.tm_year + 1900);
  give(month, local.tm_mon + 1);
  give(day, local.tm_mday);
  give(hour, local.tm_hour);
  give(minute, local.tm_min);
  give(second, local.tm_sec + duration<double>(now - floor<seconds>(now)).count());
  // tm_wday starts at Sunday; here Monday is 0 and Sunday (0 + 6) % 7 = 6.
  give(weekday, (local.tm_wday + 6) % 7);
  return 0;
}

int QSdateDiffSecs(int year1, int month1, int day1, int hour1, int minute1, double second1, int year2,
                   int month2, int day2, int hour2, int minute2, double second2, double* seconds) {
  if (!isValid(year1, month1, day1, hour1, minute1, second1) ||
      !isValid(year2, month2, day2, hour2, minute2, second2))
    return ERR_VALUE;
  // From 23:59:59 to 0:00:01 on the next day is 86400 + 1 - 86399 = 2 seconds; negative if the
  // second date is earlier.
  double days = dayNumber(year2, month2, day2) - dayNumber(year1, month1, day1);
  give(seconds,
       days * DAYSECONDS + secondOfDay(hour2, minute2, second2) - secondOfDay(hour1, minute1, second1));
  return 0;
}

int QSdateYmdhms(double seconds, int year, int month, int day, int hour, int minute, double second,
                 int* outYear, int* outMonth, int* outDay, int* outHour, int* outMinute, double* outSecond,
                 int* outWeekday) {
  if (!isValid(year, month, day, hour, minute, second)) return ERR_VALUE;
  double time = seconds + secondOfDay(hour, minute, second);
  // Rounding down keeps the time of day from going negative: one second before midnight is day -1
  // and 86399 seconds.
  double daysOn = std::floor(time / DAYSECONDS);
  time -= daysOn * DAYSECONDS;
  // Stays a double until its range is checked, as a huge or NaN shift has no int value.
  double number = dayNumber(year, month, day) + daysOn;
  // The calendar's years have 16 bits.
  if (!(std::abs(number) < 1e7)) return ERR_VALUE;
  sys_days date{days(int(number))};
  year_month_day parts(date);
  give(outYear, int(parts.year()));
  give(outMonth, int(unsigned(parts.month())));
  give(outDay, int(unsigned(parts.day())));
  give(outHour, int(time / 3600));
  // Leaves the seconds within the hour: 3661.5 gives 1 hour, then 61.5 gives 1 minute and 1.5
  // seconds.
  time -= int(time / 3600) * 3600.0;
  give(outMinute, int(time / 60));
  give(outSecond, time - int(time / 60) * 60.0);
  // ISO counts Monday as 1, so this gives 0 to 6 as in QSdateToday.
  give(outWeekday, int(weekday(date).iso_encoding()) - 1);
  return 0;
}

int QSdateIsLeapYear(int year) {
  return std::chrono::year(year).is_leap();
}
