// The operators of two numbers a and b that never fail, one line each, for whoever runs them in a loop of its
// own. OP_SUB is not among them, as it also ends assignments; the others stand in the table of numeric
// functions.
#pragma once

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
