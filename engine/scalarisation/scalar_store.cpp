/*
 * Empties the scalar lists together with their counters; the rows' declared properties have their
 * own release and outlive RLSSCALAR.
 */
#include "engine/scalarisation/scalar_store.h"

namespace {
template <class LIST>
void release(LIST& list) {
  // Swapping with an empty temporary frees the memory; clear() would keep the capacity.
  LIST().swap(list);
}
} // namespace

void RLSSCALAR(ENGINESTATE& state) {
  SCALARSTATE& store = state.scalar;
  store.NSCALARINS = store.NSCALARCONST = 0;
  release(store.SCALARINS);
  release(store.SCALARCONST);
  release(store.ROWINSSTART);
  release(store.ROWINSLEN);
  release(store.ROWTYPECHAR);
  release(store.VARTYPECHAR);
  release(store.COLLOWER);
  release(store.COLUPPER);
}

void FREESCALARHEAP(ENGINESTATE& state) {
  release(state.scalar.ROWPROPROW);
  release(state.scalar.ROWPROPCODE);
  state.scalar.NROWPROPS = 0;
}
