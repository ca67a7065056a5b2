/*
 * Writes a table with one line for each fixed variable, pairing entry k of HFIXVARS with entry k
 * of HROWPERM; without such variables it writes nothing.
 */
#include "engine/reports/fixed_variable_report.h"

#include <algorithm>
#include <string>

#include "engine/core/option_state.h"
#include "engine/messages/display_names.h"
#include "engine/session/output.h"
#include "engine/session/value_fields.h"

void FIXEDVARREPORT(ENGINESTATE& state) {
  int fixed = state.gen.NFIXED, unit = state.io.DIVERTFILE;
  if (fixed < 1) return;
  int valueWidth = SOLUTIONCELLWIDTH(state);
  // The two name columns share what the value leaves: (85 - 16 - 1) / 2 = 34 for a line of 85 and
  // a cell of 16. A line that is too narrow gives 0.
  int width = std::max(state.options.LINLEN - valueWidth - 1, 0) / 2;
  auto column = [&](std::string text) { return FLUSHRIGHT(std::move(text), width); };

  std::string margin(std::max((state.options.LINLEN - 22) / 2, 0), ' ');
  WRITEBLANKLINES(state, unit, 1);
  WRITELINE(state, unit, margin + "Fixed Variable Report");
  WRITELINE(state, unit, margin + "---------------------");
  WRITEBLANKLINES(state, unit, 1);
  // The heading ends four characters before the right edge of the value cell.
  WRITELINE(state, unit,
            ' ' + column("Variable") + column("Key Row") + std::string(valueWidth - 9, ' ') + "Value");
  // Both index arrays count from 1.
  for (int k = 1; k <= fixed; ++k) {
    int variable = ints(state, state.vars.HFIXVARS)[k], row = ints(state, state.rows.HROWPERM)[k];
    double value = reals(state, state.vars.VARPOINT)[variable];
    WRITELINE(state, unit,
              ' ' + column(FITNAME(VARNAME(state, variable), width)) +
                  column(FITNAME(ROWNAME(state, row), width)) +
                  FORMATVALUEFIELD(state, value, valueWidth, true));
  }
  WRITEBLANKLINES(state, unit, 1);
}
