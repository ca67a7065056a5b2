// The solution of a model as its user wants to see it: a report or charts.
#include <QMessageBox>

#include <algorithm>

#include "engine/core/name_tables.h"
#include "engine/messages/errmsh.h"
#include "engine/reports/name_patterns.h"
#include "engine/reports/solution_report.h"
#include "engine/session/options.h"
#include "engine/session/output.h"
#include "engine/solver/result_summary.h"
#include "gui/basics/desk.h"
#include "gui/charts/chart_window.h"
#include "gui/charts/solution_chart.h"
#include "gui/runs/model_run.h"
#include "gui/runs/solution_dialog.h"
#include "gui/session/recorded_values.h"

namespace {

// Appends, so that several tables can fill one list. The engine's names count from 1.
void list(const ENGINESTATE& state, const NAMES& names, int count, QStringList& found) {
  for (int i = 1; i <= count; ++i) found << QString::fromStdString(GETNAME(state, names, i));
}

} // namespace

// Without a header of the user's own, the summary comes first and the listing is that of a full
// solution. With one, the summary is left out and OUTSOL is told to be quiet. Then each word that
// matched nothing gets a line.
void reportSolution(ENGINESTATE& state, SolutionRequest& request) {
  QStringList words;
  for (const QStringList& series : seriesOf(request.names)) words << series;
  const std::string header = request.header.toStdString();
  if (header.empty()) RESULTSUMMARY(state);
  // Must exist before OUTSOL runs, since the loop below looks in it for what has been listed.
  const ValueRecorder listed;
  OUTSOL(state, !request.nonzeroOnly, header, words.join(' ').toUpper().toStdString(),
         header.empty() ? OFSOLUTION : QUIET);
  for (const QString& word : words) {
    const std::string name = word.toUpper().toStdString();
    // A word may be a pattern, so it is matched against each listed name. If none fits, X gives
    // "There is nothing to list for X." and * gives "There is nothing to list."
    const bool found = std::any_of(listed.values.begin(), listed.values.end(),
                                   [&](const RecordedValue& value) { return WRITEWORDS(name, value.name); });
    if (!found && state.solution.SOLVALID)
      WRITELINE(state, state.io.DIVERTFILE,
                " There is nothing to list" + (name == "*" ? "" : " for " + name) + '.');
  }
}

// The first run collects the names for the dialog, the second writes the report or gathers the
// charts. If the engine is busy or the dialog is cancelled, nothing more happens.
void askSolution(TextDocument& model) {
  SolutionRequest& request = model.choices.solution;
  QStringList names, sets;
  const bool listed = runOn(model, [&](ENGINESTATE& state) {
    const SETSTATE& all = state.sets;
    list(state, all.SCALARNAMES, state.vars.NSCALARVARS, names);
    list(state, all.ATTRNAMES, all.NATTRS, names);
    list(state, all.ROWNAMES, all.NROWNAMES, names);
    list(state, all.SETNAMES, all.NSETS, sets);
    // The dialog starts with the number that the engine uses now, not with the one the model
    // remembers.
    request.bins = state.options.NUMBIN;
  });
  if (!listed || !askForSolution(request, names, sets)) return;

  if (request.output == SolutionRequest::TEXT) {
    reportOn(model, WINDOW_SOLUTION, [&](ENGINESTATE& state) { reportSolution(state, request); });
    return;
  }
  std::vector<ChartData> charts;
  const bool done = runOn(model, [&](ENGINESTATE& state) {
    // If this test fails, the message is given and the charts are collected all the same.
    if (!TSTOPT(state)) ERRMSH(state, MSG_OUTDATED);
    state.options.NUMBIN = request.bins; // the next histograms have as many
    charts = collect(state, request, {}, model.path.isEmpty() ? model.modelName : model.path);
  });
  if (!done) return;
  for (ChartData& chart : charts) {
    // A chart that has no values but a reason for it becomes a message, and the remaining charts
    // still get their windows.
    if (chart.values.empty() && !chart.missing.empty()) {
      QMessageBox::warning(&desk(), "TALMO", QString::fromStdString(chart.missing));
      continue;
    }
    auto* window = new ChartWindow(std::move(chart));
    window->source = &model;
    desk().show(window);
  }
}
