/*
 * Runs a stretch of instruction code on a new MACHINE and returns its value, status and cells.
 * Both entry points set the machine's flags first and then share evaluate, which loads the loop
 * indices, runs the code and collects the results. For output, a check after the run decides
 * whether missing answers are an error.
 */
#include "engine/core/evaluator.h"

#include <algorithm>

#include "engine/core/solution_values.h"
#include "engine/executors/machine.h"

namespace {
EVALRESULT evaluate(MACHINE& machine, int first, int last, const int indices[], int count) {
  // The index stack is used from 1. Null indices are fine with a count of 0.
  std::copy(indices, indices + count, machine.loops.INDEXSTACK + 1);
  machine.loops.NINDEX = count;
  machine.run(first, last);

  EVALRESULT result;
  result.VALUE = machine.record.RESULT;
  result.STATUS = machine.record.STATUS;
  result.END = machine.position;
  result.UNKNOWN = machine.unknown;
  // Only ERRINFO and the cells are moved out, so EVALOUTPUT can still read the machine's flags and
  // filled.
  result.ERRINFO = std::move(machine.record.ERRINFO);
  result.CELLS = std::move(machine.cells);
  result.NCOLS = machine.columns;
  result.OFRUN = machine.tellsofrun;
  return result;
}
} // namespace

EVALRESULT EVALINSTR(ENGINESTATE& state, BLOCK<int> code, int first, int last, const int indices[],
                     int count) {
  MACHINE machine(state, code, EVALUATION);
  machine.searches = true;
  return evaluate(machine, first, last, indices, count);
}

EVALRESULT EVALOUTPUT(ENGINESTATE& state, BLOCK<int> code, int first, int last, const int indices[],
                      int count) {
  MACHINE machine(state, code, EVALUATION);
  machine.needsanswers = true;
  // What DATA writes may still get its value from CALC, or would have got it from a solve.
  machine.mayget = !indices && (state.solution.SOLVEDEPTH > 1 || !HASSOLUTION(state));
  EVALRESULT result = evaluate(machine, first, last, indices, count);
  auto hasAll = [](const auto& statement) { // its items, some of them for some members only
    return std::find(statement.second.begin(), statement.second.end(), false) == statement.second.end();
  };
  // With nothing in filled, all_of is true and the first half alone decides.
  const bool enough = (state.solution.ANSWERS > 0 || !machine.lackssolution) &&
                      std::all_of(machine.filled.begin(), machine.filled.end(), hasAll);
  // An error from the run itself is kept, not replaced.
  if (result.STATUS == 0 && machine.lacksanswers && !machine.tellsofrun && !enough)
    result.STATUS = MSG_NOSOLUTION;
  return result;
}
