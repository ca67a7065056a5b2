/*
 * Writes compiled code as text to the divert file, one instruction a line with its position,
 * mnemonic and operands. LISTSUBMODEL gives each expression a heading line and passes its range to
 * LISTCODE, which steps from instruction to instruction by their length in words. The operand
 * letters of the opcode's table row decide how the words behind it are shown.
 */
#include "engine/executors/code_listing.h"

#include <algorithm>
#include <cstdlib>

#include "engine/core/name_tables.h"
#include "engine/executors/model_queries.h"
#include "engine/executors/opcodes.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/session/output.h"
#include "platform/numerics/formatted.h"

namespace {

// Shows one word by its letter. A number outside its name table is written as a plain number, so a
// bad index is never looked up.
std::string operand(const ENGINESTATE& state, const VIEW<int>& code, int position, char kind) {
  const int word = code[position];
  auto named = [&](const NAMES& names, int count) {
    return "   " + (word >= 1 && word <= count ? GETNAME(state, names, word) : FMTFIXED(word, 0));
  };
  switch (kind) {
  case 'r': return FORMATTED("%20.8E", REALCONSTANT(code, position));
  case 's': return named(state.sets.SETNAMES, state.sets.NSETS);
  case 'a': return named(state.sets.ATTRNAMES, state.sets.NATTRS);
  case 'n': return named(state.sets.ROWNAMES, state.sets.NROWNAMES);
  case 'm': return named(state.program.SUBMODELNAMES, state.program.SUBMODELCOUNT);
  case 'q': return named(state.program.PROCNAMES, state.program.PROCCOUNT);
  case 'v':
    // Names exist for scalar variables only; higher numbers leave the switch and are written as
    // they are.
    if (word <= state.vars.NSCALARVARS) return named(state.sets.SCALARNAMES, state.vars.NSCALARVARS);
    break;
  case 'j': return FMTFIXED(word, 10) + "   *****> " + FMTFIXED(JUMPTARGET(code, position), 6);
  case 'k': {
    // Must stay in the order of the row kinds from ROW_MIN to ROW_STMT, since the kind less
    // ROW_MIN is the index.
    static const char* const relations[] = {"MN", "GT", "EQ", "LT", "MX", "VT", "ST"};
    if (word >= ROW_MIN && word <= ROW_STMT) return std::string(9, ' ') + relations[word - ROW_MIN];
    break;
  }
  }
  return FMTFIXED(word, 10);
}

std::string operands(const ENGINESTATE& state, const VIEW<int>& code, int position, int words) {
  const OPCODEROW* row = FINDOPCODE(code[position]);
  std::string text;
  if (!row) return text;
  // Capital letters mark operands of varying length, which the loop at the end, with its one word
  // for each letter, cannot show. For T the first word is the length, and the characters lie
  // packed in the words after it. For M and A that word is skipped and the list starts behind it.
  switch (row->operands[0]) {
  case 'T':
    return "   " + std::string(reinterpret_cast<const char*>(&code[position + 1] + 1), code[position + 1]);
  case 'M':
  case 'A':
    for (int i = 2; i < words; ++i)
      text += operand(state, code, position + i, row->operands[0] == 'M' ? 'm' : 'a');
    return text;
  case 'L':
    text = code[position + 1] == 0 ? "   INPUT   " : "   OUTPUT  ";
    for (int i = 2; i < words; ++i) text += FMTFIXED(code[position + i], 8);
    return text;
  case 'r': return operand(state, code, position + 1, 'r');
  }
  for (int i = 0; row->operands[i]; ++i) text += operand(state, code, position + 1 + i, row->operands[i]);
  return text;
}

} // namespace

void LISTCODE(ENGINESTATE& state, BLOCK<int> block, int first, int last) {
  for (int position = first; position <= last;) {
    auto code = ints(state, block);
    const OPCODEROW* row = FINDOPCODE(code[position]);
    // At least one word, so the loop always moves on. A word that is no opcode is listed as a
    // number, and the listing goes on with the next.
    const int words = std::max(1, INSTRWORDS(code, position));
    std::string name = row ? row->mnemonic : FMTFIXED(code[position], 0);
    name.resize(12, ' ');
    WRITELINE(state, state.io.DIVERTFILE,
              FMTFIXED(position, 10) + ")   " + name + operands(state, code, position, words));
    position += words;
  }
  PRINTB();
}

void LISTSUBMODEL(ENGINESTATE& state) {
  const int unit = state.io.DIVERTFILE;
  WRITELINE(state, unit, "SUBMODEL:                               EXPRESSION POINTERS:");
  for (int i = 1; i <= state.program.NUMEXP; ++i) {
    auto start = ints(state, state.program.EXPRSTART);
    // The sign of an entry is no part of the position. An expression ends just before the next one
    // starts, so the table needs an entry beyond the last expression: 1 and -15 give the words 1
    // to 14.
    const int first = std::abs(start[i]), last = std::abs(start[i + 1]) - 1;
    const int submodel = SUBMODELOF(state, i);
    std::string name = submodel > 0 ? GETNAME(state, state.program.SUBMODELNAMES, submodel) : "";
    name.resize(40, ' ');
    WRITELINE(state, unit, name + FMTFIXED(i, 8) + FMTFIXED(first, 10) + FMTFIXED(last, 10));
    LISTCODE(state, state.program.INSTRLIST, first, last);
  }
}
