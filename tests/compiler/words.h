// Compiles texts, and gives their instruction code as words, for tests that compare it.
#pragma once

#include <sstream>
#include <string>

#include "engine/compiler/compiler.h"
#include "engine/executors/opcodes.h"
#include "engine/session/model_text.h"
#include "engine/session/release.h"
#include "tests/support/engine.h"
#include "tests/support/opcode_names.h"

// Unit by unit; the answer is the first message.
inline int compile(Engine& engine, std::string_view text) {
  ENGINESTATE& state = engine.state;
  need(RLSGENMODEL(state));
  need(LOADMODEL(state, text));
  RESETREADER(state);
  int next = ST_BEGIN, errpos, proc, message = 0;
  bool section, submodel = false, safe;
  while (next != ST_END && message == 0 && !textEnded(state))
    message = COMPILER(state, next, errpos, section, proc, submodel, safe);
  return message;
}

// The words behind `from`; reals in braces, without the marks of line 1.
inline std::string words(Engine& engine, int from = 0) {
  auto code = ints(engine.state, engine.state.program.INSTRLIST);
  std::ostringstream out;
  for (int i = from + 1; i <= engine.state.program.NUMINS;) {
    int length = INSTRWORDS(code, i);
    if (length < 1) return out.str() + " no opcode " + std::to_string(code[i]);
    if (code[i] != OP_LINEMARK || code[i + 1] != 1) {
      out << (out.tellp() > 0 ? " " : "") << opcodeName(code[i]);
      if (code[i] == OP_PUSHN)
        out << " {" << REALCONSTANT(code, i + 1) << "}";
      else
        for (int k = 1; k < length; ++k) out << " " << code[i + k];
    }
    i += length;
  }
  return out.str();
}
