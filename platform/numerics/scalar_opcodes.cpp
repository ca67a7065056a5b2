/*
 * Finds an opcode's name for listings through a switch generated from the opcode table; an
 * unlisted number gets a placeholder.
 */
#include "platform/numerics/scalar_opcodes.h"

const char* SCALARNAME(int opcode) {
  switch (opcode) {
#define SCALAROPCODE(number, constant, name)                                                                 \
  case number:                                                                                               \
    return name;
#include "platform/numerics/scalar_opcode_table.inc"
#undef SCALAROPCODE
  }
  return "   ???";
}
