/*
 * Gives the solver's columns their type letter and bounds, taken from the variables' integer flags
 * and stored bounds, in stretches that threads share out among them.
 */
#include "engine/scalarisation/column_types.h"

#include "engine/core/bounds.h"
#include "engine/core/numbering.h"
#include "engine/core/threads.h"
#include "platform/numerics/parallel.h"

void BUILDVTYPEARRAY(ENGINESTATE& state) {
  SCALARSTATE& store = state.scalar;
  int columns = state.gen.NEXPVARS;
  store.VARTYPECHAR.assign(columns + 1, 'C');
  store.COLLOWER.resize(columns + 1);
  store.COLUPPER.resize(columns + 1);
  // The spare column, number NEXPVARS, is continuous from 0 to ENGINEINF; the placeholder row
  // refers to it.
  store.COLLOWER[columns] = 0;
  store.COLUPPER[columns] = ENGINEINF;
  const COLUMNORDER order(state);
  auto integer = ints(state, state.vars.VARINTFLAG);
  auto lower = reals(state, state.vars.VARLOWER), upper = reals(state, state.vars.VARUPPER);
  std::atomic<int> integers = 0, binaries = 0;
  RUNSTRETCHES(GETNUMTHREADS(state), columns, [&](int first, int last) {
    // Counted locally and added once per stretch, so that threads seldom meet at the atomics.
    int someintegers = 0, somebinaries = 0;
    for (int column = first; column < last; ++column) {
      int variable = order.variable(column);
      const auto [low, high] = STOREDBOUNDS(lower[variable], upper[variable]);
      store.COLLOWER[column] = low;
      store.COLUPPER[column] = high;
      if (integer[variable] == 0) continue;
      // Binaries count as integers too: bounds 0 and 1 raise both counts, 0 and 5 only NSCALARINT.
      bool binary = low == 0 && high == 1;
      store.VARTYPECHAR[column] = binary ? 'B' : 'I';
      ++someintegers;
      somebinaries += binary;
    }
    integers += someintegers;
    binaries += somebinaries;
  });
  store.NSCALARINT = integers;
  store.NSCALARBIN = binaries;
}
