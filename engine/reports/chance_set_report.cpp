// How often the chance-constraint sets of a stochastic model hold.
#include <algorithm>

#include "engine/core/option_state.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "engine/reports/solution_table.h"
#include "engine/reports/stochastic_reports.h"
#include "engine/session/output.h"
#include "engine/session/persa_adapters.h"
#include "engine/session/value_fields.h"

namespace {
constexpr int COUNTWIDTH = 13, SENSEWIDTH = 6;

class CHANCESETREPORT {
public:
  // The name gets what the other columns leave: 13 + 6 and two cells of PRECIS + 9 make 37 + 2 *
  // PRECIS. With LINLEN 85 and PRECIS 7 that is 34, or 18 when the column of weights takes another
  // 16.
  CHANCESETREPORT(ENGINESTATE& state)
      : state(state), sets(state.stoch.CCPSETS), cell(state.options.PRECIS + 9),
        weighted(std::any_of(sets.begin(), sets.end(), [](const CHANCESET& set) { return set.weight != 0; })),
        name(state.options.LINLEN - 2 * state.options.PRECIS - 37 - (weighted ? cell : 0)) {}

  void write() {
    blank();
    line("  CCP Sets Report");
    line("  ---------------");
    constexpr int LEASTNAME = 4;
    // Has to return before any set is written, as the width may even be negative here.
    if (name < LEASTNAME) return line("  <WARNING: Output field width too small>");
    blank();
    line(FLUSHRIGHT("Unsatisfied", name + COUNTWIDTH) + FLUSHRIGHT("Actual", cell) +
         FLUSHRIGHT("Target", SENSEWIDTH + cell));
    const std::string heading = "Set Name/Members";
    line(FLUSHRIGHT(name >= int(heading.size()) ? heading : "", name) + FLUSHRIGHT("Scenarios", COUNTWIDTH) +
         FLUSHRIGHT("Probability", cell) + FLUSHRIGHT("Dir", SENSEWIDTH) + FLUSHRIGHT("Probability", cell) +
         (weighted ? FLUSHRIGHT("Obj Weight", cell) : ""));
    for (std::size_t i = 0; i < sets.size(); ++i) set(int(i));
  }

private:
  void line(const std::string& text) { WRITELINE(state, state.io.DIVERTFILE, text); }
  void blank() { WRITEBLANKLINES(state, state.io.DIVERTFILE, 1); }
  std::string value(double number) { return FORMATVALUEFIELD(state, number, cell, false); }

  // Goes through the scenarios once for each set, and counts those in which some member fails
  // while it adds up the probabilities of the others.
  void set(int number) {
    const CHANCESET& one = sets[number];
    int failed = 0;
    double holds = 0;
    bool known = true;
    // The first call that fails ends the loop, and both results are then shown as N/A instead of
    // as partial sums.
    for (int scenario = 0; scenario < state.stoch.NSCENARIOS && known; ++scenario) {
      int fails = 0;
      double probability = 0;
      known = QSgetStocCCPInfo(state.gen.QSMODEL, persa::ITEM_CHANCEFAILS, scenario, number, &fails) == 0 &&
              QSgetStocParOutcomes(state.gen.QSMODEL, scenario, nullptr, &probability) == 0;
      // Adds 1 however many members fail. With 0, 2 and 1 failures at probabilities 0.5, 0.3 and
      // 0.2, failed ends at 2 and holds at 0.5.
      failed += fails > 0;
      if (fails == 0) holds += probability;
    }
    blank();
    line(FLUSHRIGHT(one.name.substr(0, name), name) +
         FLUSHRIGHT(known ? std::to_string(failed) : "N/A", COUNTWIDTH) +
         (known ? value(holds) : FLUSHRIGHT("N/A", cell)) + FLUSHRIGHT(one.relation(), SENSEWIDTH) +
         value(one.probability) +
         (!weighted         ? ""
          : one.weight != 0 ? value(one.weight)
                            : FLUSHRIGHT("N/A", cell)));
    for (int row : one.rows) line(FLUSHRIGHT(FITNAME(ROWNAME(state, row), name), name));
  }

  ENGINESTATE& state;
  const std::vector<CHANCESET>& sets;
  // Members are initialised in the order of their declaration, and the width of the name is worked
  // out from cell and weighted, so these two have to stand before it.
  const int cell;
  const bool weighted;
  const int name; // width
};
} // namespace

void CCPSETSREPORT(ENGINESTATE& state) {
  // Without sets nothing is written, not even the blank line.
  if (state.stoch.CCPSETS.empty()) return;
  CHANCESETREPORT(state).write();
  WRITEBLANKLINES(state, state.io.DIVERTFILE, 1);
  PRINTB();
}
