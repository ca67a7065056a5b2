#include "engine/executors/element_lookup.h"

#include "engine/executors/TALMOF02.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"

void ELEMENTLOOKUP::refresh(WORKSPACE& workarea, const ENGINESTATE& enginestate) {
  work = &workarea;
  state = &enginestate;
  const SETSTATE& sets = enginestate.sets;
  SETPARSTART = ints(workarea, enginestate, sets.SETPARSTART);
  PRIMPARENTS = ints(workarea, enginestate, sets.PRIMPARENTS);
  SETMEMBERCOUNT = ints(workarea, enginestate, sets.SETMEMBERCOUNT);
  SETKIND = ints(workarea, enginestate, sets.SETKIND);
  SETVARSTART = ints(workarea, enginestate, sets.SETVARSTART);
  SETATTRSTART = ints(workarea, enginestate, sets.SETATTRSTART);
}

int ELEMENTLOOKUP::member(int set, int first, int dimension, const double indices[],
                          const SETLOOPS& loops) const {
  if (dimension == 0) {
    int number = MEMBERNUMBER(indices[0]);
    return number <= SETMEMBERCOUNT[set] ? number : 0;
  }
  if (SETKIND[set] == SET_ALL) { // all combinations, the last index runs fastest
    int before = 0;
    for (int i = 0; i < dimension; i++) {
      int size = SETMEMBERCOUNT[PRIMPARENTS[first + i]], index = MEMBERNUMBER(indices[i]);
      if (index < 1 || index > size) return 0;
      before = before * size + index - 1;
    }
    return before + 1;
  }
  if (int current = loops.memberAt(set, indices)) return current;
  int tuple[MAXSETDIM];
  for (int i = 0; i < dimension; i++) tuple[i] = MEMBERNUMBER(indices[i]);
  return SETHASHFIND(*work, *state, set, tuple);
}

int ELEMENTLOOKUP::find(int place, int set, const double indices[], const SETLOOPS& loops) const {
  int first = SETPARSTART[set], number = member(set, first, SETPARSTART[set + 1] - first, indices, loops);
  if (number < 1) return 0;
  if (state->sets.NPENDING > 0) return MEMBERVARIABLE(*work, *state, set, number, place);
  if (SETVARSTART[set] < 1) return 0;
  return SETVARSTART[set] + (number - 1) * (SETATTRSTART[set + 1] - SETATTRSTART[set]) + place - 1;
}
