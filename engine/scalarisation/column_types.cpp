#include "engine/scalarisation/column_types.h"

#include "platform/numerics/large_pages.h"

void BUILDVTYPEARRAY(WORKSPACE& work, ENGINESTATE& state) {
  SCALARSTATE& store = state.scalar;
  int columns = state.gen.NEXPVARS, fixed = state.gen.NFIXED;
  double infinity = state.options.INF;
  store.VARTYPECHAR.assign(columns + 1, 'C');
  RESERVELARGE(store.COLLOWER, columns + 1);
  RESERVELARGE(store.COLUPPER, columns + 1);
  store.COLLOWER.assign(columns + 1, 0);
  store.COLUPPER.assign(columns + 1, infinity);
  store.NSCALARINT = store.NSCALARBIN = 0;
  auto order = ints(work, state, state.vars.HFIXVARS), integer = ints(work, state, state.vars.VARINTFLAG);
  auto lower = reals(work, state, state.vars.VARLOWER), upper = reals(work, state, state.vars.VARUPPER);
  for (int column = 0; column < columns; column++) {
    int variable = order[fixed + column + 1];
    double low = lower[variable], high = upper[variable];
    if (low == 0 && high == -infinity) { // the mark of a free variable
      low = -infinity;
      high = infinity;
    }
    store.COLLOWER[column] = low;
    store.COLUPPER[column] = high;
    if (integer[variable] == 0) continue;
    bool binary = low == 0 && high == 1;
    store.VARTYPECHAR[column] = binary ? 'B' : 'I';
    store.NSCALARINT++;
    store.NSCALARBIN += binary;
  }
}
