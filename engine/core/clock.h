// Dates as time stamps (seconds since the base year began, option BASEYR), the system clock, and the run
// clock that measures one solve.
#pragma once

struct ENGINESTATE;

struct DATETIME {
  int year = 1, month = 1, day = 1, hour = 1, minute = 1;
  double second = 1;
  int weekday = 1; // 1 = Monday
};

double TIMESTAMPNOW(const ENGINESTATE& state);
[[nodiscard]] bool YMDHMS2STAMP(const ENGINESTATE& state, const DATETIME& date,
                                double& stamp); // false: no such date, 1e30
[[nodiscard]] bool STAMP2YMDHMS(const ENGINESTATE& state, double stamp, DATETIME& date);
void NORMALIZEDATETIME(DATETIME& date);

int DAYNUMBER(int day, int year, int month, int& weekday); // days since March 1, 1800; 0: no such date
int DATETODAY();
int CLOCKHUNDREDTHS(); // since midnight
double CLOCKSECONDS(); // since midnight, to the hundredth

double MONOTONICSECONDS(); // from no particular moment

void CLOCKSTART(ENGINESTATE& state);
void CLOCKSTOP(ENGINESTATE& state);
void CLOCKCLEAREND(ENGINESTATE& state);           // counts on from its start
double CLOCKGETRUNTIME(const ENGINESTATE& state); // seconds so far, or of the finished run

// A question to the user: the time until it is answered belongs to no run.
class CLOCKHELD {
public:
  explicit CLOCKHELD(ENGINESTATE& state);
  ~CLOCKHELD();
  CLOCKHELD(const CLOCKHELD&) = delete;

private:
  ENGINESTATE& state_;
  double start_, since_;
};
