// Finds the variable that an attribute has for given indices. The readers of the instruction code do this for
// every reference in every row, so the tables are looked up once and open loops tell their own member.
#pragma once

#include "engine/core/state.h"
#include "engine/executors/loops.h"

class ELEMENTLOOKUP {
public:
  // To be called first, and after anything that may have moved blocks.
  void refresh(WORKSPACE& work, const ENGINESTATE& state);

  // The variable of the set's attribute at `place`, 0 when there is no such member. The indices are rounded;
  // the set's members must be known.
  int find(int place, int set, const double indices[], const SETLOOPS& loops) const;

private:
  int member(int set, int first, int dimension, const double indices[], const SETLOOPS& loops) const;

  WORKSPACE* work = nullptr;
  const ENGINESTATE* state = nullptr;
  VIEW<int> SETPARSTART{nullptr, 0}, PRIMPARENTS{nullptr, 0}, SETMEMBERCOUNT{nullptr, 0}, SETKIND{nullptr, 0};
  VIEW<int> SETVARSTART{nullptr, 0}, SETATTRSTART{nullptr, 0};
};
