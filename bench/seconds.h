// How long this process has worked: others on the machine do not count.
#pragma once

#include <ctime>

inline double seconds() {
  timespec time;
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
  return time.tv_sec + time.tv_nsec * 1e-9;
}
