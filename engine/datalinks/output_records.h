// The records of output statements, as the compiler files them in state.output.HOUTOPCODE:
//
//   link's opcode, item count n, n object numbers, n item codes (ITEM_...), target
//   link's opcode, a code below 0 for PROGRESSVALUE, target
//   link's opcode, 0, EXPRESSIONRECORD, number of the expression in OUTEXPRCODE, target
//   link's opcode, 0, TABLERECORD, set, attribute's place in it, number of indices that run across, the set's
//     indices in their order; target
//
// The target is the number of the link's arguments and their texts, a word a character and a 0.
#pragma once

inline constexpr int EXPRESSIONRECORD = -2, TABLERECORD = -3;
