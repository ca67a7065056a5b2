// Asks whether a solution shall be reported or charted, and what of it.
#pragma once

#include <QStringList>

#include "gui/documents/solution_request.h"

// The lists offer the names of variables and rows, and those of sets. False: cancelled, nothing has changed.
bool askForSolution(SolutionRequest& request, const QStringList& names, const QStringList& sets);
