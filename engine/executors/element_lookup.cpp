/*
 * Takes new views of the set tables, which the lookups then index directly; a block that moves
 * later leaves them stale until the next refresh.
 */
#include "engine/executors/element_lookup.h"

void ELEMENTLOOKUP::refresh(const ENGINESTATE& enginestate) {
  state = &enginestate;
  const SETSTATE& sets = enginestate.sets;
  SETPARSTART = ints(enginestate, sets.SETPARSTART);
  PRIMPARENTS = ints(enginestate, sets.PRIMPARENTS);
  SETMEMBERCOUNT = ints(enginestate, sets.SETMEMBERCOUNT);
  SETKIND = ints(enginestate, sets.SETKIND);
  SETVARSTART = ints(enginestate, sets.SETVARSTART);
  SETATTRSTART = ints(enginestate, sets.SETATTRSTART);
}
