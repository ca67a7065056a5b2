/*
 * Looks up each set member's name among the model's names and reports the first three clashes in
 * one message.
 */
#include "engine/generator/name_clash.h"

#include "engine/core/name_tables.h"
#include "engine/messages/errmsh.h"

void CHKDUPNAMES(ENGINESTATE& state) {
  constexpr int SHOWN = 3;
  int found = 0;
  for (int k = 1; k <= state.sets.NMEMBERNAMES && found < SHOWN; ++k) {
    int number;
    if (FINDNAMEINDEX(state, GETNAME(state, state.sets.MEMBERNAMES, k), number) != NAME_NONE)
      state.errors.ERRARG[++found] = k;
  }
  // Unused places become 0, clearing older arguments.
  if (found == 0) return;
  while (found < SHOWN) state.errors.ERRARG[++found] = 0;
  ERRMSH(state, MSG_NAMECLASH);
}
