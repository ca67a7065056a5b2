// Instruction code as text, for tests that compare it.
#pragma once

#include <sstream>
#include <string>

#include "engine/executors/opcodes.h"
#include "tests/support/engine.h"
#include "tests/support/opcode_names.h"

// The words behind `from`; reals in braces, without the marks of line 1.
inline std::string words(Engine& engine, int from = 0) {
  auto code = ints(engine.work, engine.state, engine.state.program.INSTRLIST);
  std::ostringstream out;
  for (int i = from + 1; i <= engine.state.program.NUMINS;) {
    int length = INSTRWORDS(code, i);
    if (length < 1) return out.str() + " no opcode " + std::to_string(code[i]);
    if (code[i] != OP_LINEMARK || code[i + 1] != 1) {
      out << (out.tellp() > 0 ? " " : "") << opcodeName(code[i]);
      if (code[i] == OP_PUSHN)
        out << " {" << REALCONSTANT(code, i + 1) << "}";
      else
        for (int k = 1; k < length; k++) out << " " << code[i + k];
    }
    i += length;
  }
  return out.str();
}
