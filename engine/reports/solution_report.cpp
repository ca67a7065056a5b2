/*
 * Prints the solution of a model and decides whether the one held still counts as current. OUTSOL
 * passes its arguments to report(), which checks the pattern, the width and the presence of a
 * solution before it starts the tables. An ordinary model gets a table of variables and one of
 * rows; a stochastic one gets its first stage here, and the other reports add chance sets, stages,
 * distributions and scenarios. SOLUTIONREPORT runs the tables and gathers what they leave out, so
 * its closing remarks must come after them. A false from any table means an interrupt and ends the
 * listing with a truncation mark.
 */
#include "engine/reports/solution_report.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <string>

#include "engine/compiler/model_stages.h"
#include "engine/core/option_state.h"
#include "engine/core/solution_values.h"
#include "engine/generator/storage.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "engine/messages/errmsh.h"
#include "engine/reports/model_statistics.h"
#include "engine/reports/name_patterns.h"
#include "engine/reports/solution_table.h"
#include "engine/reports/stochastic_reports.h"
#include "engine/reports/variable_order.h"
#include "engine/session/interrupts.h"
#include "engine/session/output.h"
#include "engine/session/title.h"
#include "engine/session/value_fields.h"

namespace {

// Its tables share one SOLUTIONTABLE, so the pattern words still unmatched and the count of lines
// carry over from one to the next. tellLeftOut() and tellUnknown() are complete only once
// variables() and rows() have run.
class SOLUTIONREPORT {
public:
  SOLUTIONREPORT(ENGINESTATE& state, bool all, std::string_view pattern)
      : state(state), pattern(pattern), table(state, all, pattern, SHOWSDUALS(state)) {}

  // False: the user wants no more.
  template <class LISTED>
  bool variables(bool redcosts, LISTED listed) {
    table.begin(VARIABLETABLE, redcosts);
    return FOREACHVARIABLE(state, [&](int variable) {
      // The order matters: leavesOut() may note a name, so it must not see a variable that isn't
      // listed. Only a false from line() stops the walk.
      return !listed(variable) || leavesOut(variable) || table.line(variable);
    });
  }

  template <class LISTED>
  bool rows(LISTED listed) {
    table.begin(ROWTABLE);
    for (int row = 1; row <= state.rows.NUMCON; ++row)
      if (listed(row) && !table.line(row)) return false;
    return true;
  }

  // What is decided before anything random is known, and what is no decision.
  bool firstStage() {
    // Kinds below VS_FIXED are the decisions, and those of stage 0 come first. Rows must be in
    // stage 0 and have no entry in HROWCHANCE. The last table takes kinds from VS_FIXED on,
    // whatever their stage, and has no reduced costs.
    auto kind = ints(state, state.vars.VARSTATE), stage = ints(state, state.vars.VARSTAGE);
    auto rowstage = ints(state, state.rows.ROWSTAGE), random = ints(state, state.rows.HROWCHANCE);
    table.section("Stage 0 Solution");
    if (!variables(true, [&](int v) { return kind[v] < VS_FIXED && stage[v] == 0; })) return false;
    if (!rows([&](int row) { return rowstage[row] == 0 && random[row] == 0; })) return false;
    table.section("Fixed Variables/Parameters");
    return variables(false, [&](int v) { return kind[v] >= VS_FIXED; });
  }

  // Says which numbers of CALC the tables don't show.
  void tellLeftOut() {
    if (leftout.empty()) return;
    std::string line = "  Not computed from a solution";
    // The first name follows a colon and the others a comma, as in ": COST, RATE".
    for (const char* mark = ": "; const std::string& name : leftout) {
      line += mark + name;
      mark = ", ";
    }
    WRITEAPART(state, state.io.DIVERTFILE, line);
  }

  void tellUnknown() {
    if (table.unfound().empty()) return;
    std::string line = "  No variable or row is named";
    for (const std::string& word : table.unfound()) line += ' ' + word;
    WRITEAPART(state, state.io.DIVERTFILE, line);
  }

private:
  // A NaN marks a value that was not computed, and true keeps it out of the table. Names outside
  // the pattern leave no trace. The set keeps an attribute once: COST(A) and COST(B) both become
  // COST.
  bool leavesOut(int variable) {
    if (!std::isnan(SHOWNVALUE(state, variable))) return false;
    std::string name = VARNAME(state, variable);
    if (!WRITEWORDS(pattern, name)) return true;
    table.found(name);
    RECVAR(name, NAN, NAN); // a chart keeps its place
    if (ints(state, state.vars.VARSTATE)[variable] == VS_DATA) leftout.insert(name.substr(0, name.find('(')));
    return true;
  }

