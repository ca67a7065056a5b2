// Times how long it takes to generate compiled models, on one thread and on more:
//   bench/make-models FOLDER 8 && bin/bench_generate FOLDER/*.tmt
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <iterator>
#include <string>

#include "engine/commands/model_text.h"
#include "engine/compiler/compiler.h"
#include "engine/generator/generation.h"
#include "engine/solver/environment.h"
#include "tests/support/engine.h"

namespace {

double generate(const std::string& text, int threads) {
  using CLOCK = std::chrono::steady_clock;
  Engine engine(int64_t{1} << 30);
  auto& [work, state] = engine;
  CREATEPERSA(state);
  state.options.NTHRDS = threads;
  LOADMODEL(work, state, text);
  if (!COMPILE(work, state, 0)) return -1;
  CLOCK::time_point start = CLOCK::now();
  if (!GENMODEL(work, state, 0, nullptr)) return -1;
  return std::chrono::duration<double>(CLOCK::now() - start).count();
}

// The best of seven, each in a process of its own, which has to get its memory like the program.
double measure(const std::string& text, int threads, double* result) {
  double best = 1e9;
  for (int run = 1; run <= 7; run++) {
    if (pid_t child = fork(); child == 0) {
      *result = generate(text, threads);
      _exit(0);
    } else {
      waitpid(child, nullptr, 0);
    }
    best = std::min(best, *result);
  }
  return best;
}

} // namespace

int main(int count, char* files[]) {
  void* shared = mmap(nullptr, sizeof(double), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  for (int i = 1; i < count; i++) {
    std::ifstream file(files[i]);
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    std::printf("%s:", files[i]);
    double one = 0;
    for (int threads : {1, 2, 4, 8}) {
      double seconds = measure(text, threads, static_cast<double*>(shared));
      if (threads == 1) one = seconds;
      std::printf("  %d: %.3f s (%.1f)", threads, seconds, one / seconds);
      std::fflush(stdout);
    }
    std::printf("\n");
  }
}
