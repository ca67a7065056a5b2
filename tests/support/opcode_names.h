// The names of the instruction code's opcodes, for tests that write and read it.
#pragma once

#include <map>
#include <string>

inline const std::map<std::string, int> OPCODENAMES = {
#define OPCODE(number, constant, mnemonic, operands, pops, pushes, tokens) {#constant, number},
#include "engine/executors/opcode_table.inc"
#undef OPCODE
};

inline std::string opcodeName(int opcode) {
  for (auto& [name, number] : OPCODENAMES)
    if (number == opcode) return name;
  return std::to_string(opcode);
}
