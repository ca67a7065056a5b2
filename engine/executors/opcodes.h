// The instruction code that models are compiled to, as one table: whatever runs, translates or lists the code
// takes names, operands and stack effects from here.
//
// An instruction is an opcode followed by its operand words, in a list of 32-bit words whose positions count
// from 1. Expressions stand in postfix order and work on a stack of values.
#pragma once

#include <algorithm>
#include <array>
#include <string_view>

#include "engine/core/blocks.h"

struct NUMERICFUNCTION; // platform/numerics/functions.h

// Stack effects that are not a fixed number.
inline constexpr int BYCOUNT = -1;    // the operand tells how many
inline constexpr int WHOLESTACK = -2; // everything
inline constexpr int BYTUPLE = -3;    // one for each index of the set or constraint that the operand names

enum OPCODENUMBER {
#define OPCODE(number, constant, mnemonic, operands, pops, pushes, token) OP_##constant = number,
#include "engine/executors/opcode_table.inc"
#undef OPCODE
  OP_SCALARMARK = 1070, // left by the scalar code; it and the next word are skipped
};
inline constexpr int OP_FIRST = std::min({
#define OPCODE(number, constant, mnemonic, operands, pops, pushes, token) number,
#include "engine/executors/opcode_table.inc"
});
inline constexpr int OP_LAST = std::max({
#include "engine/executors/opcode_table.inc"
#undef OPCODE
});

struct OPCODEROW {
  int number;
  std::string_view name; // of its constant, without OP_; empty: there is no such opcode
  const char* mnemonic;
  // The operand words, a letter each:
  //   r  a real constant, in two words         x  loop index, by its place among the open ones
  //   v  variable                              j  jump: goes on at the operand's own position plus its value
  //   s  set                                   k  row kind (ROW_...)
  //   p  place of an attribute within its set  l  line of the model text
  //   a  attribute                             t  token
  //   n  constraint name                       c  number of arguments on the stack
  //   m  submodel                              z  number of zeros
  //   q  procedure
  // or a list whose length is stored with it:
  //   M  a count and that many submodels       A  a count and that many attributes
  //   T  a length and the characters, four to a word, the first one lowest
  //   L  a data link: 0, targets, arguments for input; 1, arguments, items and two words an item for output
  const char* operands;
  int pops, pushes;  // BYCOUNT, WHOLESTACK, BYTUPLE or a number
  const char* token; // of the model language that compiles to it, "" for none
};

// The row of an opcode, null when there is none.
const OPCODEROW* FINDOPCODE(int opcode);
const OPCODEROW* OPCODEBYNAME(std::string_view name);

// The function of numbers that an opcode computes, the one of the same name; null when it does something
// else.
extern const std::array<const NUMERICFUNCTION*, OP_LAST - OP_FIRST + 1> OPCODEFUNCTIONS;
inline const NUMERICFUNCTION* FUNCTIONBYOPCODE(int opcode) {
  return opcode >= OP_FIRST && opcode <= OP_LAST ? OPCODEFUNCTIONS[opcode - OP_FIRST] : nullptr;
}

// The words that the instruction at a position takes, its opcode included; 0 when it is none.
int INSTRWORDS(const VIEW<int>& code, int position);

// The real constant that stands at a position.
inline double REALCONSTANT(const VIEW<int>& code, int position) {
  double value;
  __builtin_memcpy(&value, &code[position], sizeof value);
  return value;
}

// Where a jump goes whose operand stands at a position.
inline int JUMPTARGET(const VIEW<int>& code, int position) {
  return position + code[position];
}
