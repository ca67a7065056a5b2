#include "engine/core/evaluator.h"

#include <algorithm>

#include "engine/executors/machine.h"

EVALRESULT EVALINSTR(WORKSPACE& work, ENGINESTATE& state, BLOCK<int> code, int first, int last,
                     const int indices[], int count, const int tuple[]) {
  MACHINE machine(work, state, code, EVALUATION);
  std::copy(indices, indices + count, machine.loops.INDEXSTACK + 1);
  machine.loops.NINDEX = count;
  machine.tuple = tuple;
  machine.run(first, last);

  EVALRESULT result;
  result.VALUE = machine.record.RESULT;
  result.STATUS = machine.record.STATUS;
  result.END = machine.position;
  result.UNKNOWN = machine.unknown;
  result.ERRINFO = std::move(machine.record.ERRINFO);
  result.CELLS = std::move(machine.cells);
  result.NCOLS = machine.columns;
  return result;
}
