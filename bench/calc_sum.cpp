// Sums over 10,000,000 members in a CALC section, against the same loops in C++.
#include <algorithm>
#include <chrono>
#include <cstdio>

#include "engine/executors/XECUTES_P.h"
#include "tests/support/sample_program.h"

namespace {
constexpr int MEMBERS = 10'000'000;

// Takes the least wall-clock time of three runs, as a disturbance from outside can only lengthen a
// run. The start value of 1e9 gives way to the first measurement.
template <class RUN>
double seconds(RUN run) {
  double best = 1e9;
  for (int i = 0; i < 3; ++i) {
    const auto start = std::chrono::steady_clock::now();
    run();
    best = std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  }
  return best;
}
} // namespace

int main() {
  SampleProgram program(MEMBERS * int64_t(12));
  ENGINESTATE& state = program.state;
  // PROD now has MEMBERS members, each with PRICE, CAP and X.
  need(SIZEBLK(state, state.vars.VARPOINT, 3 * int64_t(MEMBERS) + 1));
  need(SIZEBLK(state, state.vars.VARSTATE, 1000));
  program.put(state.sets.SETMEMBERCOUNT, {MEMBERS, 0});
  auto value = reals(state, state.vars.VARPOINT);
  // Element 1 is for the result, and the members follow from element 2 on with PRICE, CAP and X
  // side by side: the first gets 2, 3 and 4, the second 5, 6 and 0. These are whole numbers, so
  // the sums stay exact in a double.
  for (int i = 1; i <= 3 * MEMBERS + 1; ++i) value[i] = i % 7;

  // The text is only printed. The words are what the machine runs and the loop is its yardstick,
  // so a change to one of the three needs the same change in the others.
  struct {
    const char *text, *words;
    double (*loop)(const double* x);
  } cases[] = {
      {"@SUM( PROD( I): X( I))", "5 1 6 1 top: 7 @end -16 1 -59 4 1 -58 3 3 1 31 8 @top end: 10",
       [](const double* x) {
         double sum = 0;
         for (int i = 0; i < MEMBERS; ++i) sum += x[3 * i + 2];
         return sum;
       }},
      {"@SUM( PROD( I): PRICE( I) * X( I))",
       "5 1 6 1 top: 7 @end -16 1 -59 4 1 -58 3 1 1 -59 4 1 -58 3 3 1 33 31 8 @top end: 10",
       [](const double* x) {
         double sum = 0;
         for (int i = 0; i < MEMBERS; ++i) sum += x[3 * i] * x[3 * i + 2];
         return sum;
       }},
      {"@SUM( PROD( I) | CAP( I) #GT# 2: X( I))",
       "5 1 6 1 top: 7 @end -16 1 -5 -59 4 1 -58 3 2 1 1 {2} 41 -4 9 @top -59 4 1 -58 3 3 1 31 8 @top end: "
       "10",
       [](const double* x) {
         double sum = 0;
         for (int i = 0; i < MEMBERS; ++i)
           if (x[3 * i + 1] > 2) sum += x[3 * i + 2];
         return sum;
       }},
  };
  for (auto& c : cases) {
    program.load({std::string("-1 -16 1 2 1 ") + c.words + " -15 44 32 0 0"});
    double expected = 0;
    // The loop counts from the first PRICE, hence the address of element 2.
    const double plain = seconds([&] { expected = c.loop(&reals(state, state.vars.VARPOINT)[2]); });
    int status = 0;
    const double machine = seconds([&] { status = XECUTEPROC(state, 1, state.program.NUMINS); });
    // An exact comparison is right here, because the order of adding cannot change a sum of small
    // whole numbers.
    const bool right = status == 0 && reals(state, state.vars.VARPOINT)[1] == expected;
    std::printf("%-42s C++ %.3f s, CALC %.3f s, factor %.1f%s\n", c.text, plain, machine, machine / plain,
                right ? "" : "  WRONG");
  }
}
