/*
 * Joins the names of a member's parts, each looked up in the primitive set that it comes from. A
 * set of dimension 0 has no parts, so its members' own names are returned as they are.
 */
#include "engine/executors/member_names.h"

#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"
#include "engine/messages/display_names.h"

std::string BUILDMEMBERNAME(const ENGINESTATE& state, int set, int member) {
  int tuple[MAXSETDIM + 1]; // from 1
  const int dimension = OBJECTDIM(state, set);
  if (dimension == 0) return GETMEMBERNAME(state, set, member);
  MEMBERTUPLE(state, set, member, tuple);
  const int first = ints(state, state.sets.SETPARSTART)[set];
  std::string name;
  for (int i = 0; i < dimension; ++i) {
    if (i > 0) name += "   ";
    name += GETMEMBERNAME(state, ints(state, state.sets.PRIMPARENTS)[first + i], tuple[i + 1]);
  }
  return name;
}
