/*
 * Writes the generated model, or only its nonlinear rows, as model text. FORMULATIONREPORT writes
 * the heading itself, and write collects the rest in a LIBRARYTEXT: rows first, then sets, types
 * and bounds, priorities, blocks and uncertainty. The collected lines are output afterwards, also
 * when write stopped early, so the text up to the error appears before its message.
 */
#include "engine/interchange/formulation_report.h"

#include <string>
#include <vector>

#include "engine/core/name_tables.h"
#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/interchange/library_text.h"
#include "engine/interchange/uncertainty_text.h"
#include "engine/messages/errmsh.h"
#include "engine/scalarisation/semidefinite_rows.h"
#include "engine/session/output.h"
#include "engine/session/title.h"

namespace {

constexpr const char* SUBSTITUTIONNOTE[] = {
    " !                       *** WARNING ***                        ;",
    " ! Fixed variables have been substituted out of the formulation.;",
    " ! To include fixed variables in the formulation you must go to ;",
    " ! the TALMO|Options|Model Generator tab and set the \"Fixed Var ;",
    " ! Reduction\" option to \"None\" and regenerate the model. Be sure;",
    " ! to return this option to its default setting before solving. ;",
};

void writePriorities(ENGINESTATE& state, const MODELNAMES& names, LIBRARYTEXT& text) {
  const COLUMNORDER columns(state);
  for (const PRIORITY& entry : state.vars.PRIORITYLIST) {
    // Priorities are kept by the engine's variable, names by the library's column. Entries with
    // priority 0 and variables without a column of their own are left out.
    const int column = columns.column(entry.variable);
    if (entry.priority == 0 || !columns.holds(column)) continue;
    text.declare("@PRIORITY( " + names.column(column) + ", " + std::to_string(entry.priority) + ");");
  }
  text.flush();
}

void writeBlocks(ENGINESTATE& state, const MODELNAMES& names, LIBRARYTEXT& text) {
  if (state.rows.NROWVALUE == 0) return;
  auto block = ints(state, state.rows.ROWBLOCK);
  const ROWORDER rows(state);
  // ROWBLOCK goes by the engine's row number, hence rows.row(i), while the name goes by the
  // library's number i.
  for (int i = rows.begin(); i < rows.end(); ++i)
    text.declare("@BLOCKROW( " + std::to_string(block[rows.row(i)]) + ", " + names.constraint(i) + ");");
  text.flush();
}

// 0, or the number of the message that tells why the text ends early.
FAILURE write(ENGINESTATE& state, bool nonlinear, const MODELNAMES& names, LIBRARYTEXT& text) {
  // open comes before useLists, because for a nonlinear model it fills the same lists from the
  // library and would overwrite those of the engine.
  if (int error = text.open()) return error;
  // The matrix tells no random variables.
  if (state.stoch.SPMODE >= 0) text.useLists(state.scalar);
  const ROWORDER rows(state);
  if (state.rows.OBJROW != 0 && !(nonlinear && text.isLinear(OBJECTIVE)))
    if (int error = text.row(OBJECTIVE)) return error;
  for (int i = rows.begin(); i < rows.end(); ++i) {
    if (nonlinear && text.isLinear(i)) continue;
    if (int error = text.row(i)) return error;
    QSBUPDT(i);
  }
  // The nonlinear rows alone are no complete model, so they get neither declarations nor END.
  if (nonlinear) return 0;
  std::vector<std::string> sets;
  // SOSNAMES counts from 1 and the vector from 0; sets expects the names in the library's order.
  for (int s = 1; s <= state.vars.NSOSSETS; ++s) sets.push_back(GETNAME(state, state.vars.SOSNAMES, s));
  if (int error = text.declarations(sets)) return error;
  writePriorities(state, names, text);
  writeBlocks(state, names, text);
  WRITEUNCERTAINTY(state, names, text);
  // Its elements are variables of their own here.
  for (int constraint : state.vars.POSDROW)
    text.lines.add(" ! This text leaves out " + POSDTEXT(state, constraint) + ';');
  text.lines.add("END");
  text.lines.add("");
  return 0;
}

} // namespace

void FORMULATIONREPORT(ENGINESTATE& state, bool nonlinear) {
  // Asked once, so that the bar is removed exactly if it was put up.
  bool progress = showsProgress(state.host.HOSTMODE);
  if (progress) QSBPOST(state, state.gen.NROWS, " Building formulation report ...");
  const int unit = state.io.DIVERTFILE;
  if (!nonlinear) {
    WRITELINE(state, unit, "MODEL:");
    if (state.gen.NFIXED > 0)
      for (const std::string_view line : SUBSTITUTIONNOTE) // without its ";" the comment would go on
        WRITELINE(state, unit, line.substr(state.options.LINLEN < int(line.size())));
  }
  PRINTTITLE(state, unit, TITLE_STATEMENT);
  const MODELNAMES names = GENERATEDNAMES(state);
  LIBRARYTEXT text(state, names);
  const int error = write(state, nonlinear, names, text);
  for (int k = 1; k <= text.lines.count(); ++k) WRITELINE(state, unit, text.lines.line(k));
  if (error != 0) ERRMSH(state, error);
  if (progress) QSBREMV();
  PRINTB();
}