  ENGINESTATE& state;
  const std::string_view pattern;
  SOLUTIONTABLE table;
  std::set<std::string> leftout; // variables, and attributes without their indices
};

// A word may hold one * only.
bool validPattern(std::string_view pattern) {
  // star remembers a * in the current word, and a blank clears it. So "A* B*" passes, while "A*B*"
  // fails at its second star.
  bool star = false;
  for (char c : pattern) {
    if (c == '*' && star) return false;
    star = c == '*' || (star && c != ' ');
  }
  return true;
}

// Nobody has to look for a better one.
bool isLasting(const ENGINESTATE& state) {
  const int status = state.solution.SOLSTATUS;
  // A merely feasible point is enough only where there is no objective to improve.
  return status == QS_OPTIMAL || status == QS_LOCALOPT || status == QS_CUTOFF ||
         (status == QS_FEASIBLE && state.rows.OBJROW == 0);
}

void report(ENGINESTATE& state, bool all, std::string_view heading, std::string_view pattern,
            REPORTMESSAGES messages) {
  int unit = state.io.DIVERTFILE;
  // Later tests for the whole model ask only whether the pattern is empty, so "*" has to become
  // that first.
  if (pattern == "*") pattern = {};
  if (pattern.empty()) LINEARIZATIONREPORT(state, unit);
  if (!validPattern(pattern)) {
    ERRMSH(state, MSG_WILDCARDS);
    return;
  }
  bool wanted = state.options.DUALCO >= 1;
  if (NAMECOLUMN(state, SHOWSDUALS(state)) < 1) {
    ERRMSH(state, MSG_WIDEREPORT);
    return;
  }
  if (!state.solution.SOLVALID) {
    if (messages) ERRMSH(state, MSG_NOSOLUTION);
    return;
  }
  const bool stochastic = state.stoch.SPMODE >= 0;
  if (wanted && !state.solution.DUALSVALID && messages && !stochastic) ERRMSH(state, MSG_NODUALS);
  // An outdated solution is still printed after the message. For OFRUN only the status is asked,
  // not whether the model text still matches.
  if (messages && !(messages == OFRUN ? isLasting(state) : TSTOPT(state))) ERRMSH(state, MSG_OUTDATED);
  bool progress = showsProgress(state.host.HOSTMODE);
  if (progress) QSBPOST(state, state.vars.NUMVAR + state.rows.NUMCON, " Building solution report ...");
  if (!heading.empty()) {
    WRITELINE(state, unit, ' ' + std::string(heading));
  } else if (state.text.NLINES >= 1) {
    WRITEBLANKLINES(state, unit, 1);
    PRINTTITLE(state, unit, TITLE_REPORT);
  }
  SLIDEVECTORS(state);

  if (stochastic && all && pattern.empty()) CCPSETSREPORT(state);
  SOLUTIONREPORT tables(state, all, pattern);
  auto every = [](int) { return true; };
  // Each path stops at the first interrupted table, so no rows follow a broken list of variables.
  const bool whole = stochastic ? tables.firstStage() : tables.variables(true, every) && tables.rows(every);
  if (whole) {
    tables.tellLeftOut();
    // A stochastic listing can't tell yet which words are unknown, because the scenario tables
    // that follow match names on their own.
    if (all && !stochastic && heading.empty() && messages) tables.tellUnknown();
    if (stochastic) {
      if (all && pattern.empty()) {
        STAGINGREPORT(state);
        RVDISTREPORT(state);
      }
      SCENARIOREPORTS(state, all, pattern);
    }
    WRITEBLANKLINES(state, unit, 1);
    PRINTB();
  } else {
    WRITEAPART(state, unit, "<...truncated...>");
    ERRMSH(state, MSG_INTERRUPT);
  }
  if (progress) QSBREMV();
}

} // namespace

void OUTSOL(ENGINESTATE& state, bool all, std::string_view heading, std::string_view pattern,
            REPORTMESSAGES messages) {
  const AFTERSOLVE reporting(state);
  report(state, all, heading, pattern, messages);
}

bool TSTOPT(ENGINESTATE& state) {
  // The model text is compared only if the status is a lasting one.
  return isLasting(state) && HOLDSSOLUTION(state);
}
