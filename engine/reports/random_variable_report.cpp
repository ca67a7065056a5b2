// What the random variables of a stochastic model follow.
#include <algorithm>

#include "engine/core/kept.h"
#include "engine/core/name_tables.h"
#include "engine/core/numbering.h"
#include "engine/core/option_state.h"
#include "engine/executors/distribution_kinds.h"
#include "engine/executors/scenario_store.h"
#include "engine/messages/display_names.h"
#include "engine/reports/stochastic_reports.h"
#include "engine/session/output.h"
#include "engine/session/value_fields.h"

namespace {
// One object serves one report. The constructor collects the statistics of all random variables,
// then write() uses text() twice for each of them: once to measure the longest line and once to
// print it. Element r of statistics belongs to columns.random(r), so both must be walked with the
// same r.
class RANDOMVARIABLEREPORT {
public:
  RANDOMVARIABLEREPORT(ENGINESTATE& state) : state(state), columns(state) {
    for (int r = 0; r < state.gen.NRANDPARAMS; ++r)
      statistics.push_back(GETVARSOLUTION(state, columns.random(r)));
  }

  void write() {
    const int unit = state.io.DIVERTFILE, length = state.options.LINLEN;
    auto line = [&](const std::string& text) { WRITELINE(state, unit, text); };
    WRITEBLANKLINES(state, unit, 1);
    line("  Random Variable Distribution Report");
    line("  -----------------------------------");
    WRITEBLANKLINES(state, unit, 1);

    // The name column first takes what the longest text leaves, and 33 + 2 * precision is the rest
    // of the heading line. With LINLEN 80, PRECIS 7 and a longest text of 44, width is 35, the
    // heading needs 82, so excess is 2 and width becomes 33. Where that would push names below
    // GOODNAME, the mean and the deviation share the loss instead: an excess of 3 takes 2 digits
    // from each.
    constexpr int LEASTNAME = 8, GOODNAME = 21, LEASTPRECISION = 3;
    int longest = -1;
    for (int r = 0; r < state.gen.NRANDPARAMS; ++r) longest = std::max(longest, int(text(r).size()));
    int width = std::max(LEASTNAME, length - longest - 1), precision = state.options.PRECIS;
    const int excess = std::max(width + 2 * precision + 33, longest + width + 1) - length;
    if (excess > 0 && width - excess >= GOODNAME)
      width -= excess;
    else if (excess > 0)
      precision -= (excess + 1) / 2;
    if (precision < LEASTPRECISION) return line("  <WARNING: Output field width too small>");
    // cell() reads its precision from the option, so the lines below get the smaller one only by
    // way of it.
    KEPT lowered(state.options.PRECIS, precision);

    // Each cell is PRECIS + 7 wide, and these blanks make both headings end on the last column of
    // their cells.
    line(BLANKS(width + precision + 2) + "Sample" + BLANKS(precision + 1) + "Sample");
    const std::string heading = width >= 15 ? "Random Variable" : "RV";
    line(BLANKS(width + 1 - int(heading.size())) + heading + BLANKS(precision + 3) + "Mean" +
         BLANKS(precision + 1) + "StdDev      Distribution");
    for (int r = 0; r < state.gen.NRANDPARAMS; ++r) {
      const std::string name = FITNAME(VARNAME(state, columns.random(r)), width);
      line(BLANKS(1 + width - int(name.size())) + name + text(r));
    }
  }

private:
  std::string cell(double value) { return FORMATVALUEFIELD(state, value, state.options.PRECIS + 7, false); }

  std::string text(int r) {
    return cell(statistics[r].mean) + cell(statistics[r].deviation) + BLANKS(6) + followed(columns.random(r));
  }

  // Both numbers, that of the instance and that of its distribution, count from 1, and 0 means
  // that the variable follows nothing.
  std::string followed(int variable) {
    const int number = ints(state, state.vars.SPRVDIST)[variable];
    if (number == 0) return "";
    const SPINSTANCE& instance = state.stoch.SPINSTANCES[number - 1];
    const SPDISTRIBUTION& one = state.stoch.SPDISTS[instance.distribution - 1];
    auto attribute = [&](int a) { return GETNAME(state, state.sets.ATTRNAMES, a); };
    if (one.kind == DIST_ATTRIBUTES)
      return attribute(one.outcomeattribute) +
             (one.probabilityattribute > 0 ? ',' + attribute(one.probabilityattribute) : "");
    if (one.kind == DIST_TABLE) {
      // Variables of one instance that draw from a table wider than 1 are told apart by their
      // place: the third one in the list gets ",3".
      const auto place = std::find(instance.variables.begin(), instance.variables.end(), variable);
      return one.name + ',' + instance.name +
             (one.width > 1 ? ',' + std::to_string(place - instance.variables.begin() + 1) : "");
    }
    std::string text = FINDDISTRIBUTION(one.kind)->name;
    for (double parameter : one.numbers) {
      // cell() pads on the left, and without the cut those blanks would stand after each comma.
      const std::string value = cell(parameter);
      text += ',' + value.substr(value.find_first_not_of(' '));
    }
    return text;
  }

  ENGINESTATE& state;
  const COLUMNORDER columns;
  std::vector<SCENARIOSTATISTICS> statistics;
};
} // namespace

void RVDISTREPORT(ENGINESTATE& state) {
  if (state.stoch.SPMODE >= 0) RANDOMVARIABLEREPORT(state).write();
}
