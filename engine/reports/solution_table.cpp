/*
 * Lays out table lines for variables and rows, and hands their names, values and prices to the
 * host through RECVAR. A TABLEKIND supplies the names, the columns and the rule for NONZ. The
 * caller sets a title with section(), picks a kind with begin() and then calls line() for each
 * item; begin() has to come first, as line() reads the kind through a pointer. Title and heading
 * wait for the first printed line, so a table without lines leaves no trace.
 */
#include "engine/reports/solution_table.h"

#include <algorithm>

#include "engine/core/option_state.h"
#include "engine/core/solution_values.h"
#include "engine/hostcalls/hostcalls.h"
#include "engine/messages/display_names.h"
#include "engine/reports/name_patterns.h"
#include "engine/session/output.h"
#include "engine/session/value_fields.h"

namespace {

using GETTER = void (*)(const ENGINESTATE&, int, int, double&, double&);

// Both getters return a value and a price together, and the flag picks one. Each pairing becomes a
// plain function that fits the number field of a column.
template <GETTER GET, bool PRICE>
double number(const ENGINESTATE& state, int item) {
  double value, price;
  GET(state, item, 1, value, price);
  return PRICE ? price : value;
}
constexpr auto VALUE = number<GETVARBOUNDS, false>, REDUCEDCOST = number<GETVARBOUNDS, true>,
               SLACK = number<GETVARVALUE, false>, PRICE = number<GETVARVALUE, true>;

} // namespace

// The first column must be the value itself, because line() tests it for NONZ and sends it to the
// host. A closing true marks a price, which shows only with duals.
const TABLEKIND VARIABLETABLE{
    "Variable", VARNAME, TABLEKIND::NONZERO, {{"Value", 0, VALUE}, {"Reduced Cost", 0, REDUCEDCOST, true}}},
    ROWTABLE{
        "Row", ROWNAME, TABLEKIND::BINDING, {{"Slack or Surplus", 4, SLACK}, {"Dual Price", 0, PRICE, true}}},
    RANDOMTABLE{"Random Variable", VARNAME, TABLEKIND::ALL, {{"Value", 0, VALUE}}},
    SCENARIOROWTABLE{
        "Row", ROWNAME, TABLEKIND::BINDING, {{"Value", 0, SLACK}, {"Dual Price", 0, PRICE, true}}};

bool SHOWSDUALS(const ENGINESTATE& state) {
  return state.rows.OBJROW != 0 && state.options.DUALCO >= 1 && state.solution.DUALSVALID;
}

int NAMECOLUMN(const ENGINESTATE& state, bool duals) {
  constexpr int MARGIN = 6;
  const auto& columns = VARIABLETABLE.columns;
  // The variable table sets the width for all kinds, so that their columns line up. With LINLEN 80
  // and cells of 15, names get 80 - 6 - 30 = 44 with duals and 59 without.
  const auto shown = std::count_if(columns.begin(), columns.end(),
                                   [&](const TABLECOLUMN& column) { return !column.price || duals; });
  return state.options.LINLEN - MARGIN - int(shown) * SOLUTIONCELLWIDTH(state);
}

void SOLUTIONTABLE::write(const std::string& text) {
  WRITELINE(state_, state_.io.DIVERTFILE, ' ' + text);
}

void SOLUTIONTABLE::writeSection() {
  if (section_.empty()) return;
  WRITEBLANKLINES(state_, state_.io.DIVERTFILE, 1);
  write(' ' + section_);
  write(' ' + std::string(section_.size(), '-'));
  // Clearing the title makes later calls do nothing until a new one is set.
  section_.clear();
}

void SOLUTIONTABLE::writeHeading() {
  constexpr int EXPONENT = 4; // the end of a cell, mostly blank
  std::string text = FLUSHRIGHT(kind_->heading, width_);
  int end = width_ - EXPONENT;
  for (const TABLECOLUMN& column : kind_->columns) {
    if (!shows(column)) continue;
    end += SOLUTIONCELLWIDTH(state_);
    const std::string heading = column.heading;
    // A heading ends 4 places before its cell does, plus what further allows. With width 44 and
    // cells of 15, "Value" ends at 55 after 6 blanks. At least one blank keeps long headings
    // apart.
    text += BLANKS(std::max(end + column.further - int(text.size() + heading.size()), 1)) + heading;
  }
  writeSection();
  WRITEBLANKLINES(state_, state_.io.DIVERTFILE, 1);
  write(text);
  headed_ = true;
}

void SOLUTIONTABLE::found(const std::string& name) {
  std::erase_if(unfound_, [&](const std::string& word) { return WRITEWORDS(word, name); });
}

bool SOLUTIONTABLE::line(int item, bool printed) {
  const std::vector<TABLECOLUMN>& columns = kind_->columns;
  const double value = columns[0].number(state_, item);
  // With all_ off, NONZERO drops a value of exactly 0 and BINDING a row whose slack is not 0. The
  // item is then skipped without reaching the host.
  if (!all_ && (kind_->nonz == TABLEKIND::NONZERO   ? value == 0
                : kind_->nonz == TABLEKIND::BINDING ? value != 0
                                                    : false))
    return true;
  // The pattern is matched against the whole name; only the printed copy is fitted to the column.
  const std::string name = kind_->name(state_, item, WHOLENAME);
  if (!WRITEWORDS(pattern_, name)) return true;
  found(name);
  std::string text = FLUSHRIGHT(FITNAME(name, width_), width_);
  double price = 0;
  for (const TABLECOLUMN& column : columns) {
    const double number = &column == &columns[0] ? value : column.number(state_, item);
    // The price is fetched even if its column is hidden, because RECVAR takes it.
    if (column.price) price = number;
    if (printed && shows(column)) text += SOLUTIONCELL(state_, number);
  }
  // Scenario 3 reports X as X[3], which keeps it apart from the same name in other scenarios.
  RECVAR(scenario_ == 0 ? name : name + '[' + std::to_string(scenario_) + ']', value, price);
  if (!printed) return true;
  if (!headed_) writeHeading();
  write(text);
  // The count runs through all tables of this object, and the user is asked about stopping at
  // every 100th printed line.
  if (++count_ % 100 != 0) return true;
  QSBUPDT(count_);
  int stop = 0;
  USERINTERRUPT(state_.host.GUICONTEXT, stop);
  return stop == 0;
}
