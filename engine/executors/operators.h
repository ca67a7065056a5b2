// The operators of two numbers a and b that never fail, one line each, for whoever runs them in a loop of its
// own. OP_SUB is not among them, as it also ends assignments; the others stand in the table of numeric
// functions.
#pragma once

#include <string_view>

#include "engine/executors/opcodes.h"

#define SIMPLEOPERATORS(OPERATOR)                                                                            \
  OPERATOR(OP_ADD, a + b)                                                                                    \
  OPERATOR(OP_MUL, a* b)                                                                                     \
  OPERATOR(OP_CMPEQ, a == b)                                                                                 \
  OPERATOR(OP_CMPNE, a != b)                                                                                 \
  OPERATOR(OP_CMPLE, !(a > b))                                                                               \
  OPERATOR(OP_CMPGE, a >= b)                                                                                 \
  OPERATOR(OP_CMPLT, !(a >= b))                                                                              \
  OPERATOR(OP_CMPGT, a > b)                                                                                  \
  OPERATOR(OP_AND, a != 0 && b != 0)                                                                         \
  OPERATOR(OP_OR, a != 0 || b != 0)                                                                          \
  OPERATOR(OP_MAX, a > b ? a : b)                                                                            \
  OPERATOR(OP_MIN, a < b ? a : b)

// -1, 0 or 1: how the first text stands to the second, without regard to case. A "%" in either is any
// character, a "*" any rest of at least one.
inline int WILDCOMPARE(std::string_view a, std::string_view b) {
  auto upper = [](char c) { return c >= 'a' && c <= 'z' ? c - 'a' + 'A' : static_cast<unsigned char>(c); };
  for (std::size_t k = 0; k < a.size(); ++k) {
    if (k == b.size()) return 1;
    if (a[k] == '*' || b[k] == '*') return 0;
    if (a[k] != '%' && b[k] != '%' && upper(a[k]) != upper(b[k])) return upper(a[k]) > upper(b[k]) ? 1 : -1;
  }
  return a.size() == b.size() ? 0 : -1;
}

// 1 when a relation of two texts holds, else 0; -1 when the operator is none.
inline int TEXTRELATION(int opcode, std::string_view a, std::string_view b) {
  const int order = WILDCOMPARE(a, b);
  switch (opcode) {
  case OP_CMPEQ: return order == 0;
  case OP_CMPNE: return order != 0;
  case OP_CMPLE: return order <= 0;
  case OP_CMPGE: return order >= 0;
  case OP_CMPLT: return order < 0;
  case OP_CMPGT: return order > 0;
  default: return -1;
  }
}
