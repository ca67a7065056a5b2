// Charts of a solution, as the dialog or the @CHART statement of a model describes them.
#pragma once

#include <QStringList>

#include "engine/core/state.h"
#include "gui/charts/chart_data.h"
#include "gui/documents/solution_request.h"

// The words of a request, series by series, and the names put in order: X( A, B) is one word.
std::vector<QStringList> seriesOf(QString& names);

// On the thread that has the engine. A chart for each of the solutions (from 0; none: the one held); where
// there is nothing to show it says why. `file`: the model's, for the title.
std::vector<ChartData> collect(ENGINESTATE& state, SolutionRequest& request,
                               const std::vector<int>& solutions, const QString& file);
