/*
 * Turns calendar dates into seconds since the base year and back, reads the local wall clock, and
 * times a run. The QSdate calls do the calendar arithmetic, and seconds pass through
 * NORMALIZEDATETIME, so that rounding up to 60 carries into the next minute. The run clock lives
 * in state.host: RUNSTART is a monotonic time, and RUNEND and RUNTIME are -1 while the run goes
 * on. CLOCKSTART has to come first, since run times are counted from its RUNSTART.
 */
#include "engine/core/clock.h"

#include <chrono>
#include <cmath>

#include "engine/core/option_state.h"
#include "engine/core/state.h"
#include "platform/persa/persa9.h"

using namespace std::chrono;

namespace {

constexpr double NODATE = 1e30f;

int daysIn(int year, int month) {
  constexpr int DAYS[13] = {0, 31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
  return month == 2 && QSdateIsLeapYear(year) ? 29 : DAYS[month];
}

std::tm localTime(int& millisecond) {
  auto now = system_clock::now();
  // Rounded down explicitly, so that the second and the millisecond belong to the same reading of
  // the clock.
  std::time_t seconds = system_clock::to_time_t(floor<std::chrono::seconds>(now));
  millisecond = int(duration_cast<milliseconds>(now.time_since_epoch()).count() % 1000);
  std::tm local{};
  localtime_r(&seconds, &local);
  return local;
}

} // namespace

// Each field carries one unit at most, so only the second may be too large on entry.
// 23:59:59.999996 on December 31 rounds to 60 and carries through to 0:00:00 on January 1; the
// weekday is left to the caller.
void NORMALIZEDATETIME(DATETIME& date) {
  date.second = std::trunc(date.second * 1e5 + 0.5) / 1e5;
  if (date.second < 60) return;
  date.second -= 60;
  if (++date.minute < 60) return;
  date.minute = 0;
  if (++date.hour < 24) return;
  date.hour = 0;
  if (++date.day <= daysIn(date.year, date.month)) return;
  date.day = 1;
  if (++date.month <= 12) return;
  date.month = 1;
  ++date.year;
}

double TIMESTAMPNOW(const ENGINESTATE& state) {
  DATETIME now;
  (void)QSdateToday(&now.year, &now.month, &now.day, &now.hour, &now.minute, &now.second, &now.weekday);
  double stamp;
  return YMDHMS2STAMP(state, now, stamp) ? stamp : NODATE;
}

bool YMDHMS2STAMP(const ENGINESTATE& state, const DATETIME& date, double& stamp) {
  stamp = NODATE;
  // The negated test of the seconds also turns away NaN.
  if (date.month < 1 || date.month > 12 || date.day < 1 || date.day > 31 || date.hour < 0 || date.hour > 23 ||
      date.minute < 0 || date.minute > 59 || !(date.second >= 0 && date.second < 60))
    return false;
  DATETIME to = date;
  NORMALIZEDATETIME(to);
  double seconds;
  if (QSdateDiffSecs(state.options.BASEYR, 1, 1, 0, 0, 0, to.year, to.month, to.day, to.hour, to.minute,
                     to.second, &seconds) != 0)
    return false;
  stamp = seconds;
  return true;
}

bool STAMP2YMDHMS(const ENGINESTATE& state, double stamp, DATETIME& date) {
  date = DATETIME();
  if (QSdateYmdhms(stamp, state.options.BASEYR, 1, 1, 0, 0, 0, &date.year, &date.month, &date.day, &date.hour,
                   &date.minute, &date.second, &date.weekday) != 0)
    return false;
  ++date.weekday;
  int day = date.day;
  NORMALIZEDATETIME(date);
  // A carry past midnight moves the weekday on as well: 3 becomes 4, and 7 becomes 1.
  if (date.day != day) date.weekday = date.weekday % 7 + 1;
  return true;
}

int DAYNUMBER(int day, int year, int month, int& weekday) {
  weekday = 0;
  year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                      std::chrono::day(unsigned(day))};
  if (year < 1800 || year > 32767 || !date.ok()) return 0;
  weekday = int(std::chrono::weekday(sys_days(date)).iso_encoding());
  // March 1, 1800 itself is day 1.
  return int((sys_days(date) - sys_days(1800y / March / 1)).count()) + 1;
}

int DATETODAY() {
  int millisecond, weekday;
  std::tm now = localTime(millisecond);
  return DAYNUMBER(now.tm_mday, now.tm_year + 1900, now.tm_mon + 1, weekday);
}

int CLOCKHUNDREDTHS() {
  int millisecond;
  std::tm now = localTime(millisecond);
  return (now.tm_hour * 3600000 + now.tm_min * 60000 + now.tm_sec * 1000 + millisecond) / 10;
}

double CLOCKSECONDS() {
  return CLOCKHUNDREDTHS() * 0.01;
}

double MONOTONICSECONDS() {
  return duration<double>(steady_clock::now().time_since_epoch()).count();
}

void CLOCKSTART(ENGINESTATE& state) {
  state.host.RUNSTART = MONOTONICSECONDS();
  CLOCKCLEAREND(state);
}

void CLOCKSTOP(ENGINESTATE& state) {
  HOSTSTATE& host = state.host;
  // Only the first stop counts, until CLOCKCLEAREND or CLOCKSTART sets -1 again.
  if (host.RUNEND != -1) return;
  host.RUNEND = MONOTONICSECONDS();
  host.RUNTIME = host.RUNEND - host.RUNSTART;
}

void CLOCKCLEAREND(ENGINESTATE& state) {
  state.host.RUNEND = state.host.RUNTIME = -1;
}

CLOCKHELD::CLOCKHELD(ENGINESTATE& state)
    : state_(state), start_(state.host.RUNSTART), since_(MONOTONICSECONDS()) {}

CLOCKHELD::~CLOCKHELD() {
  // Moves the start by the time held: start 100, held from 130 to 150, gives 120, so the run
  // stands at 30 as before.
  state_.host.RUNSTART = start_ + MONOTONICSECONDS() - since_;
}

double CLOCKGETRUNTIME(const ENGINESTATE& state) {
  return state.host.RUNTIME != -1 ? state.host.RUNTIME : MONOTONICSECONDS() - state.host.RUNSTART;
}
