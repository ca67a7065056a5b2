// Orders of the generated model's matrix that show its structure: lower triangular, or blocks with the rows
// and columns that link them.
#pragma once

#include <vector>

#include "engine/core/state.h"
#include "engine/messages/numbers.h"

enum {
  ORDER_TRIANGULAR = 1,
  ORDER_BLOCKS = 2,        // without the densest rows
  ORDER_COLUMNBLOCKS = 3,  // without the densest columns
  ORDER_NAMEDBLOCKS = 4,   // rows whose names have the same first index
  ORDER_DECLAREDBLOCKS = 5 // @BLOCKROW
};

// Everything counts from 0, the constraints without the objective. Placeholders are left out.
struct MATRIXORDER {
  std::vector<int> columns, rows;         // the column or constraint at each place
  std::vector<int> columnplace, rowPlace; // the place of each
  int blocks = 0;                         // that were found, without the one that links them
};

// `blocks` is how many are wanted. MSG_NOBLOCKS: there is no such partition.
FAILURE GETPERM(ENGINESTATE& state, int kind, int blocks, MATRIXORDER& order);
