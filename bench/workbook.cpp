// Times a workbook: reads a range, or writes numbers into it and saves the file. Prints processor seconds and
// the megabytes that the program has taken.
#include <sys/resource.h>

#include <cstdio>
#include <cstring>

#include "platform/spreadsheet/workbook.h"

int main(int count, char** arguments) {
  if (count != 4) return std::puts("usage: bench_workbook read|write FILE RANGE"), 2;
  WORKBOOK book;
  CELLRANGE range;
  std::vector<CELL> cells;
  if (!book.open(arguments[2]) || book.find(arguments[3], range) != WORKBOOK::FOUND) return 1;
  if (std::strcmp(arguments[1], "read") == 0) {
    if (!book.read(range, cells)) return 1;
  } else {
    for (int i = 0; i < range.rows * range.columns; ++i) cells.emplace_back(i * 0.25);
    if (!book.write({{arguments[3], range, cells}}) || !book.save()) return 1;
  }
  rusage used;
  getrusage(RUSAGE_SELF, &used);
  auto seconds = [](const timeval& time) { return time.tv_sec + time.tv_usec * 1e-6; };
  std::printf("%.3f %ld\n", seconds(used.ru_utime) + seconds(used.ru_stime), used.ru_maxrss / 1024);
}
