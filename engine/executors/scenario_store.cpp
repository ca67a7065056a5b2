/*
 * Moves a stored scenario's solution into the solution arrays, and sums up a variable's values
 * over the scenarios. A scenario keeps its values and reduced costs by column, with the random
 * variables behind the columns, and its slacks with the objective row's first if there is one. The
 * variables have to be set before the slacks are computed, because rows are evaluated at the
 * variables' current values; the slacks then stay in the scenario for later calls.
 */
#include "engine/executors/scenario_store.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbering.h"
#include "engine/executors/tuple_positions.h"

int SCENARIONUMBER(const ENGINESTATE& state, double number) {
  const double whole = std::round(number);
  // A real within 1e-6 of a whole number counts as that number: 2.0000004 gives 2, while 2.4 gives
  // 0.
  const bool exists = state.stoch.SPMODE >= 1 && whole >= 1 &&
                      whole <= double(state.stoch.SCENARIOSTORE.size()) && std::fabs(number - whole) <= 1e-6;
  return exists ? int(whole) : 0;
}

namespace {
// Right-hand side less left-hand side of every row, as the solver library counts it; the objective's value.
[[nodiscard]] bool computeSlacks(ENGINESTATE& state, std::vector<double>& slack) {
  const ROWORDER rows(state);
  std::vector<double> values;
  // EVALSTOREDCODE gives left less right, so constraints are negated: 7 against 10 evaluates to -3
  // and is stored as slack 3.
  auto add = [&](int row, double sign) {
    double value;
    const bool known = EVALSTOREDCODE(state, row, value);
    if (!known) state.errors.ERRARG[1] = row;
    values.push_back(sign * value);
    return known;
  };
  if (state.rows.OBJROW != 0 && !add(state.rows.OBJROW, 1)) return false;
  for (int i = rows.begin(); i < rows.end(); ++i)
    if (!add(rows.row(i), -1)) return false;
  slack = std::move(values);
  return true;
}
} // namespace

bool GETSCENARIOOUTCOMES(ENGINESTATE& state, int number) {
  STOCHASTICSTATE& stoch = state.stoch;
  SCENARIO& scenario = stoch.SCENARIOSTORE[number - 1];
  // The number must be from 1 to the store's size. If a row can't be computed later, the
  // scenario's values stay in place, while slacks and duals are still the earlier ones.
  stoch.SCENARIOLOADED = number;
  state.solution.OBJVALUE = scenario.objective;
  const COLUMNORDER columns(state);
  auto value = reals(state, state.vars.VARPOINT), redcost = reals(state, state.vars.VARREDCOST);
  const USEDCOLUMNS used(state);
  for (std::size_t j = 0; j < scenario.value.size(); ++j) {
    const int column = int(j);
    const bool random = !columns.holds(column);
    const int variable = random ? columns.random(column - columns.count()) : columns.variable(column);
    if (!used.holds(column)) continue;
    value[variable] = scenario.value[j];
    redcost[variable] = j < scenario.redcost.size() ? scenario.redcost[j] : 0;
  }
  if (scenario.slack.empty() && !computeSlacks(state, scenario.slack)) return false;

  const ROWORDER rows(state);
  auto slack = reals(state, state.solution.ROWSLACKVAL), dual = reals(state, state.solution.ROWDUAL);
  std::fill_n(slack.begin(), state.rows.NUMCON, 0);
  std::fill_n(dual.begin(), state.rows.NUMCON, 0);
  std::size_t next = 0;
  if (const int objective = state.rows.OBJROW) {
    slack[objective] = scenario.slack[next++];
    dual[objective] = MAXIMISES(state) ? 1 : -1;
  }
  for (int i = rows.begin(); i < rows.end(); ++i) {
    slack[rows.row(i)] = scenario.slack[next++];
    // Rows for which the scenario holds no dual keep the zero filled in above.
    if (i < int(scenario.dual.size())) dual[rows.row(i)] = scenario.dual[i];
  }
  return true;
}

SCENARIOSTATISTICS GETVARSOLUTION(const ENGINESTATE& state, int variable) {
  const COLUMNORDER columns(state);
  const double held = reals(state, state.vars.VARPOINT)[variable];
  const int place = columns.column(variable); // random variables stand behind the columns here too
  SCENARIOSTATISTICS found{0, 0, ENGINEINF, -ENGINEINF};
  double known = 0, squares = 0;
  for (const SCENARIO& scenario : state.stoch.SCENARIOSTORE) {
    if (scenario.probability < 0) continue;
    const bool solved = place >= 0 && place < int(scenario.value.size());
    const double value = solved ? scenario.value[place] : held;
    const double before = found.mean;
    known += scenario.probability;
    // Running weighted mean; dividing by the probability so far means that the weights need not
    // add up to 1. Values 2 and 4 at 0.5 each give means 2, then 3, and squares 0, then 1, so the
    // deviation is 1. The test avoids 0/0 while only scenarios of probability 0 have been met.
    if (known > 0) found.mean += scenario.probability / known * (value - before);
    squares += scenario.probability * (value - before) * (value - found.mean);
    found.least = std::min(found.least, value);
    found.greatest = std::max(found.greatest, value);
  }
  if (known == 0) return {held, 0, held, held};
  // Rounding can leave the sum slightly below zero, which the square root couldn't take.
  found.deviation = std::sqrt(std::max(0.0, squares / known));
  return found;
}
