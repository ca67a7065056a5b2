// Finds the variable that an attribute has for given indices. The readers of the instruction code do this for
// every reference in every row, so the tables are looked up once and open loops tell their own member.
#pragma once

#include "engine/core/state.h"
#include "engine/executors/TALMOF02.h"
#include "engine/executors/loops.h"
#include "engine/executors/object_resolution.h"
#include "engine/executors/set_members.h"

class ELEMENTLOOKUP {
public:
  // To be called first, and after anything that may have moved blocks.
  void refresh(const ENGINESTATE& state);

  // The variable of the set's attribute at `place`, 0 when there is no such member. The indices are rounded;
  // the set's members must be known.
  int find(int place, int set, const double indices[], const SETLOOPS& loops) const;

private:
  int member(int set, int first, int dimension, const double indices[], const SETLOOPS& loops) const;

  const ENGINESTATE* state = nullptr;
  VIEW<int> SETPARSTART{nullptr, 0}, PRIMPARENTS{nullptr, 0}, SETMEMBERCOUNT{nullptr, 0}, SETKIND{nullptr, 0};
  VIEW<int> SETVARSTART{nullptr, 0}, SETATTRSTART{nullptr, 0};
};

inline int ELEMENTLOOKUP::member(int set, int first, int dimension, const double indices[],
                                 const SETLOOPS& loops) const {
  if (dimension == 0) {
    int number = MEMBERNUMBER(indices[0]);
    return number <= SETMEMBERCOUNT[set] ? number : 0;
  }
  if (SETKIND[set] == SET_ALL) { // all combinations, the last index runs fastest
    int before = 0;
    for (int i = 0; i < dimension; ++i) {
      int size = SETMEMBERCOUNT[PRIMPARENTS[first + i]], index = MEMBERNUMBER(indices[i]);
      if (index < 1 || index > size) return 0;
      before = before * size + index - 1;
    }
    return before + 1;
  }
  if (int current = loops.memberAt(set, indices)) return current;
  int tuple[MAXSETDIM];
  for (int i = 0; i < dimension; ++i) tuple[i] = MEMBERNUMBER(indices[i]);
  return SETHASHFIND(*state, set, tuple);
}

inline int ELEMENTLOOKUP::find(int place, int set, const double indices[], const SETLOOPS& loops) const {
  int first = SETPARSTART[set], number = member(set, first, SETPARSTART[set + 1] - first, indices, loops);
  if (number < 1) return 0;
  if (state->sets.NPENDING > 0) return MEMBERVARIABLE(*state, set, number, place);
  if (SETVARSTART[set] < 1) return 0;
  return SETVARSTART[set] + (number - 1) * (SETATTRSTART[set + 1] - SETATTRSTART[set]) + place - 1;
}
