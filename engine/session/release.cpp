/*
 * Frees what a generation left in the state and closes the solver library. RLSGENMODEL releases
 * the blocks of the sets through RLSGENBLOCKS before the remaining tables, then sets up one-entry
 * submodel tables for the next model.
 */
#include "engine/session/release.h"

#include <algorithm>

#include "engine/core/model_arrays.h"
#include "engine/session/persa_adapters.h"

void RLSGENBLOCKS(ENGINESTATE& state) {
  if (!state.sets.HOBJBLOCKS) return;
  for (int set = 1; set <= state.sets.NSETS; ++set) RLSBLK(state, ints(state, state.sets.HOBJBLOCKS)[set]);
}

bool RLSGENMODEL(ENGINESTATE& state) {
  state.errors.ERRSEEN = false;
  RLSGENBLOCKS(state);
  RLSCOMPANDGEN(state);
  state.progress.INTLATCH = 0;
  if (!GROWOBJECTARRAYS(state) || !SIZEBLK(state, state.program.SUBMODELSETS, 1) ||
      !SIZEBLK(state, state.program.SUBMODELSETN, 1))
    return false;
  handles(state, state.program.SUBMODELSETS)[1] = {};
  ints(state, state.program.SUBMODELSETN)[1] = 0;
  return true;
}

void DELETEPERSA(ENGINESTATE& state) {
  if (state.gen.QSENV != 0) (void)QSdeleteEnv(&state.gen.QSENV);
  // The model's handle goes with the environment's, since ATTACHSOLVERLOG takes any QSMODEL but 0
  // for a loaded model.
  state.gen.QSENV = state.gen.QSMODEL = 0;
}
