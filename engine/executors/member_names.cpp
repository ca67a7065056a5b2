#include "engine/executors/member_names.h"

#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"
#include "engine/messages/display_names.h"

std::string BUILDMEMBERNAME(WORKSPACE& work, const ENGINESTATE& state, int set, int member) {
  int tuple[MAXSETDIM + 1]; // from 1
  const int dimension = OBJECTDIM(work, state, set);
  if (dimension == 0) return GETMEMBERNAME(work, state, set, member);
  MEMBERTUPLE(work, state, set, member, tuple);
  const int first = ints(work, state, state.sets.SETPARSTART)[set];
  std::string name;
  for (int i = 0; i < dimension; i++) {
    if (i > 0) name += "   ";
    name += GETMEMBERNAME(work, state, ints(work, state, state.sets.PRIMPARENTS)[first + i], tuple[i + 1]);
  }
  return name;
}
