// Times the compiler on a million numbers of DATA and on a hundred thousand constraints without sets, and a
// plain split of the same texts into words and numbers for comparison.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <string>

#include "engine/compiler/compiler.h"
#include "engine/session/model_text.h"
#include "engine/session/release.h"
#include "tests/support/engine.h"

namespace {

double seconds() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

std::string dataModel(int count) {
  std::mt19937 random(1);
  std::string text =
      "SETS: S/1.." + std::to_string(count / 1000) + "/; T/1..1000/; ST( S, T): X; ENDSETS\nDATA:\nX =\n";
  for (int i = 0; i < count; ++i) {
    char number[32];
    std::snprintf(number, sizeof number, "%.4f%c", random() / 1e6, i % 10 == 9 ? '\n' : ' ');
    text += number;
  }
  return text + ";\nENDDATA\n";
}

std::string rowModel(int count) {
  std::string text;
  for (int i = 1; i <= count; ++i) {
    char row[128];
    std::snprintf(row, sizeof row, "[R%d] 3 * V%d + 2.5 * V%d - V%d <= %d;\n", i, i, i % count + 1,
                  i * 7LL % count + 1 > count ? 1 : int(i * 7LL % count + 1), i);
    text += row;
  }
  return text;
}

// What reading words and numbers costs by itself.
double splitTime(const std::string& text) {
  double start = seconds(), sum = 0;
  for (const char* p = text.c_str(); *p;) {
    char* end;
    if ((*p >= '0' && *p <= '9') || *p == '.') {
      sum += std::strtod(p, &end);
      p = end;
    } else if (std::isalpha(static_cast<unsigned char>(*p))) {
      while (std::isalnum(static_cast<unsigned char>(*p))) sum += *p++;
    } else {
      ++p;
    }
  }
  return sum == 0 ? 0 : seconds() - start;
}

// The best of three, as the first one also waits for the system to hand out memory.
void measure(const char* what, const std::string& text) {
  Engine engine(200 << 20);
  ENGINESTATE& state = engine.state;
  double best = 1e9;
  int code = 0;
  for (int run = 1; run <= 3; ++run) {
    need(RLSGENMODEL(state));
    need(LOADMODEL(state, text));
    RESETREADER(state);
    double start = seconds();
    int next = ST_BEGIN, errpos, proc;
    bool section, submodel = false, safe;
    while (code == 0 && !textEnded(state))
      code = COMPILER(state, next, errpos, section, proc, submodel, safe);
    best = std::min(best, seconds() - start);
  }
  std::printf("%-12s %5.1f MB  compiled in %.3f s, split in %.3f s%s\n", what, text.size() / 1e6, best,
              splitTime(text), code ? ", FAILED" : "");
}

} // namespace

int main() {
  measure("data", dataModel(1000000));
  measure("constraints", rowModel(100000));
}
