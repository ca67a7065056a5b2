#include "engine/executors/opcodes.h"

#include <array>

namespace {
constexpr auto OPCODETABLE = [] {
  std::array<OPCODEROW, OP_LAST - OP_FIRST + 1> table{};
#define OPCODE(number, constant, mnemonic, operands, pops, pushes, token)                                    \
  table[number - OP_FIRST] = {number, mnemonic, operands, pops, pushes, token};
#include "engine/executors/opcode_table.inc"
#undef OPCODE
  return table;
}();

// A data link: output items are pairs, among which line marks stand that are not counted.
int linkwords(const VIEW<int>& code, int position) {
  int end = position + 4;
  if (code[position + 1] == 0) return 4;
  for (int items = code[position + 3]; items > 0; end += 2)
    if (code[end] != OP_LINEMARK) items--;
  return end - position;
}
} // namespace

const OPCODEROW* FINDOPCODE(int opcode) {
  if (opcode < OP_FIRST || opcode > OP_LAST) return nullptr;
  const OPCODEROW& row = OPCODETABLE[opcode - OP_FIRST];
  return row.mnemonic ? &row : nullptr;
}

int INSTRWORDS(const VIEW<int>& code, int position) {
  if (code[position] == OP_SCALARMARK) return 2;
  const OPCODEROW* row = FINDOPCODE(code[position]);
  if (!row) return 0;
  switch (row->operands[0]) {
  case 0: return 1;
  case 'r':
  case 'p': return 3;
  case 'M':
  case 'A': return 2 + code[position + 1];
  case 'T': return 2 + (code[position + 1] + 3) / 4;
  case 'L': return linkwords(code, position);
  default: return 2;
  }
}
