/*
 * Carries error details between a run's record and the state, in either direction, using entries 1
 * to 5 of each array. Putting merges into what is there, while copying back overwrites the whole
 * record.
 */
#include "engine/executors/error_context.h"

void PUTERRORCONTEXT(ENGINESTATE& state, const ERRCTX& record) {
  for (int i = 1; i <= 5; ++i) {
    if (record.zeros || record.args[i] != 0) state.errors.ERRARG[i] = record.args[i];
    if (record.zeros || record.values[i] != 0) state.errors.ERRVALUE[i] = record.values[i];
  }
  if (!record.text.empty()) state.errors.ERRTEXT = record.text;
  if (!record.name.empty()) state.errors.MSGBUF = record.name;
}

void ERRCONTEXTCOPY(ENGINESTATE& state, ERRCTX& record) {
  for (int i = 1; i <= 5; ++i) {
    record.args[i] = state.errors.ERRARG[i];
    record.values[i] = state.errors.ERRVALUE[i];
  }
  record.text = state.errors.ERRTEXT;
  record.name = state.errors.MSGBUF;
}
