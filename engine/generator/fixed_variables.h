// Finds the variables that the model's equalities determine, and gives them their values.
#pragma once

#include <vector>

#include "engine/core/state.h"

// Statuses of the structural analyser that are its own; the others are those of a run (RUNSTATUS), raised by
// 2, and by 5 from 37 on.
enum ANALYSERSTATUS {
  ANALYSER_NOMEMORY = 1,
  ANALYSER_ILLDEFINED = 2, // an expression waits for a value that nothing determines
  ANALYSER_STOPPED = 12,
  ANALYSER_TIMELIMIT = 34,
  ANALYSER_ITERLIMIT = 35,
  ANALYSER_OUTOFMEMORY = 21,
  ANALYSER_NOROOT = 39,    // a row cannot be solved for its variable
  ANALYSER_NONUNIQUE = 41, // done, but some roots were not the only ones
};

// 0, or the status for an interrupt.
int POLLANALYSER(ENGINESTATE& state);

// The line of the model text where a row begins.
int ROWLINE(WORKSPACE& work, ENGINESTATE& state, int row);

struct ROWCOUNTS {
  int singletons = 0, equalities = 0, inequalities = 0; // equalities: with two variables or more
};

// Fills HEQNVARS for the rows from `first` on.
void CLASSIFYROWS(WORKSPACE& work, ENGINESTATE& state, int first, ROWCOUNTS& counts);

// Fixes what the rows known so far determine. `again` tells that another pass may fix more.
int FIXVARIABLES(WORKSPACE& work, ENGINESTATE& state, const ROWCOUNTS& counts, int pass, bool& again);

// The final order of rows and variables, the fixed ones first.
void NUMBERMODEL(WORKSPACE& work, ENGINESTATE& state);

// Marks the variables of matrices that are declared positive semidefinite; false: no memory.
bool MARKPOSD(WORKSPACE& work, ENGINESTATE& state);
