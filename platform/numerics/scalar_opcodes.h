// The opcodes of scalar instruction lists: postfix words, one list a row of the generated model, that the
// engine writes and the solver library runs. Operand words follow PUSHNUM, PUSHVAR, PUSHRNDV, MARK and the
// functions with a free number of arguments (USER, MIN, MAX, MULTINV).
#pragma once

#include <algorithm>

enum SCALAROPCODE {
#define SCALAROPCODE(number, constant, name) SC_##constant = number,
#include "platform/numerics/scalar_opcode_table.inc"
#undef SCALAROPCODE
};
inline constexpr int SC_LAST = std::max({
#define SCALAROPCODE(number, constant, name) number,
#include "platform/numerics/scalar_opcode_table.inc"
#undef SCALAROPCODE
});

// Whether the word behind an opcode is its operand.
constexpr bool HASOPERAND(int opcode) {
  return opcode == SC_PUSHNUM || opcode == SC_PUSHVAR || opcode == SC_PUSHRNDV || opcode == SC_MARK ||
         opcode == SC_USER || opcode == SC_MIN || opcode == SC_MAX || opcode == SC_MULTINV ||
         opcode == SC_EP_POSD;
}

// What may follow SC_MARK. A marker has no effect on the values; it keeps the source form.
inline constexpr int MARK_START = -101;  // opens every list
inline constexpr int MARK_PARENS = -200; // parentheses around the last value
inline constexpr int MARK_POWFN = -201;  // the power before it was written as a function

// The name of an opcode, for listings.
const char* SCALARNAME(int opcode);
