// The solutions of a stochastic model's scenarios.
#include <algorithm>
#include <cmath>

#include "engine/core/kept.h"
#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/core/solution_values.h"
#include "engine/core/text_scanners.h"
#include "engine/executors/scenario_store.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "engine/messages/errmsh.h"
#include "engine/reports/solution_table.h"
#include "engine/reports/stochastic_reports.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/value_fields.h"

namespace {
constexpr int VALUEWIDTH = 24;

// Prints one scenario, whose outcomes SCENARIOREPORTS has to load before write() is called, as the
// tables read their values from the state. All parts go through the same SOLUTIONTABLE, which
// holds the title back until something is printed.
class SCENARIOREPORT {
public:
  // Scenarios count from 1 here and from 0 in the store. staged has to be declared before table,
  // whose initializer uses it to leave out dual prices in a single stage.
  SCENARIOREPORT(ENGINESTATE& state, int number, bool all, std::string_view pattern)
      : state(state), scenario(state.stoch.SCENARIOSTORE[number - 1]), number(number), whole(pattern.empty()),
        staged(state.stoch.SPMODE > 0), table(state, all, pattern, SHOWSDUALS(state) && staged, number) {}

  // False: the user wants no more.
  bool write() {
    // A header that doesn't fit ends this scenario only; true lets the caller go on with the next
    // one.
    if (!header()) return true;
    if (scenario.missing > 0) {
      // No table line may follow, so the title is written now to stand above the warning.
      table.writeSection();
      line(" <WARNING: All or part of scenario's solution not available>");
    }
    // Bit 1 of missing stands for the random variables, higher bits for the rest. With 1 the
    // random table is skipped and the others are printed, with 2 only the random table appears,
    // and with 3 neither.
    if ((scenario.missing & 1) == 0 && !randomVariables()) return false;
    if (scenario.missing > 1) return true;
    if (!variables()) return false;
    if (!staged && whole) chanceSets();
    return rows();
  }

private:
  void line(const std::string& text) { WRITELINE(state, state.io.DIVERTFILE, ' ' + text); }
  void blank() { WRITEBLANKLINES(state, state.io.DIVERTFILE, 1); }

  std::string headerLine() {
    auto value = [&](double number) {
      return std::string(trimmed(FORMATVALUEFIELD(state, number, VALUEWIDTH, true)));
    };
    std::string text =
        "Scenario: " + std::to_string(number) + "   Probability: " + value(scenario.probability);
    // The objective needs a complete scenario and several stages; the probability is told in
    // either case.
    if (scenario.missing == 0 && staged) text += "   Objective: " + value(scenario.objective);
    return text;
  }

  bool header() {
    constexpr int LEASTPRECISION = 3, MARGIN = 2;
    std::string text = headerLine();
    // MARGIN stands for the two blanks that the table puts before a title. A text of 61 on a line
    // of 60 gives an excess of 3, so precision falls by 2, from 7 to 5 for instance. From 4 it
    // would fall to 2, and the warning comes instead.
    const int excess = int(text.size()) + MARGIN - state.options.LINLEN;
    if (excess > 0) { // both numbers get shorter
      const int precision = state.options.PRECIS - (excess + 1) / 2;
      if (precision < LEASTPRECISION) {
        line(" <WARNING: Output field width too small>");
        return false;
      }
      // The text is built again because headerLine() formats by the option. The scope ends before
      // any table is printed.
      KEPT lowered(state.options.PRECIS, precision);
      text = headerLine();
    }
    table.section(text);
    return true;
  }

  bool randomVariables() {
    const COLUMNORDER columns(state);
    table.begin(RANDOMTABLE);
    for (int r = 0; r < state.gen.NRANDPARAMS; ++r)
      if (!table.line(columns.random(r))) return false;
    return true;
  }

  bool variables() {
    const COLUMNORDER columns(state);
    table.begin(VARIABLETABLE);
    for (int j = 0; j < columns.count(); ++j)
      if (!table.line(columns.variable(j))) return false;
    return true;
  }

  void chanceSets() {
    const int width = table.width(), precision = state.options.PRECIS;
    auto column = [&](std::string name, const char* status) {
      // Names are cut to the width of the table, so the status column stays in line with the
      // values of the other tables.
      name = FLUSHRIGHT(name.substr(0, width), width);
      line(name + FLUSHRIGHT(status, precision + 9));
    };
    blank();
    column("CCP Set", "Status");
    for (std::size_t set = 0; set < state.stoch.CCPSETS.size(); ++set) {
      double violation;
      // The library counts scenarios and sets from 0. violation is set only if the call succeeds,
      // so known is tested before it is read.
      const bool known = QSgetStocCCPInfo(state.gen.QSMODEL, persa::ITEM_INFEASIBILITY, number - 1, int(set),
                                          &violation) == 0;
      column(state.stoch.CCPSETS[set].name, !known                                        ? "UNKNOWN"
                                            : std::fabs(violation) > state.options.ABSINT ? "UNSATISFIED"
                                                                                          : "SATISFIED");
    }
  }

  // In a single stage the rows that nothing random stands in are the same in every scenario.
  bool rows() {
    const ROWORDER order(state);
    auto random = ints(state, state.rows.HROWCHANCE);
    table.begin(SCENARIOROWTABLE);
    // A row that isn't printed still reaches the host through line(), as long as the pattern and
    // the NONZ rule let it pass.
    for (int i = order.begin(); i < order.end(); ++i)
      if (!table.line(order.row(i), staged || random[order.row(i)] != 0)) return false;
    return true;
  }

  ENGINESTATE& state;
  const SCENARIO& scenario;
  const int number;
  const bool whole, staged;
  SOLUTIONTABLE table;
};

// One file for each scenario, which the solver library writes.
[[nodiscard]] bool writeFile(ENGINESTATE& state, int scenario) {
  const std::string name = "SPSOL" + std::to_string(scenario) + ".TXT";
  // Scenario 1 is written to SPSOL1.TXT but is number 0 for the library.
  const int code = QSwriteScenarioSolutionFile(state.gen.QSMODEL, scenario - 1, name.c_str());
  if (!LIBFAILED(state, "QSwriteScenarioSolutionFile", code)) return true;
  ERRMSH(state, MSG_LIBRARY);
  return false;
}
} // namespace

bool SCENARIOREPORTS(ENGINESTATE& state, bool all, std::string_view pattern) {
  constexpr int FILES = 2; // trace level
  const int count = int(state.stoch.SCENARIOSTORE.size()), before = state.stoch.SCENARIOLOADED;
  const bool progress = showsProgress(state.host.HOSTMODE);
  if (progress) QSBPOST(state, count, " Processing scenarios...");
  int message = 0;
  for (int k = 1; k <= count && message == 0; ++k) {
    if (state.io.TRACELEVEL >= FILES && !writeFile(state, k)) break;
    // Loading comes before printing, since the report shows whatever scenario the state holds at
    // that moment. A message from either step ends the loop after this pass.
    if (!GETSCENARIOOUTCOMES(state, k))
      message = MSG_ARITHMETIC;
    else if (!SCENARIOREPORT(state, k, all, pattern).write())
      message = MSG_INTERRUPT;
    if (progress) QSBUPDT(k);
  }
  // The progress display goes first, so that it is gone when the message appears.
  if (progress) QSBREMV();
  if (message != 0) ERRMSH(state, message);
  // The loop has loaded other scenarios over the one that was held on entry, so that one is loaded
  // again, also after an interrupt; 0 means there was none.
  if (before > 0) (void)GETSCENARIOOUTCOMES(state, before); // what it lacks was told when it was loaded
  return message == 0;
}
