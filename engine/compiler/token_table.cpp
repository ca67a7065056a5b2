/*
 * Builds the token table while compiling, from two lists: one gives number, text, class and flags,
 * the other the instruction and its argument count, joined by equal text. Tokens without an
 * instruction keep NO_OPCODE.
 */
#include "engine/compiler/token_table.h"

#include <string_view>

#include "engine/executors/opcodes.h"

namespace {

struct INSTRUCTION {
  std::string_view token;
  int opcode, pops;
};
constexpr INSTRUCTION INSTRUCTIONS[] = {
#define OPCODE(number, constant, mnemonic, operands, pops, pushes, token) {token, number, pops},
#include "engine/executors/opcode_table.inc"
#undef OPCODE
};

constexpr void enter(TOKEN& place, std::string_view text, TOKENCLASS kind, int flags) {
  // Constant evaluation can't throw, so a number used twice stops the build.
  if (place.text) throw "two tokens have the same number";
  place = {text.data(), kind, flags, NO_OPCODE, 0};
  for (const INSTRUCTION& row : INSTRUCTIONS)
    if (row.token == text) {
      place.TOKENOPCODE = row.opcode;
      place.ARGCOUNT = row.pops < 0 ? ANY_COUNT : row.pops;
    }
}

} // namespace

constinit const std::array<TOKEN, NTOKENS + 1> TOKENTABLE = [] {
  std::array<TOKEN, NTOKENS + 1> table{};
  table[TK_NONE] = {"", TC_SINGLE, ANYWHERE, NO_OPCODE, 0};
#define TOKEN(number, constant, text, kind, flags) enter(table[number], text, TC_##kind, flags);
#include "engine/compiler/token_table.inc"
#undef TOKEN
  return table;
}();
