// The stages of a stochastic model.
#include <algorithm>

#include "engine/core/numbering.h"
#include "engine/messages/display_names.h"
#include "engine/reports/solution_table.h"
#include "engine/reports/stochastic_reports.h"
#include "engine/session/output.h"

namespace {
constexpr int STAGEWIDTH = 16;
} // namespace

void STAGINGREPORT(ENGINESTATE& state) {
  // The report is for several stages, so an SPMODE of 0 gets none.
  if (state.stoch.SPMODE < 1) return;
  // NAMECOLUMN can fall below 0 on a short line, and a width can't.
  const int unit = state.io.DIVERTFILE, width = std::max(0, NAMECOLUMN(state, SHOWSDUALS(state)));
  auto line = [&](const std::string& text) { WRITELINE(state, unit, ' ' + text); };
  auto heading = [&](const char* what) {
    WRITEBLANKLINES(state, unit, 1);
    line(FLUSHRIGHT(what, width) + FLUSHRIGHT("Stage", STAGEWIDTH));
  };
  auto item = [&](const std::string& name, int stage, bool given) {
    // The star stands behind the stage column, so the numbers stay aligned.
    line(FLUSHRIGHT(name, width) + FLUSHRIGHT(std::to_string(stage), STAGEWIDTH) + (given ? "" : "*"));
  };
  WRITEBLANKLINES(state, unit, 1);
  line(" Staging Report");
  line(" --------------");

  const COLUMNORDER columns(state);
  auto stage = ints(state, state.vars.VARSTAGE), given = ints(state, state.vars.VARSTAGESET);
  auto name = [&](int variable) { return FITNAME(VARNAME(state, variable), width); };
  heading("Random Variable");
  // Random variables store their stage as -stage - 1, which keeps stage 0 negative: -1 is stage 0
  // and -3 is stage 2. They never get a star.
  for (int r = 0; r < state.gen.NRANDPARAMS; ++r)
    item(name(columns.random(r)), -stage[columns.random(r)] - 1, true);
  heading("Variable");
  for (int j = 0; j < columns.count(); ++j) {
    const int variable = columns.variable(j);
    item(name(variable), stage[variable], given[variable] != 0);
  }

  const ROWORDER rows(state);
  auto rowstage = ints(state, state.rows.ROWSTAGE), rowgiven = ints(state, state.rows.ROWSTAGESET);
  auto rowitem = [&](int row) {
    // Only a positive entry counts as given; rows with 0 or less get the star.
    item(FITNAME(ROWNAME(state, row), width), rowstage[row], rowgiven[row] > 0);
  };
  // The heading needs at least one row to follow, be it the objective, which is listed first, or
  // one from the row order.
  if (state.rows.OBJROW != 0 || rows.begin() < rows.end()) heading("Row");
  if (state.rows.OBJROW != 0) rowitem(state.rows.OBJROW);
  for (int i = rows.begin(); i < rows.end(); ++i) rowitem(rows.row(i));
  WRITEBLANKLINES(state, unit, 1);
  line(FLUSHRIGHT("(*) Stage was inferred", width + STAGEWIDTH));
}
