// The numeric evaluator, which computes the value of a piece of instruction code: a row at the variables'
// current values, or what an output statement writes.
#pragma once

#include <vector>

#include "engine/core/state.h"

struct EVALRESULT {
  double VALUE = 0;
  int STATUS = 0;          // 0 success
  int END = 0;             // where the evaluation ended
  bool UNKNOWN = false;    // it read a variable that is no constant
  ERRCTX ERRINFO;          // what the message needs
  std::vector<CELL> CELLS; // results of @WRITE and @WRITEFOR
  int NCOLS = 0;           // cells a row
  bool OFRUN = false;      // they tell of the run itself, by @STATUS() or the like
};

// Runs the words first to last of a block (last HUGECOUNT: up to the code's end). `indices` are the open loop
// indices, at most 60.
EVALRESULT EVALINSTR(ENGINESTATE& state, BLOCK<int> code, int first, int last, const int indices[],
                     int count);

// The same for @WRITE and @WRITEFOR of a data link. What no solve has found is no value, and the status is
// MSG_NOSOLUTION then. Only results that tell of the run itself, as @STATUS() does, are there all the same,
// with empty cells among them.
EVALRESULT EVALOUTPUT(ENGINESTATE& state, BLOCK<int> code, int first, int last, const int indices[],
                      int count);
