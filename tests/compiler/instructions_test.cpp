#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "engine/commands/model_text.h"
#include "engine/compiler/compiler.h"
#include "engine/core/model_arrays.h"
#include "engine/executors/opcodes.h"
#include "tests/support/engine.h"

namespace {

void prepare(Engine& engine) {
  auto& [work, state] = engine;
  GROWOBJECTARRAYS(work, state);
  makeRoom(work, state, state.program.SUBMODELSETS, 1);
  makeRoom(work, state, state.program.SUBMODELSETN, 1);
  handles(work, state, state.program.SUBMODELSETS)[1] = {};
  ints(work, state, state.program.SUBMODELSETN)[1] = 0;
}

// Compiles a text unit by unit; the answer is the first error code.
int compile(Engine& engine, std::string_view text) {
  auto& [work, state] = engine;
  LOADMODEL(work, state, text);
  RESETREADER(state);
  int next = ST_BEGIN, errpos, proc, code = 0;
  bool section, submodel = false, safe;
  while (next != ST_END && code == 0 && !textEnded(work, state))
    code = COMPILER(work, state, next, errpos, section, proc, submodel, 0, safe);
  return code;
}

// The words, a real constant as {2}, without the line marks of line 1.
std::string words(Engine& engine) {
  auto code = ints(engine.work, engine.state, engine.state.program.INSTRLIST);
  std::ostringstream out;
  for (int i = 1; i <= engine.state.program.NUMINS; i++) {
    if (code[i] == OP_LINEMARK && code[i + 1] == 1) {
      i++;
      continue;
    }
    out << (out.tellp() > 0 ? " " : "") << code[i];
    int length = INSTRWORDS(code, i);
    if (code[i] == OP_PUSHN)
      out << " {" << REALCONSTANT(code, i + 1) << "}", i += 2;
    else
      while (--length > 0) out << " " << code[++i];
  }
  return out.str();
}

std::string compiled(std::string_view text) {
  Engine engine;
  prepare(engine);
  int code = compile(engine, text);
  return code > 0 ? "error " + std::to_string(code) : words(engine);
}

TEST(Instructions, Expressions) {
  const char* cases[][2] = {
      {"A = 2 * 3 + 4;", "-1 2 1 1 {2} 1 {3} 33 1 {4} 31 32 0 0"},
      {"A - B - C <= 0;", "-1 2 1 2 2 32 2 3 32 1 {0} 32 0 1"},
      {"-X ^ 2 >= 0;", "-1 2 1 21 1 {2} 35 1 {0} 32 0 -1"},
      {"MIN = #NOT# A #AND# (B + 1);", "-1 2 1 22 2 2 1 {1} 31 -15 44 42 0 -2"},
  };
  for (auto [text, expected] : cases) EXPECT_EQ(compiled(text), expected) << text;
}

} // namespace
