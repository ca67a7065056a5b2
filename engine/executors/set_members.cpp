/*
 * Finds, names and adds members of sets. The names of a primitive set are one run in MEMBERNAMES,
 * and a derived member's text is put together from the names of its parents' members. Variables
 * lie member by member from SETVARSTART, except those of late members: ADDLATEMEMBER takes them
 * from the top of the variable arrays and notes them in PENDINGMEMBERS, where MEMBERVARIABLE looks
 * first.
 */
#include "engine/executors/set_members.h"

#include <algorithm>

#include "engine/core/model_arrays.h"
#include "engine/core/name_tables.h"
#include "engine/executors/TALMOF02.h"
#include "engine/executors/object_resolution.h"
#include "engine/messages/display_names.h"

int OBJECTRANGELEN(const ENGINESTATE& state, int set) {
  return std::max(OBJECTDIM(state, set), 1);
}

int MEMBERVARIABLE(const ENGINESTATE& state, int set, int member, int k) {
  const SETSTATE& sets = state.sets;
  auto attributes = ints(state, sets.SETATTRSTART);
  if (sets.NPENDING > 0)
    if (BLOCK<int> late = handles(state, sets.PENDINGMEMBERS)[set]) {
      auto variables = ints(state, late);
      // Entry 1 of the block is the number of late members, and their first variables follow. With
      // 10 members, 3 of them late, member 9 is the second late one and its variable stands in
      // entry 3.
      int behind = member - (ints(state, sets.SETMEMBERCOUNT)[set] - variables[1]);
      if (behind > 0) return variables[behind + 1] + k - 1;
    }
  int width = attributes[set + 1] - attributes[set];
  // With two attributes and a start of 11, attribute 2 of member 3 is 11 + 2 * 2 + 1 = 16.
  return ints(state, sets.SETVARSTART)[set] + (member - 1) * width + k - 1;
}

int FINDMEMBERNAME(const ENGINESTATE& state, std::string_view name, int& set) {
  const SETSTATE& sets = state.sets;
  auto parents = ints(state, sets.SETPARSTART);
  auto firsts = ints(state, sets.SETFIRSTMEMBER), counts = ints(state, sets.SETMEMBERCOUNT);
  int last = set > 0 ? set : sets.NSETS;
  for (int s = set > 0 ? set : 1; s <= last; ++s) {
    // Derived sets have no names of their own, and a set without a first member has none to
    // search.
    if (parents[s + 1] > parents[s] || firsts[s] < 1) continue;
    int number = LOOKUPNAMEINRANGE(state, sets.MEMBERNAMES, name, firsts[s], firsts[s] + counts[s] - 1);
    if (number > 0) {
      set = s;
      return number - firsts[s] + 1;
    }
  }
  return 0;
}

std::string GETMEMBERNAME(const ENGINESTATE& state, int set, int member) {
  int first = ints(state, state.sets.SETFIRSTMEMBER)[set];
  return GETNAME(state, state.sets.MEMBERNAMES, first + member - 1);
}

std::string SETMEMBERNAME(const ENGINESTATE& state, int set, int member) {
  if (set < 1 || set > state.sets.NSETS) return {};
  int tuple[MAXSETDIM + 1], n = MEMBERTUPLE(state, set, member, tuple);
  if (n < 1) return GETMEMBERNAME(state, set, member);
  std::string text;
  int first = ints(state, state.sets.SETPARSTART)[set];
  for (int i = 1; i <= n; ++i) {
    int parent = ints(state, state.sets.PRIMPARENTS)[first + i - 1];
    text += (i > 1 ? "," : "") + GETMEMBERNAME(state, parent, tuple[i]);
  }
  return n > 1 ? "(" + text + ")" : text;
}

MEMBERADDITION ADDLATEMEMBER(ENGINESTATE& state, int set, const int tuple[]) {
  SETSTATE& sets = state.sets;
  VARIABLESTATE& vars = state.vars;
  auto attributes = ints(state, sets.SETATTRSTART);
  int width = attributes[set + 1] - attributes[set];
  // Room is made before the member is entered, so that running out here leaves the set as it was.
  if (width > 0 && vars.NSCALARVARS + vars.NTOPVARS + width > vars.NVARCAP &&
      !GROWVARARRAYS(state, std::max({width, vars.NVARCAP, 256})))
    return MEMBER_NOMEMORY;
  if (const MEMBERADDITION failure = SET_HASH_ADD_MEMBER(state, set, tuple)) return failure;
  if (width < 1) return MEMBER_ADDED;

  BLOCK<int> late = handles(state, sets.PENDINGMEMBERS)[set];
  int count = late ? ints(state, late)[1] : 0;
  // A block needs one entry more than it has late members; with 63 noted and room for 64, the next
  // one makes it grow to 126.
  if (!late || ints(state, late).size() < count + 2) {
    if (!SIZEBLK(state, late, std::max(2 * count, 64))) return MEMBER_NOMEMORY;
    handles(state, sets.PENDINGMEMBERS)[set] = late;
  }
  vars.NTOPVARS += width;
  vars.NUMVAR = vars.NSCALARVARS + vars.NTOPVARS;
  auto variables = ints(state, late);
  variables[1] = count + 1;
  // The top variables grow downwards: with a capacity of 1000 and 20 in use, a member of width 3
  // gets 978 to 980.
  variables[count + 2] = vars.NVARCAP - vars.NTOPVARS + 1;
  ++sets.NPENDING;
  return MEMBER_ADDED;
}
