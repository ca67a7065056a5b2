// Prints how many seconds it takes to generate a compiled model: bench_generate THREADS MODEL. bench/generate
// compares several numbers of threads.
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <string>

#include "engine/compiler/compiler.h"
#include "engine/core/option_state.h"
#include "engine/generator/generation.h"
#include "engine/session/environment.h"
#include "engine/session/model_text.h"
#include "tests/support/engine.h"

int main(int count, char* arguments[]) {
  if (count != 3) return 2;
  std::ifstream file(arguments[2]);
  Engine engine(int64_t{1} << 30);
  ENGINESTATE& state = engine.state;
  need(CREATEPERSA(state));
  state.options.NTHRDS = std::atoi(arguments[1]);
  need(LOADMODEL(state, std::string{std::istreambuf_iterator<char>(file), {}}));
  if (!COMPILE(state)) return 1;
  auto start = std::chrono::steady_clock::now();
  if (!GENMODEL(state, 0, nullptr)) return 1;
  std::printf("%.6f\n", std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
}
