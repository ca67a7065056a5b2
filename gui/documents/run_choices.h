// What the user has chosen in the dialogs of a model's runs. They open with it the next time.
#pragma once

#include "gui/documents/solution_request.h"

struct RunChoices {
  bool looksAtAll = true; // else at these rows of the text
  int firstRow = 1, lastRow = 1;
  int scenario = 1;
  SolutionRequest solution;
};
