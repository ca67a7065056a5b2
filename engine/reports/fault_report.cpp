/*
 * Lists the rows and columns of a MODELFAULT, the sufficient ones before the necessary ones, each
 * part under its own heading. An unbounded model gets its variables alone; an infeasible one gets
 * its constraints and then the variable bounds, whose values are fetched from the library in
 * between. Whether the list is written as model text is settled once, at construction, and decides
 * how headings, names and rows look. An error ends the list and travels up as a message number,
 * which FAULTREPORT raises.
 */
#include "engine/reports/fault_report.h"

#include <cmath>
#include <string>

#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/interchange/library_text.h"
#include "engine/messages/display_names.h"
#include "engine/messages/errmsh.h"
#include "engine/scalarisation/semidefinite_rows.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"

namespace {

constexpr int NAMELENGTH = 200;

class LISTING {
public:
  LISTING(ENGINESTATE& state, const MODELFAULT& fault)
      : state(state), fault(fault),
        istext(state.options.TERSEO == 0 && state.text.MODELHIDDEN == 0 && !fault.unbounded),
        names(GENERATEDNAMES(state)), rows(state, names) {}

  // 0, or the number of the message that ends the list.
  FAILURE write() {
    // No bounds are fetched on this path; columns leaves lower and upper alone when the fault is
    // unbounded.
    if (fault.unbounded) {
      heading({" Variables that cause unboundedness:"});
      columns("Variables", "variable", "bounded", "variables", "unbounded");
      return 0;
    }
    heading({" Constraints and bounds that cause an infeasibility:"});
    // Only the text form takes rows from LIBRARYTEXT, so only it has to open it.
    if (istext)
      if (const FAILURE failure = rows.open()) return failure;
    if (int error = constraints(); error != 0) return error;
    // The library writes into these arrays, so they need their full size before the call, and the
    // call has to come before columns reads them.
    lower.resize(state.gen.NVARS);
    upper.resize(state.gen.NVARS);
    if (LIBFAILED(state, "QSgetLPBounds",
                  QSgetLPData(state.gen.QSMODEL, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
                              nullptr, nullptr, nullptr, lower.data(), upper.data())))
      return MSG_LIBRARY;
    columns("Variable Bounds", "bound", "feasible", "bounds", "infeasible");
    return 0;
  }

private:
  void line(const std::string& text) { WRITELINE(state, state.io.DIVERTFILE, text); }
  // In a model text it is a comment.
  void heading(std::vector<std::string> lines) {
    // A comment runs to its first ; and may span lines, so one ! in front and one ; at the very
    // end turn the whole heading into a comment. No line of a heading may hold a ; of its own.
    if (istext) {
      lines.front().insert(1, "!");
      lines.back() += ';';
    }
    line("");
    for (const std::string& text : lines) line(text);
  }

  FAILURE constraints() {
    const std::string remain = "  then the model remains infeasible.)";
    std::string matrix; // the last one that has been named
    // With 2 sufficient rows among 5, the headings come before entries 0 and 2. With none, the
    // necessary heading comes first; if all are sufficient, it isn't reached.
    for (int i = 0; i < int(fault.constraints.size()); ++i) {
      if (i == 0 && fault.sufficientconstraints > 0)
        heading({" Sufficient Rows:", " (Dropping any sufficient row will make the model feasible.)"});
      if (i == fault.sufficientconstraints) {
        // Where there are integer variables, dropping their integrality could mend the model too,
        // so the sentence has to name it.
        if (state.gen.NINTVARS > 0)
          heading({" Necessary Rows:", " (If none of the necessary and sufficient rows, or integrality",
                   "  requirements are dropped, then the model remains infeasible.)"});
        else
          heading(
              {" Necessary Rows:", " (If none of the necessary and sufficient rows are dropped,", remain});
      }
      const int constraint = fault.constraints[i];
      const ROWORDER order(state);
      // Numbers from the end of the ordinary rows on belong to matrix constraints. Several in
      // succession may yield the same text, which is written once.
      if (constraint >= order.end()) {
        const std::string text = POSDTEXT(state, constraint);
        if (text == matrix) continue; // it takes several constraints
        matrix = text;
        line((istext ? " ! " : "  ") + text + (istext ? ";" : ""));
      } else if (istext) {
        if (int error = rows.row(constraint); error != 0) return error;
        for (int k = 1; k <= rows.lines.count(); ++k) line(std::string(rows.lines.line(k)));
        // Emptied for the next constraint, which would otherwise write these lines again.
        rows.lines = {};
      } else {
        line("  " + ROWNAME(state, order.row(constraint), NAMELENGTH));
      }
    }
    return 0;
  }

  void columns(const std::string& title, const std::string& one, const std::string& sound,
               const std::string& several, const std::string& faulty) {
    for (int i = 0; i < int(fault.columns.size()); ++i) {
      if (i == 0 && fault.sufficientcolumns > 0)
        heading({" Sufficient " + title + ":",
                 " (Dropping any sufficient " + one + " will make the model " + sound + ".)"});
      if (i == fault.sufficientcolumns)
        heading({" Necessary " + title + ":",
                 " (If none of the necessary and sufficient " + several + " are dropped,",
                 "  then the model remains " + faulty + ".)"});
      // Text needs the generated names that the rows use as well; a plain list shows the names of
      // the model.
      const int column = fault.columns[i];
      std::string text = "  " + (istext ? names.column(column)
                                        : VARNAME(state, COLUMNORDER(state).variable(column), NAMELENGTH));
      // A hidden model's numbers stay hidden.
      if (!fault.unbounded && state.text.MODELHIDDEN == 0) {
        // The sign is written apart from the magnitude: an upper bound of -2.5 gives <= and a
        // minus before the text of 2.5, and other bounds have a blank in its place.
        const double bound = fault.sides[i] < 0 ? lower[column] : upper[column];
        text += std::string(fault.sides[i] < 0 ? " >= " : " <= ") + (bound < 0 ? '-' : ' ') +
                FMTDBL16G(std::fabs(bound)) + ';';
      }
      line(text);
    }
  }

  ENGINESTATE& state;
  const MODELFAULT& fault;
  const bool istext;
  // Declared before rows, which is constructed from it.
  const MODELNAMES names;
  LIBRARYTEXT rows;
  std::vector<double> lower, upper;
};

} // namespace

void FAULTREPORT(ENGINESTATE& state, const MODELFAULT& fault) {
  // Lines written before an error stay in the output, and the blank line follows either way.
  if (int error = LISTING(state, fault).write(); error != 0) ERRMSH(state, error);
  WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
}
