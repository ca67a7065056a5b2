/*
 * Prints two tables, for objective coefficients and for right-hand sides, with the current value
 * and the allowable increase and decrease. RANGEREPORT wraps report() in a progress display if the
 * host shows one. report() first checks that the four range arrays exist and that names have room,
 * and leaves with a message before printing if not. Both tables share one LAYOUT, which
 * writeHeadings and writeLine must use alike for headings to stand over their values.
 */
#include "engine/reports/range_report.h"

#include <algorithm>
#include <string>

#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/core/solution_values.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "engine/messages/errmsh.h"
#include "engine/reports/variable_order.h"
#include "engine/session/output.h"
#include "engine/session/value_fields.h"

namespace {

// Column widths: the values stand `column` apart, their cells are `cell` wide, names take `name`.
struct LAYOUT {
  // With PRECIS 7 and LINLEN 80, column is 16, cell 17 and name 80 - 48 - 9 = 23. A line then
  // takes 2 + 23 + 4 + 3 * 17 = 80 characters, exactly the line length.
  explicit LAYOUT(const ENGINESTATE& state)
      : column(state.options.PRECIS >= 4 ? state.options.PRECIS + 9 : 12), cell(state.options.PRECIS + 10),
        name(state.options.LINLEN - 3 * column - 9) {}
  int column, cell, name;
};

// A word ends 4 places before the end of its cell: in a cell of 17, INFINITY gets 5 blanks before
// it and 4 after.
std::string valueCell(const ENGINESTATE& state, const LAYOUT& layout, double value, const char* word) {
  if (!word) return FORMATVALUEFIELD(state, value, layout.cell, true);
  return BLANKS(layout.cell - 4 - int(std::char_traits<char>::length(word))) + word + BLANKS(4);
}

// A nonlinear item loses only its current value to the word; its increase and decrease are still
// printed.
void writeLine(ENGINESTATE& state, const LAYOUT& layout, const std::string& name, double current,
               double increase, double decrease, bool nonlinear) {
  auto allowable = [&](double value) {
    return valueCell(state, layout, value, value >= LIBINF ? "INFINITY" : nullptr);
  };
  WRITELINE(state, state.io.DIVERTFILE,
            "  " + BLANKS(layout.name - int(name.size())) + name + BLANKS(4) +
                valueCell(state, layout, current, nonlinear ? "NONLINEAR" : nullptr) + allowable(increase) +
                allowable(decrease));
}

// titleWidth must be the length of title, since half of what it leaves of the three columns goes
// in front to centre it.
void writeHeadings(ENGINESTATE& state, const LAYOUT& layout, const std::string& title, int titleWidth,
                   const std::string& second) {
  int unit = state.io.DIVERTFILE, a = layout.column;
  WRITELINE(state, unit, ' ' + BLANKS(layout.name + (3 * a - titleWidth) / 2 + 1) + title);
  WRITEBLANKLINES(state, unit, 1);
  WRITELINE(state, unit,
            ' ' + BLANKS(layout.name + a - 5) + "Current" + BLANKS(a - 8) + "Allowable" + BLANKS(a - 8) +
                "Allowable");
  WRITELINE(state, unit, ' ' + second + BLANKS(a - 7) + "Increase" + BLANKS(a - 7) + "Decrease");
}

void report(ENGINESTATE& state) {
  const SOLUTIONSTATE& solution = state.solution;
  const GENERATEDSTATE& gen = state.gen;
  int unit = state.io.DIVERTFILE;
  if (!solution.HOBJINC || !solution.HOBJDEC || !solution.HRHSINC || !solution.HRHSDEC) {
    ERRMSH(state, MSG_NORANGEANALYSIS);
    return;
  }
  LAYOUT layout(state);
  if (layout.name < 1) {
    ERRMSH(state, MSG_WIDEREPORT);
    return;
  }
  WRITEAPART(state, unit, " Ranges in which the basis is unchanged:");
  writeHeadings(state, layout, "Objective Coefficient Ranges:", 29,
                BLANKS(layout.name - 7) + "Variable" + BLANKS(layout.column - 10) + "Coefficient");

  int written = 0;
  FOREACHVARIABLE(state, [&](int variable) {
    int column = COLUMNORDER(state).column(variable) + 1;
    // Variables without a column in this range are passed over, and true lets the walk go on to
    // the next one.
    if (column < 1 || column > std::min(gen.NVARS, gen.NEXPVARS)) return true;
    writeLine(state, layout, FITNAME(VARNAME(state, variable), layout.name), reals(state, gen.RBOBJ)[column],
              reals(state, solution.HOBJINC)[column], reals(state, solution.HOBJDEC)[column],
              gen.RBVARNL && (ints(state, gen.RBVARNL)[column] & 1));
    QSBUPDT(++written);
    return true;
  });
  if (gen.NROWS <= 0) return;

  WRITEBLANKLINES(state, unit, 1);
  writeHeadings(state, layout, "Righthand Side Ranges:", 22,
                BLANKS(layout.name - 2) + "Row" + BLANKS(layout.column - 2) + "RHS");
  const ROWORDER rows(state);
  for (int i = rows.begin(); i < rows.end(); ++i) {
    // Position i of the row order stands at i + 2 in the row arrays, while columns above are
    // shifted by 1 only.
    double increase = reals(state, solution.HRHSINC)[i + 2], decrease = reals(state, solution.HRHSDEC)[i + 2];
    // ZEROTOL gets local copies, so the stored ranges keep their values.
    ZEROTOL(state, increase);
    ZEROTOL(state, decrease);
    writeLine(state, layout, FITNAME(ROWNAME(state, rows.row(i)), layout.name),
              reals(state, gen.RBRHS)[i + 2], increase, decrease,
              gen.RBROWNL && (ints(state, gen.RBROWNL)[i + 2] & 1));
    // The count runs on from the variables, because the progress total covers variables and rows
    // together.
    QSBUPDT(++written);
  }
  WRITEBLANKLINES(state, unit, 1);
}

} // namespace

void RANGEREPORT(ENGINESTATE& state) {
  if (!showsProgress(state.host.HOSTMODE)) return report(state);
  QSBPOST(state, state.vars.NUMVAR + state.rows.NUMCON, " Building sensitivity analysis report ...");
  report(state);
  // report() also returns here after a refusal, so the progress display is removed in that case,
  // too.
  QSBREMV();
}
