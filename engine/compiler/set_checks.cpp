/*
 * Walks the member lists of stored sets that carry no condition and stops at the first tuple that
 * ISTUPLEVALID rejects, reporting it by name, set and number.
 */
#include "engine/compiler/set_checks.h"

#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"
#include "engine/messages/display_names.h"
#include "engine/messages/errmsh.h"

bool CHECKSPARSESETS(ENGINESTATE& state) {
  SETSTATE& sets = state.sets;
  for (int set = 1; set <= sets.NSETS; ++set) {
    auto conditions = ints(state, sets.SETCONDSTART);
    // Equal starts mean that the set's stretch of condition code is empty.
    if (ints(state, sets.SETKIND)[set] != SET_STORED || conditions[set + 1] > conditions[set]) continue;
    int members = ints(state, sets.SETMEMBERCOUNT)[set], tuple[MAXSETDIM + 1];
    for (int member = 1; member <= members; ++member) {
      MEMBERTUPLE(state, set, member, tuple);
      // The tuple's parts begin at index 1.
      if (ISTUPLEVALID(state, set, tuple + 1)) continue;
      state.errors.ERRTEXT = SETMEMBERNAME(state, set, member);
      state.errors.ERRARG[1] = set;
      state.errors.ERRARG[2] = member;
      ERRMSH(state, MSG_NOTINPARENT);
      return false;
    }
  }
  return true;
}
