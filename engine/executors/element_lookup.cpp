#include "engine/executors/element_lookup.h"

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
