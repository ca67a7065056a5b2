// Times Clp alone, with its defaults, on a linear model in an MPS file: filling a Clp model with its arrays
// and solving it, the least of three runs in processor seconds.
#include <algorithm>
#include <cstdio>
#include <ctime>

#include <ClpSimplex.hpp>
#include <ClpSolve.hpp>

int main(int count, char** arguments) {
  ClpSimplex model;
  model.setLogLevel(0);
  if (count != 2 || model.readMps(arguments[1]) != 0) return 1;
  double least = 1e9;
  for (int run = 0; run < 3; ++run) {
    std::clock_t start = std::clock();
    ClpSimplex copy(model);
    ClpSolve options;
    copy.initialSolve(options);
    least = std::min(least, double(std::clock() - start) / CLOCKS_PER_SEC);
  }
  std::printf("%.3f\n", least);
}
