// What is wrong with a model that has no solution, or none that is finite: the list of the DEBUG command.
#pragma once

#include <vector>

#include "engine/core/state.h"

// A smallest set of constraints and bounds that cannot hold together, or of columns that grow without end,
// counted as in numbering.h. The sufficient ones come first: any of them alone mends the model.
struct MODELFAULT {
  bool unbounded = false;
  std::vector<int> constraints, columns;
  std::vector<int> sides; // of the columns: -1 the lower, 1 the upper bound
  int sufficientconstraints = 0, sufficientcolumns = 0;

  bool found() const { return !constraints.empty() || !columns.empty(); }
};

// With the option TERSEO at 0 what is listed for an infeasible model compiles as a model text.
void FAULTREPORT(ENGINESTATE& state, const MODELFAULT& fault);
