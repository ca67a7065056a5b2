/*
 * Builds the opcode table from the list in the include file and answers lookups by number, by name
 * and by length. Rows stand at their number less OP_FIRST, and gaps in the numbering keep an empty
 * name, which the lookup by number reports as null.
 */
#include "engine/executors/opcodes.h"

#include "platform/numerics/functions.h"

namespace {
constexpr auto OPCODETABLE = [] {
  std::array<OPCODEROW, OP_LAST - OP_FIRST + 1> table{};
  auto enter = [&](const OPCODEROW& row) {
    OPCODEROW& place = table[row.number - OP_FIRST];
    // The table is built at compile time, where reaching a throw is an error, so a duplicate
    // number stops the build.
    if (!place.name.empty()) throw "two opcodes have the same number";
    place = row;
  };
#define OPCODE(number, constant, mnemonic, operands, pops, pushes, token)                                    \
  enter({number, #constant, mnemonic, operands, pops, pushes, token});
#include "engine/executors/opcode_table.inc"
#undef OPCODE
  return table;
}();

// A data link: output items are pairs, among which line marks stand that are not counted.
int linkWords(const VIEW<int>& code, int position) {
  int end = position + 4;
  if (code[position + 1] == 0) return 4;
  // A line mark takes two words like an item but leaves the count alone: two items with one mark
  // between them make 4 + 6 = 10 words.
  for (int items = code[position + 3]; items > 0; end += 2)
    if (code[end] != OP_LINEMARK) --items;
  return end - position;
}
} // namespace

const std::array<const NUMERICFUNCTION*, OP_LAST - OP_FIRST + 1> OPCODEFUNCTIONS = [] {
  std::array<const NUMERICFUNCTION*, OP_LAST - OP_FIRST + 1> functions{};
  for (const OPCODEROW& row : OPCODETABLE)
    if (!row.name.empty()) functions[row.number - OP_FIRST] = FUNCTIONBYNAME(row.name);
  return functions;
}();

const OPCODEROW* FINDOPCODE(int opcode) {
  if (opcode < OP_FIRST || opcode > OP_LAST) return nullptr;
  const OPCODEROW& row = OPCODETABLE[opcode - OP_FIRST];
  return row.name.empty() ? nullptr : &row;
}

const OPCODEROW* OPCODEBYNAME(std::string_view name) {
  auto row = std::find_if(OPCODETABLE.begin(), OPCODETABLE.end(),
                          [&](const OPCODEROW& each) { return each.name == name; });
  return row == OPCODETABLE.end() ? nullptr : &*row;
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
  // Rounds up to whole words: 5 characters take 2, so the instruction takes 4.
  case 'T': return 2 + (code[position + 1] + 3) / 4;
  case 'L': return linkWords(code, position);
  default: return 2;
  }
}
