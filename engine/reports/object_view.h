// The outline of the model: its sets with their attributes, its rows and its scalar variables, as the window
// program shows them in a tree.
#pragma once

#include "engine/core/state.h"

// Kinds of entries; the level of each stands behind it.
enum OBJVIEWKIND {
  VIEW_MODEL = 0,        // 0
  VIEW_SETS = 1,         // 1
  VIEW_SET = 6,          // 2
  VIEW_ATTRIBUTE = 7,    // 3
  VIEW_SCALAR = 10,      // 2
  VIEW_ROW = 12,         // 2, 3 for one without a name
  VIEW_UNNAMEDROWS = 13, // 2
  VIEW_SCALARS = 16,     // 1
  VIEW_ROWS = 17         // 1
};

void BUILDOUTLINE(WORKSPACE& work, ENGINESTATE& state); // fills state.output.OBJVWENTRIES
